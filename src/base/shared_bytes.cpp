/*
 * Holds read-only bytes as a view plus a shared owner, which is either a string or a mapped file.
 * Copies and parts share the owner, so the memory lasts until the last of them goes.
 */
#include "base/shared_bytes.h"

#include "base/files.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <unistd.h>

namespace Quor {

SharedBytes::SharedBytes(std::string bytes) {
    auto owner = std::make_shared<const std::string>(std::move(bytes));
    // The view must be taken from the string in its final place, since a short string keeps its
    // characters inside the object.
    _view = *owner;
    _owner = std::move(owner);
}

SharedBytes SharedBytes::Map(const std::string& path) {
    void* start = MAP_FAILED;
    std::size_t size = 0;
    if (const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC); file >= 0) {
        size = lseek(file, 0, SEEK_END);
        start = mmap(nullptr, size, PROT_READ, MAP_PRIVATE, file, 0);
        // The mapping outlives the descriptor.
        close(file);
    }
    if (start == MAP_FAILED) {
        // An empty file, a file system that cannot map, or an error that reading will name.
        return SharedBytes(Files::ReadText(path));
    }
    SharedBytes mapped;
    mapped._owner = std::shared_ptr<void>(start, [size](void* address) { munmap(address, size); });
    mapped._view = {static_cast<const char*>(start), size};
    return mapped;
}

SharedBytes SharedBytes::Part(std::size_t offset, std::size_t size) const {
    SharedBytes part = *this;
    // An offset past the end throws std::out_of_range, while a size that is too large is cut to
    // what remains.
    part._view = _view.substr(offset, size);
    return part;
}

} // namespace Quor
