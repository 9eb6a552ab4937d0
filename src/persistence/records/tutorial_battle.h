#pragma once

namespace Quor::BattleSaves {

/// The tutorial's battle leaves no records to resume from.
bool IsTutorialBattle();

} // namespace Quor::BattleSaves
