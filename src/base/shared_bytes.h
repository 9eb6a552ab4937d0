#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace Quor {

/// Bytes that never change. Copies and parts share them, on any thread.
class SharedBytes {
public:
    SharedBytes() = default;
    explicit SharedBytes(std::string bytes);

    /// A file that takes memory only where it is read. It may be deleted or replaced meanwhile, but not written into.
    /// Throws `FileError`.
    static SharedBytes Map(const std::string& path);

    std::string_view View() const { return _view; }
    SharedBytes Part(std::size_t offset, std::size_t size = std::string_view::npos) const;

private:
    std::shared_ptr<const void> _owner;
    std::string_view _view;
};

} // namespace Quor
