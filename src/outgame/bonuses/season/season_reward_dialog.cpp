/*
 * Builds the season's list of reward steps, one cloned row for each, and keeps the rows, the
 * border, the gauge and the texts in line with the player's points, level and pass.
 * `SetParameters` creates the rows and then refreshes them, and `OnOpen` scrolls to where the
 * player stands. A reward taken, a pass bought and a step unlocked all lead back to
 * `RefreshSeasonReward`, which reads the stores and `SeasonProgress` anew instead of patching
 * single rows. The methods share `_contentList`, which `OnHide` clears.
 */
#include "outgame/bonuses/season/season_reward_dialog.h"

#include "app/dialogs/custom_dialog.h"
#include "engine/scene/lookup.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/controls/scroll_view.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "engine/ui/layout/rect_transform.h"
#include "masterdata/queries/items.h"
#include "masterdata/system_voice.h"
#include "outgame/bonuses/season/season_step_open_dialog.h"
#include "outgame/home/home_model.h"
#include "outgame/shell/shell_links.h"
#include "persistence/stores/reply_stores.h"
#include "protocol/local_app_const.h"
#include "purchases/purchaser_manager.h"
#include "rules/queries/player_holdings.h"
#include "rules/season_progress.h"
#include "rules/text/text_manager.h"
#include "sound/sound_manager.h"
#include "widgets/dialogs/quor_dialog_utility.h"

#include <algorithm>

