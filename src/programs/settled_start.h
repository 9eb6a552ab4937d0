#pragma once

namespace Quor {

/// For tests: marks as seen all that would greet a new player and that the device remembers. The account's half is in
/// server/rules/player/settled_start.h.
///
/// It runs at every start, before the first scene: saves can be written, but no master table is loaded yet.
void SettleDevice();

} // namespace Quor
