/*
 * Runs the roulette encounter, with one wheel or two. The parameter picks the prizes from the
 * stage's plan, SetParameters lays out a wheel around each, and OnOpen spins the first. The second
 * slides in through OpenRewardAdRoulette and spins only after its advertisement. RouletteCount in
 * the parameter says which wheel is being played, and _spinAnswerSubject reports true when a spin
 * has finished or false when the player goes back.
 */
#include "battle/hud/encounters/roulette/roulette_dialog.h"

#include "app/game_manager.h"
#include "battle/buffs/buff_manager.h"
#include "battle/buffs/current_player.h"
#include "battle/buffs/skills/skill_pool.h"
#include "battle/flow/battle_manager.h"
#include "battle/hud/encounters/npc.h"
#include "battle/hud/encounters/roulette/roulette.h"
#include "engine/ui/layout/rect_transform.h"
#include "framework/utility/date_time_utility.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/stages.h"
#include "persistence/stores/api_access_data_store.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/local_app_const.h"
#include "protocol/models/battle.h"
#include "rules/queries/skills.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(RouletteDialogView);

namespace {

constexpr int RewardAdWheel = 1;
/// How far apart the template has the wheels.
constexpr float WheelSpacing = 1200;
constexpr float SlideSeconds = 0.2F;

// Worked out from the server's clock and the stored recovery time, with a count below zero taken
// as none.
int GetRewardAdStock() {
    const int stock = DateTimeUtility::GetCurrentPoint(ServerClock().Now(),
                                                       GetDataStore<UserDataStore>()->RouletteAdRecoveredAt.Value(),
                                                       MasterUtility::GetConstInt("npc_roulette_adsense_interval"),
                                                       MasterUtility::GetConstInt("npc_roulette_adsense_times"));
    return std::max(0, stock);
}

// Passed to Arrange as its filter. Gifts other than skills always qualify; a skill must pass all
// three tests against the current player's party.
bool IsOfUseToParty(const MasterData::Roulette& row) {
    if (row.GiftType() != LocalAppConst::GiftType::Skill) {
        return true;
    }
    const Ref<Player> player = CurrentPlayer();
    return player->CurrentBuffManager()->CanAddSkillInfo(row.Gift()) &&
           MasterUtility::IsEffectBuffTargetWeaponCategory(row.Gift(), player->GetVeyrasWeaponCategoryList()) &&
           !MasterUtility::IsEffectBuffUpperLimitValue(row.Gift(), player->UnitList());
}

} // namespace

RouletteDialogParameter::RouletteDialogParameter(MasterData::Npc npc, NpcAppearType appearType)
    : Npc(std::move(npc)), RewardAdStock(GetRewardAdStock()) {
    const Server::Models::StageWave& plan = *BattleManager::Instance()->StageWave;
    // The second wheel exists only for a character whose ValueB is not 0.
    const int wheelCount = Npc.ValueB() != 0 ? 2 : 1;
    for (const int id : appearType == NpcAppearType::Wave ? plan.WaveRouletteIds : plan.StageRouletteIds) {
        const MasterData::Roulette prize = MasterUtility::GetRoulette(id);
        // The first id without a valid row ends the list instead of being skipped: if the second
        // of three is invalid, only one prize remains.
        if (!prize.IsValid() || std::ssize(Prizes) == wheelCount) {
            break;
        }
        Prizes.push_back(prize);
    }
}

// With two prizes, ValueC 0 and a stock of 3, this is true during the first wheel.
// OpenRewardAdRoulette then sets RouletteCount to 1, which makes it false, so the extra wheel
// comes once at most.
bool RouletteDialogParameter::CanOpenRewardAd() const {
    return RouletteCount < RewardAdWheel && std::ssize(Prizes) > RewardAdWheel && Npc.ValueC() == 0 &&
           RewardAdStock > 0;
}

