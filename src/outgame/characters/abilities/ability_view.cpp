/*
 * Draws the ability grid and the price of the next level, and plays the roulette that ends on a
 * picked ability. Each entry of _abilityContentList pairs an icon with a copied level;
 * UpdateUserAbilities renews the copies, and the grid, the balloon and the roulette read them.
 * ReinforceAbility has to run while the copies still hold the levels from before the
 * reinforcement. Inside it, ReinforceDirection gathers the candidates, RunLights moves the light
 * and Blink marks the winner, with _isSkip as their shared signal to stop early.
 */
#include "outgame/characters/abilities/ability_view.h"

#include "app/dialogs/common_dialog.h"
#include "app/tutorial_manager.h"
#include "base/numeric.h"
#include "engine/loop/random.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/rates.h"
#include "masterdata/queries/tables.h"
#include "outgame/characters/abilities/ability_icon_view.h"
#include "outgame/characters/abilities/reinforce_ability_result_dialog.h"
#include "outgame/shell/shell_links.h"
#include "protocol/models/user_data.h"
#include "protocol/schema/abilities.h"
#include "rules/agents/character_utility.h"
#include "rules/campaign_utility.h"
#include "rules/queries/player_holdings.h"
#include "rules/queries/skills.h"
#include "rules/queries/texts.h"
#include "rules/text/text_manager.h"
#include "sound/sound_manager.h"
#include "widgets/grid_tail.h"

#include <cmath>

