/*
 * Passes on the tutorial manager's answer at the moment of the call.
 */
#include "persistence/records/tutorial_battle.h"

#include "app/tutorial_manager.h"

namespace Quor {

bool BattleSaves::IsTutorialBattle() {
    return TutorialManager::Instance()->IsPlayTutorial();
}

} // namespace Quor
