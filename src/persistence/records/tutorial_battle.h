#pragma once

namespace Quor::BattleSaves {

/// The tutorial's battle cannot be resumed.
bool IsTutorialBattle();

} // namespace Quor::BattleSaves
