#include "programs/settled_start.h"

namespace Quor {

// Each feature that greets a new player adds its step here.
void SettleDevice() {
    // TODO(tutorial): mark the tips as read.
}

} // namespace Quor
