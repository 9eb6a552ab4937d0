#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Quor {

/// Collects lines of diagnostic text, or ignores them when dumping is off.
class DumpLog {
public:
    explicit DumpLog(bool dump = true) {
        if (dump) {
            Buffer.emplace();
        }
    }

    void Append(std::string_view message) {
        if (Buffer) {
            Buffer->append(message).append("\n");
        }
    }

    /// Discards the lines; nothing is written anywhere.
    void Flush() {
        if (Buffer) {
            Buffer->clear();
        }
    }

    std::optional<std::string> Buffer;
};

} // namespace Quor