namespace Quor {
namespace {

/// The list begins with the row's template and the room above the first row.
constexpr int MinBorderChildIndex = 2;
constexpr float FirstPanelPositionValue = 24;
/// A row with a button, and one without.
constexpr float AddPanelHeightValue = 212;
constexpr float AddReceivePanelHeightValue = 158;
/// How far below the top of the list the border comes to stand.
constexpr float ShiftScrollValue = 320;

// Past the last step there is no next one, which is why `ShowStanding` and `SetBorder` test the
// result with `IsValid`.
MasterData::SeasonReward GetNextReward() {
    return SeasonProgress::Step(SeasonProgress::Level() + 1);
}

// Meeting the requirement exactly is enough: 30 points satisfy a `RequireKill` of 30. Whether the
// reward was already taken plays no part.
bool CanReceiveReward(const MasterData::SeasonReward& reward) {
    return SeasonProgress::Points() >= reward.RequireKill();
}

} // namespace

REGISTER_COMPONENT(SeasonRewardDialogView);

void SeasonRewardDialogView::Initialize() {
    _stepButton->OnClick().Subscribe(this, [this] { ShowUnlockSeasonStepDialog(); });
    _purchaseBattlePassButton->OnClick().Subscribe(this, [this] { PurchaseBattlePass(); });
}

void SeasonRewardDialogView::SetParameters(Shared<Parameter> param) {
    CreateSeasonRewardContent();
    RefreshSeasonReward();
}

Task<> SeasonRewardDialogView::OnOpen() {
    // The list is moved before the opening is awaited, and the voice waits until the opening is
    // done.
    SetScrollPosition();
    co_await QuorDialogViewBase::OnOpen();
    SoundManager::Instance()->PlaySystemVoice(SystemVoiceConstants::SystemVoiceType::SeasonPassVoice);
}

bool SeasonRewardDialogView::IsRefreshBadge() const {
    // With no rows the answer is false, so it is false before `SetParameters` and after `OnHide`.
    return std::ranges::any_of(_contentList, [](const auto& row) { return row->IsReceiveReward(); });
}

void SeasonRewardDialogView::CreateSeasonRewardContent() {
    const std::vector<MasterData::SeasonReward> steps = SeasonProgress::Steps();
    for (const MasterData::SeasonReward& step : steps) {
        const Ref<SeasonRewardContentView> row = CloneWhileOpen(_origin, _seasonRewardParent);
        // The size is read before this row is added, so it is the row's index from 0. With 10
        // steps the limit is 5, and the rows from index 6, the seventh, count as bottom.
        const bool isBottom = _contentList.size() > (steps.size() + 1) / 2;
        row->GetNode()->Name = Format("step{0}", step.Step());
        row->GetNode()->SetActive(true);
        row->InitializeContent(step, isBottom, _param->RequestReceiveSeasonBonus);
        row->OnReceiveSeasonBonus.Subscribe(this, [this] { OnReceiveSeasonBonus(); });
        _contentList.push_back(row);
    }
}

void SeasonRewardDialogView::RefreshSeasonReward() {
    const auto store = GetDataStore<UserSeasonDataStore>();
    for (const Ref<SeasonRewardContentView>& row : _contentList) {
        const MasterData::SeasonReward& step = row->GetContentRewardData();
        // Records are matched by reward id and not by place, so the store's order does not matter.
        const auto record = store->List.Find([&](const auto& each) { return each->SeasonRewardId == step.Id(); });
        row->Refresh(record, store->IsPurchaseBattlePass(), CanReceiveReward(step));
    }
    _purchaseBattlePassButton->GetNode()->SetActive(!store->IsPurchaseBattlePass());
    _alreadyBuyBattlePassObject->SetActive(store->IsPurchaseBattlePass());
    ShowStanding();
    SetBorder();
}

void SeasonRewardDialogView::ShowStanding() {
    const SeasonProgress::Band band = SeasonProgress::Towards(SeasonProgress::Level() + 1, SeasonProgress::Points());
    _seasonRewardAchieveText->SetText(std::to_string(SeasonProgress::Level()));
    _seasonRewardRemainingText->SetText(SeasonProgress::RemainingTime());
    _seasonDefeatEnemyCountText->SetText(GetNextReward().IsValid() ? Format("{0}/{1}", band.Gained, band.Length) : "");
    _seasonDefatEnemyGauge->SetFillAmount(band.Fill());
}

void SeasonRewardDialogView::SetBorder() {
    const MasterData::SeasonReward next = GetNextReward();
    // The border goes right after the rows of the steps before the next one. If steps 1 to 3 lie
    // below step 4, three rows are counted and the sibling index is 2 + 3 = 5.
    const auto rowsAbove = std::ranges::count_if(
        _contentList, [&](const auto& row) { return row->GetContentRewardData().Step() < next.Step(); });
    _borderArea->GetNode()->SetActive(next.IsValid());
    _borderArea->GetNode()->SetSiblingIndex(MinBorderChildIndex + static_cast<int>(rowsAbove));
    _borderItemCountText->SetText(CrystalCostText(next.ForceStepupCost()));
}

void SeasonRewardDialogView::SetScrollPosition() {
    // Adds up the heights down to the middle of the border. With a border 100 high and three
    // reached rows, one of them with a button, that is 24 + 50 + 212 + 158 + 158 = 602.
    float borderAreaPositionY = FirstPanelPositionValue + _borderArea->Size().y / 2;
    for (const Ref<SeasonRewardContentView>& row : _contentList) {
        if (CanReceiveReward(row->GetContentRewardData())) {
            borderAreaPositionY += row->IsReceiveReward() ? AddPanelHeightValue : AddReceivePanelHeightValue;
        }
    }
    _scrollRect->StopMovement();
    // The 602 above gives an offset of 282, or 200 if the list overflows by only 200. The bound of
    // 0 is applied last, so a list too short to scroll stays at its top.
    _scrollRect->SetOffset(
        {0, std::max(std::min(borderAreaPositionY - ShiftScrollValue, _scrollRect->Overflow().y), 0.0F)});
}

void SeasonRewardDialogView::OnReceiveSeasonBonus() {
    RefreshSeasonReward();
    FindComponent<HomeModel>()->CheckPossibleEquipSynthesis.Send();
}

Task<> SeasonRewardDialogView::PurchaseBattlePass() {
    // The second call runs only if the first gives true, so no purchase starts while purchasing is
    // unavailable.
    if (co_await PurchaserManager::CheckAvailablePurchase() && co_await _param->PurchaseBattlePassButton()) {
        RefreshSeasonReward();
    }
}

Task<> SeasonRewardDialogView::ShowUnlockSeasonStepDialog() {
    const int cost = GetNextReward().ForceStepupCost();
    // Too few crystals end the method here, before the confirmation opens. `OnMoveShop` is sent
    // only if the shop offer returns true.
    if (MasterUtility::GetCurrency(/*isGold=*/false) < cost) {
        if (co_await ShellLinks::OfferCrystalShop()) {
            OnMoveShop.Send();
        }
        co_return;
    }
    const int crystalId = LocalAppConst::ItemId::FreeCrystal;
    const auto dialog = co_await CustomDialog<SeasonStepOpenDialogView>::Open(Share(SeasonStepOpenDialogParameter{
        .Cost = cost, .Icon = MasterUtility::GetItem(crystalId).Icon(), .PaymentItemId = crystalId}));
    // The request is sent only after a yes. Refusal, failure and success all go on to `Close`
    // below, so the dialog is not left open.
    if (co_await dialog->YesOrNo(dialog->OnClickIconButton()) && co_await _param->RequestUnlockSeasonStep()) {
        RefreshSeasonReward();
        QuorDialogUtility::ShowBuyFinishDialog(TextManager::Get("step_open_result"));
    }
    co_await dialog->Close();
}

} // namespace Quor
