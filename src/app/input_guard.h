#pragma once

#include "base/disposable.h"

/// Keeps input off for as long as a flow holds the guard. Guards nest, and leave alone what the plain setters switch,
/// so input that a change of scene turned off stays off. Let a guard go before showing a dialog that takes the key.
namespace Quor::InputGuard {

Disposable BlockBackKey();
/// What `GameManager::SetTapBlock` blocks: the paging of the tabs, and the back key.
Disposable BlockTaps();

bool IsBackKeyBlocked();
bool AreTapsBlocked();

} // namespace Quor::InputGuard
