/*
 * Raises a shared count until the returned handle is disposed of. Each handle holds the counter
 * that it raised, so one from before a reset cannot lower the new count.
 */
#include "app/return_button_controller.h"

namespace Quor {

Disposable ReturnButtonController::GetBlockHandler() {
    ++*_blockCount;
    return Disposable([count = _blockCount] { --*count; });
}

} // namespace Quor