void RouletteDialogView::Initialize() {
    for (const Ref<RoulettePresenter>& roulette : _roulettes) {
        roulette->View()->OnFinishedRoulette().Subscribe(this, [this] { _spinAnswerSubject.Send(true); });
        // One click is enough: another would restart the model's stopwatch and put off the halt.
        roulette->OnClickStopButton().Subscribe(this, [this] { DisableAllButtons(); });
        roulette->OnClickBackButton().Subscribe(this, [this] { _spinAnswerSubject.Send(false); });
        roulette->OnEndRewardAd().Subscribe(this, [this] { WatchedRewardAd(); });
    }
}

void RouletteDialogView::SetParameters(Shared<RouletteDialogParameter> param) {
    // An earlier opening may have left the wheels slid aside and the second one showing.
    _rouletteParent->SetAnchoredPosition({});
    _roulettes.at(RewardAdWheel)->GetNode()->SetActive(false);

    for (int index = 0; index < std::ssize(param->Prizes); ++index) {
        const MasterData::Roulette& prize = param->Prizes[index];
        const Ref<RoulettePresenter> roulette = _roulettes.at(index);
        const Ref<RouletteView> view = roulette->View();
        // Wheels grows in step with Prizes, so one index serves both. As it is only appended to, a
        // parameter is good for a single opening.
        param->Wheels.push_back(RouletteWheel::Arrange(MasterUtility::GetRouletteList(prize.GroupId()), prize.Id(),
                                                       view->ContentsCount(), IsOfUseToParty,
                                                       BattleManager::Instance()->SeedLottery));
        view->SetContents(param->Wheels.back().Slots);
        view->SetPanel(param->Npc.Type() == NPC::NPCType::EventRoulette);
        roulette->SetNpcName(param->Npc.Name());
        // The first wheel starts with its stop button, the second with the advertisement and back
        // buttons.
        roulette->SetPaidFor(index != RewardAdWheel);
    }
}

Task<> RouletteDialogView::OnOpen() {
    co_await QuorDialogViewBase::OnOpen();
    StartCurrentRoulette();
    GameManager::StopTimeScale();
}

Task<> RouletteDialogView::OnClose() {
    GameManager::ResetTimeScale();
    return QuorDialogViewBase::OnClose();
}

void RouletteDialogView::DisableAllButtons() {
    for (const Ref<RoulettePresenter>& roulette : _roulettes) {
        roulette->SetEnableButton(false);
    }
}

// at() throws when the current index has no wheel, so the parameter needs at least one prize
// before the dialog opens.
void RouletteDialogView::StartCurrentRoulette() {
    CurrentRoulette()->StartRoulette(_param->Wheels.at(_param->RouletteCount).HitIndex);
}

void RouletteDialogView::OpenRewardAdRoulette() {
    // Set before anything else, because StartCurrentRoulette looks up the hit slot by it.
    _param->RouletteCount = RewardAdWheel;
    CurrentRoulette()->GetNode()->SetActive(true);
    // Stopping the first wheel has disabled the buttons of both.
    CurrentRoulette()->SetEnableButton(true);
    CurrentRoulette()->SetRewardAdStock(_param->RewardAdStock);
    StartRoutine(SlideToRewardAdRoulette());
}

Routine RouletteDialogView::SlideToRewardAdRoulette() {
    // The battle stands still meanwhile.
    for (float progress = 0; progress < 1;) {
        // The cap makes the slide end exactly at -1200. A frame of 0.05 seconds moves it by a
        // quarter, or 300.
        progress = std::min(progress + Time::UnscaledDelta() / SlideSeconds, 1.0F);
        _rouletteParent->SetAnchoredPosition({-progress * WheelSpacing, 0});
        co_await NextFrame();
    }
}

void RouletteDialogView::WatchedRewardAd() {
    // Goes before the stock text, which SetPaidFor clears. The stock is lowered first and then
    // shown, so 3 becomes 2 on screen.
    CurrentRoulette()->SetPaidFor(true);
    CurrentRoulette()->SetRewardAdStock(--_param->RewardAdStock);
    StartCurrentRoulette();
}

} // namespace Quor
