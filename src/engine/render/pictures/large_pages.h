#pragma once

#include <sys/mman.h>

#include <cstddef>
#include <new>

namespace Quor {

/// Allocates big blocks in pages of two megabytes. In small ones, the first use of a picture's memory can take longer
/// than decoding it.
template <class T>
struct LargePages {
    using value_type = T;

    LargePages() = default;
    template <class Other>
    explicit LargePages(const LargePages<Other>& /*other*/) {}

    T* allocate(std::size_t count) {
        const std::size_t size = count * sizeof(T);
        if (size < PageSize) {
            return static_cast<T*>(::operator new(size));
        }
        const std::size_t wholePages = (size + PageSize - 1) / PageSize * PageSize;
        void* block = ::operator new(wholePages, std::align_val_t{PageSize});
        madvise(block, wholePages, MADV_HUGEPAGE);
        return static_cast<T*>(block);
    }

    void deallocate(T* block, std::size_t count) {
        if (count * sizeof(T) < PageSize) {
            ::operator delete(block);
        } else {
            ::operator delete(block, std::align_val_t{PageSize});
        }
    }

    bool operator==(const LargePages&) const = default;

private:
    static constexpr std::size_t PageSize = 2 * 1024 * 1024;
};

} // namespace Quor
