/*
 * Tunes glibc's allocator to hand freed memory back to the system.
 */
#include "programs/memory.h"

#include "engine/scene/scenes.h"

#include <cstdlib>
#include <malloc.h>

namespace Quor {

void GiveMemoryBack() {
    constexpr int Megabyte = 1 << 20;
    if (std::getenv("GLIBC_TUNABLES")) {
        return;
    }
    // Setting a threshold also stops glibc from adjusting it as the program runs.
    mallopt(M_MMAP_THRESHOLD, Megabyte);
    mallopt(M_TRIM_THRESHOLD, 8 * Megabyte);
    Scenes::OnUnloaded().Subscribe(Scenes::Persistent(), [](const std::string&) { malloc_trim(0); });
}

} // namespace Quor
