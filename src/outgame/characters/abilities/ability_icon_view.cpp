/*
 * Draws an ability as gained, coming soon, locked or open but not yet gained. RefreshIcon works
 * the state out from the level and the master data, and sets the nodes for both outcomes, so an
 * icon can be used again for another ability. The light is independent of this and changes only
 * through LightOn and LightOff.
 */
#include "outgame/characters/abilities/ability_icon_view.h"

#include "app/assets/icon_loader.h"
#include "app/game_manager.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "protocol/models/user_data.h"
#include "protocol/schema/abilities.h"
#include "rules/agents/character_utility.h"
#include "rules/queries/player_holdings.h"
#include "rules/queries/skills.h"
#include "rules/text/text_manager.h"
#include "sound/sound_manager.h"

namespace Quor {

REGISTER_COMPONENT(AbilityIconFrameView);
REGISTER_COMPONENT(AbilityIconView);

void AbilityIconView::RefreshIcon(int abilityId, int level) {
    const MasterData::Ability ability = MasterUtility::GetAbility(abilityId);
    const bool isGained = level > 0;
    // A weight below 1 means coming soon, but only while the ability isn't gained: weight 0 at
    // level 0 is coming soon, weight 0 at level 3 is shown as gained.
    const bool isComingSoon = !isGained && ability.Weight() < 1;
    const bool isLocked = isComingSoon || (!isGained && !MasterUtility::CheckAvailableAbility(abilityId));

    _frameView->SetRarity(ability.Rarity());
    _questionObject->SetActive(!isGained);
    _lockIcon->SetActive(isLocked);
    _comingSoonText->SetActive(isComingSoon);
    _lockedText->SetActive(!isGained && !isComingSoon);
    _abilityIcon->GetNode()->SetActive(isGained);
    if (!isGained) {
        // The texts are emptied, because the icon may have shown a gained ability before. The
        // picture needs no reset, as its node is hidden.
        HideName();
        _levelText->SetText({});
        return;
    }
    GameManager::IconLoader().LoadAbilityIcon(_abilityIcon, ability.Icon());
    _abilityNameText->SetText(TextManager::Get(ability.Name()));
    // GetLevelText takes a user's record, so one is made up from the arguments; the level shown is
    // the caller's, not the one in the store.
    _levelText->SetText(UserAbilityExtensions::GetLevelText(
        Share(Server::Models::UserAbility{.AbilityId = abilityId, .Level = level})));
}

void AbilityIconView::HideName() {
    _abilityNameText->SetText({});
}

void AbilityIconView::LightOn(bool isRoulette) {
    _lightImage->SetActive(true);
    if (isRoulette) {
        SoundManager::Instance()->SE()->Play(SoundDefine::SEType::QuorSeAbilityStartSingle);
    }
}

Stream<> AbilityIconView::OnClickAbilityIconButton() const {
    return _abilityIconButton->OnClick();
}

} // namespace Quor