namespace Quor {

REGISTER_COMPONENT(AbilityView);

namespace {

using TailPosition = BalloonTipView::TailPosition;

constexpr int MaxIconCountPerLine = 4;
constexpr double ClickIntervalSeconds = 1;

// The weight is tested first, so an ability weighing less than 1 reads as coming soon even at a
// level above 0. At level 0 the text depends on whether the ability is available.
std::string BalloonText(int abilityId, int level) {
    if (MasterUtility::GetAbility(abilityId).Weight() < 1) {
        return TextManager::Get("unlock_ability_coming_soon");
    }
    if (level > 0) {
        return MasterUtility::GetAbilitySpecDesctiption(abilityId, level);
    }
    return TextManager::Get(MasterUtility::CheckAvailableAbility(abilityId) ? "untaken_ability"
                                                                            : "unlock_ability_time_bonus");
}

/// Drawn backwards from the winner, so that no candidate lights twice in a row.
std::vector<int> DrawLightOrder(int lightCount, int candidateCount, int winner) {
    // With 3 candidates, winner 1 and 4 lights, the last slot is 1 and the one before it is (1 +
    // 1) % 3 = 2 or (1 + 2) % 3 = 0. The step must stay below candidateCount, as a full lap would
    // land on the same index.
    std::vector<int> order(lightCount, winner);
    for (int light = lightCount - 2; light >= 0; --light) {
        order[light] = (order[light + 1] + Random::Range(1, candidateCount)) % candidateCount;
    }
    return order;
}

} // namespace

void AbilityView::Initialize() {
    _initializing.Begin();
    _skipButton->OnClick().Subscribe(this, [this] { _isSkip = true; });
}

Stream<> AbilityView::OnClickLevelUpButton() {
    // The filter comes before the throttle, so a click that CampaignFinish rejects does not start
    // the one-second window.
    return _levelUpButton->OnClick().Filter([this] { return CampaignFinish(); }).ThrottleFirst(ClickIntervalSeconds);
}

Stream<> AbilityView::OnClickTipsButton() const {
    return _tipsButton->OnClick();
}

void AbilityView::CreateAbilityIcons() {
    for (const MasterData::Ability& ability : MasterUtility::GetTable<MasterData::Abilities>()) {
        const int index = static_cast<int>(_abilityContentList.size());
        const Ref<AbilityIconView> icon = Clone(_abilityIconOrigin, _abilityContentArea);
        icon->GetNode()->Name = "ability" + std::to_string(ability.Id());
        icon->GetNode()->SetActive(true);
        // Captures the index and not a reference to the entry, since a later push_back may move
        // the entries. The level is looked up at the click, so it is the current copy.
        icon->OnClickAbilityIconButton().Subscribe(this, [this, index] {
            OnClickAbilityIcon(_abilityContentList[index], TailInGrid(index, MaxIconCountPerLine));
        });
        _abilityContentList.push_back({.AbilityId = ability.Id(), .IconView = icon});
    }
}

void AbilityView::UpdateUserAbilities() {
    for (AbilityContent& content : _abilityContentList) {
        // An ability without a record keeps the level it had, which starts at 0.
        if (const auto owned = CharacterUtility::GetUserAbility(content.AbilityId)) {
            content.Level = WrapToInt(owned->Level);
        }
    }
}

void AbilityView::RefreshAbilityList() {
    for (const AbilityContent& content : _abilityContentList) {
        content.IconView->RefreshIcon(content.AbilityId, content.Level);
    }
}

void AbilityView::RefreshAbilityUI(int levelUpAbilityCount) {
    _abilityCount = levelUpAbilityCount;
    _levelUpAbilityCountText->SetText(std::to_string(_abilityCount));

    const bool canRise = !MasterUtility::IsLevelLimitAbility();
    _levelUpButton->Interactable = canRise;
    _goldCountObject->SetActive(canRise);
    const int price = canRise ? MasterUtility::CheckLevelUpAbilityGold(_abilityCount).second : 0;
    _requireGold.Show(price, *_goldCountText, *_goldCampaignText);
}

bool AbilityView::CampaignFinish() {
    // True lets the click through. If the discount ended after the price was drawn, the click is
    // dropped and the price is drawn again, so that the player decides anew.
    if (!_requireGold.HasDiscountEnded()) {
        return true;
    }
    ShellLinks::ShowCampaignFinish(CampaignUtility::CampaignType::Gold);
    RefreshAbilityUI(_abilityCount);
    return false;
}

void AbilityView::OnClickAbilityIcon(const AbilityContent& content, TailPosition tailPosition) {
    _balloonTip->Show(BalloonText(content.AbilityId, content.Level), content.IconView->GetNode()->Position(),
                      _balloonRelativePosition, tailPosition);
}

Task<> AbilityView::ReinforceAbility(int reinforcedAbilityId) {
    const Disposable input = ShellLinks::BlockInput();
    _isSkip = false;
    _effectFilter->SetActive(true);
    co_await StartRoutine(ReinforceDirection(reinforcedAbilityId));

    const auto dialog = co_await CustomDialog<ReinforceAbilityResultDialogView>::Open(
        Share(ReinforceAbilityResultDialogParameter{.ReinforcedAbilityId = reinforcedAbilityId}));
    co_await dialog->OnClickButton();
    if (TutorialManager::Instance()->IsPlayTutorial()) {
        TutorialManager::Instance()->OnEndAbilityProduction();
    }
    co_await dialog->Close();
    AllLightOff();
    _effectFilter->SetActive(false);
}

Routine AbilityView::ReinforceDirection(int reinforcedAbilityId) {
    std::vector<Ref<AbilityIconView>> candidates;
    int winner = 0;
    for (const AbilityContent& content : _abilityContentList) {
        // An ability that has just gone from 9 to a maximum of 10 still has 9 here and stays a
        // candidate. With renewed levels it would drop out, and winner would keep its starting 0.
        if (content.Level != MasterUtility::GetAbilityMaxLevel(content.AbilityId)) {
            winner = content.AbilityId == reinforcedAbilityId ? static_cast<int>(candidates.size()) : winner;
            candidates.push_back(content.IconView);
        }
    }
    // A single candidate leaves nothing to draw, so the result dialog follows at once.
    if (candidates.size() <= 1) {
        co_return;
    }
    co_await RunLights(candidates, winner);
    if (!_isSkip) {
        SoundManager::Instance()->SE()->Play(SoundDefine::SEType::QuorSeAbilityStop);
        co_await Blink(candidates[winner]);
    }
    // After a skip the lights go out before the dialog opens; otherwise the winner stays lit until
    // ReinforceAbility clears it.
    if (_isSkip) {
        AllLightOff();
    } else {
        co_await Delay(MasterUtility::GetConstRate("ability_roulette_wait_finish_time"));
    }
}

Routine AbilityView::RunLights(std::vector<Ref<AbilityIconView>> candidates, int winner) {
    const float interval = MasterUtility::GetConstRate("ability_roulette_interval");
    // A time of 1 and an interval of 0.3 give ceil(3.33) = 4 lights. An interval of 0 avoids the
    // division and lights the winner alone.
    const float lightCount =
        interval > 0 ? std::ceil(MasterUtility::GetConstRate("ability_roulette_time") / interval) : 1;
    double lightsAt = Time::Now();
    for (const int index : DrawLightOrder(static_cast<int>(lightCount), static_cast<int>(candidates.size()), winner)) {
        // Deadlines add up from the start and not from the last wake-up, so late frames do not
        // stretch the whole run.
        lightsAt += interval;
        co_await WaitUntil([this, lightsAt] { return _isSkip || Time::Now() >= lightsAt; });
        if (_isSkip) {
            co_return;
        }
        AllLightOff();
        candidates[index]->LightOn(true);
        // Gives each light a frame of its own, even when the next deadline has already passed.
        co_await NextFrame();
    }
}

Routine AbilityView::Blink(Ref<AbilityIconView> icon) {
    // A skip is noticed between blinks, so a blink under way still runs to its end and leaves the
    // icon lit.
    for (int blink = 0; blink < MasterUtility::GetConstInt("ability_roulette_brink_count") && !_isSkip; ++blink) {
        co_await Delay(MasterUtility::GetConstRate("ability_roulette_off_interval"));
        icon->LightOff();
        co_await Delay(MasterUtility::GetConstRate("ability_roulette_on_interval"));
        icon->LightOn(false);
    }
}

void AbilityView::AllLightOff() {
    for (const AbilityContent& content : _abilityContentList) {
        content.IconView->LightOff();
    }
}

} // namespace Quor
