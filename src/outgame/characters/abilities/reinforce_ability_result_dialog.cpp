/*
 * Fills the result dialog from the player's record of the ability. The level found there is taken
 * as the new one, and the level before it is derived by subtracting 1.
 */
#include "outgame/characters/abilities/reinforce_ability_result_dialog.h"

#include "base/numeric.h"
#include "engine/ui/graphics/text.h"
#include "outgame/characters/abilities/ability_icon_view.h"
#include "protocol/models/user_data.h"
#include "protocol/schema/abilities.h"
#include "rules/agents/character_utility.h"
#include "rules/queries/skills.h"
#include "rules/queries/texts.h"
#include "rules/text/text_manager.h"

namespace Quor {

REGISTER_COMPONENT(ReinforceAbilityResultDialogView);

void ReinforceAbilityResultDialogView::SetParameters(Shared<ReinforceAbilityResultDialogParameter> param) {
    const int abilityId = param->ReinforcedAbilityId;
    const auto owned = CharacterUtility::GetUserAbility(abilityId);
    // Without a record the ability is shown as of level 1.
    const int level = owned ? WrapToInt(owned->Level) : 1;

    _abilityNameText->SetText(TextManager::Get(MasterUtility::GetAbility(abilityId).Name()));
    _iconView->RefreshIcon(abilityId, level);
    _iconView->HideName();

    // Level 1 has no earlier effect to compare, so the old text and the arrow are hidden. At level
    // 3 the dialog sets the text of level 2 against that of level 3.
    const bool wasOwned = level > 1;
    _beforeDescriptionText->GetNode()->SetActive(wasOwned);
    _arrowObject->SetActive(wasOwned);
    if (wasOwned) {
        _beforeDescriptionText->SetText(MasterUtility::GetAbilitySpecDesctiption(abilityId, level - 1));
    }
    _afterDescriptionText->SetText(MasterUtility::GetAbilitySpecDesctiption(abilityId, level));
}

} // namespace Quor
