/*
 * Shows one step of the season as a free and a paid lane and receives their rewards.
 * InitializeContent has to run before Refresh, since it stores the step's row and wires the
 * clicks; Refresh then sets each lane from the player's record. A click on a lane's reward button
 * sends the request through the stored callback, and on success signals the owner before the
 * dialogs open. Clicks on icons and the point button use the one balloon that both lanes share.
 */
#include "outgame/bonuses/season/season_reward_content.h"

#include "app/game_manager.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/items.h"
#include "masterdata/queries/shops.h"
#include "masterdata/queries/weapons.h"
#include "protocol/models/season.h"
#include "protocol/schema/equipments.h"
#include "rules/growth_utility.h"
#include "rules/season_progress.h"
#include "rules/text/text_manager.h"
#include "widgets/dialogs/quor_dialog_utility.h"
#include "widgets/icons/equip_icon_view.h"
#include "widgets/icons/item_icon_view.h"
#include "widgets/reward_balloon.h"

namespace Quor {
namespace {

using State = SeasonRewardReceiveState;
using TailPosition = BalloonTipView::TailPosition;

constexpr int IconsInLine = 5;

// A null record means neither lane is taken, and All counts for both: a state of BattlePass gives
// true for the paid lane and false for the free one.
bool IsTaken(const Shared<Models::UserSeasonReward>& record, State lane) {
    return record &&
           (record->ReceiveState == static_cast<int>(lane) || record->ReceiveState == static_cast<int>(State::All));
}

} // namespace

REGISTER_COMPONENT(SeasonRewardObject);
REGISTER_COMPONENT(SeasonRewardContentView);

void SeasonRewardObject::Refresh(int shopItemGroupKey, bool isTakeable, bool isTaken) {
    _itemList = MasterUtility::GetShopItemList(shopItemGroupKey);
    ShowReward();
    _boxImage->LoadSprite(isTaken ? _openSprite : _closeSprite);
    // Exactly one of the check mark, button and lock is shown. A taken lane shows the check mark
    // even if it could not be taken now.
    _checkMarkObject->SetActive(isTaken);
    _rewardButton->GetNode()->SetActive(!isTaken && isTakeable);
    _lockMarkObject->SetActive(!isTaken && !isTakeable);
}

void SeasonRewardObject::ShowReward() {
    // Any count other than one is drawn as a box, an empty list included, so _itemList[0] is read
    // only when it exists.
    const bool isBox = _itemList.size() != 1;
    const MasterData::Item item = isBox ? MasterData::Item() : MasterUtility::GetItem(_itemList[0].ItemId());
    const bool isEquipment = item.Category() == LocalAppConst::ItemCategory::EquipmentId;
    _boxButton->GetNode()->SetActive(isBox);
    _equipIcon->GetNode()->SetActive(isEquipment);
    _itemIcon->GetNode()->SetActive(!isBox && !isEquipment);
    if (isEquipment) {
        _equipIcon->RefreshIcon(item, MasterUtility::GetEquipment(item.Id()));
        _equipIcon->InteractableIconButton(true);
    } else if (!isBox) {
        _itemIcon->RefreshIcon(item.Id(), GrowthUtility::GetShopItemValue(_itemList[0], _itemList[0].ItemQuantity()));
        _itemIcon->InteractableIconButton(true);
    }
}

// The button's active flag is the state itself, so the answer holds as of the last Refresh.
bool SeasonRewardObject::IsReceiveReward() const {
    return _rewardButton->GetNode()->IsActiveSelf();
}

Stream<> SeasonRewardObject::OnClickRewardButton() const {
    return _rewardButton->OnClick();
}

Stream<> SeasonRewardObject::OnClickReward() const {
    return _boxButton->OnClick().Merge(_itemIcon->OnClickItemIconButton()).Merge(_equipIcon->OnClickEquipIconButton());
}

void SeasonRewardContentView::InitializeContent(const MasterData::SeasonReward& reward, bool isBottom,
                                                SeasonReceiveCall requestReceiveSeasonBonus) {
    _reward = reward;
    _isBottom = isBottom;
    _requestReceiveSeasonBonus = std::move(requestReceiveSeasonBonus);
    _stepText->SetText(std::to_string(reward.Step()));
    // Subscribing here and not in Refresh keeps one click from running its handler several times.
    _pointCheckButton->OnClick().Subscribe(this, [this] { ShowProgressLevelPoint(); });
    for (const bool isPass : {false, true}) {
        Lane(isPass)->OnClickRewardButton().Subscribe(this,
                                                      [this, isPass] { ShowFinishReceiveRewardItemDialog(isPass); });
        Lane(isPass)->OnClickReward().Subscribe(this, [this, isPass] { ShowRewardItem(isPass); });
    }
}

void SeasonRewardContentView::Refresh(const Shared<Models::UserSeasonReward>& userSeasonReward,
                                      bool isPurchaseBattlePass, bool canReceiveReward) {
    // An open balloon would otherwise stay over content that is being redrawn.
    _balloonTipView->Hide();
    _reachedObject->SetActive(canReceiveReward);
    _freePanel->Refresh(_reward.RewardShopItemGroupkeyNormal(), canReceiveReward,
                        IsTaken(userSeasonReward, State::Free));
    // Reaching the step is enough for the free lane; the paid one also needs the pass, and stays
    // locked without it unless already taken.
    _paidPanel->Refresh(_reward.RewardShopItemGroupkeyPass(), canReceiveReward && isPurchaseBattlePass,
                        IsTaken(userSeasonReward, State::BattlePass));
}

bool SeasonRewardContentView::IsReceiveReward() const {
    return _paidPanel->IsReceiveReward() || _freePanel->IsReceiveReward();
}

Task<> SeasonRewardContentView::ShowFinishReceiveRewardItemDialog(bool isPass) {
    // Counted first, since a reward that raises the level would change the quantities.
    const QuorDialogUtility::Items items = GrowthUtility::GetShopItemObjects(Lane(isPass)->ItemList());
    // A failed request ends here, with no signal and no dialog.
    if (!co_await _requestReceiveSeasonBonus(_reward.Id(),
                                             static_cast<int>(isPass ? State::BattlePass : State::Free))) {
        co_return;
    }
    OnReceiveSeasonBonus.Send();
    co_await QuorDialogUtility::ShowDetailGetDialog(items);
    co_await GameManager::CheckItemStackLimitOverDialog();
}

// A single reward gets its description, while a box lists its items as icons. The side of the tail
// depends on the lane.
void SeasonRewardContentView::ShowRewardItem(bool isPass) {
    const std::vector<MasterData::ShopItem>& rewards = Lane(isPass)->ItemList();
    const Vector3 position = Lane(isPass)->IconPosition();
    const TailPosition tail = isPass ? TailPosition::Left : TailPosition::Right;
    if (rewards.size() == 1) {
        RewardBalloon::ShowDescription(*_balloonTipView, rewards[0].ItemId(), position, tail, _isBottom);
    } else {
        RewardBalloon::ShowText(*_balloonTipView, "", position, tail, _isBottom);
        _balloonTipView->ShowItemIcon(rewards, IconsInLine);
    }
}

void SeasonRewardContentView::ShowProgressLevelPoint() {
    // With 30 points of 50 needed the balloon shows both numbers; at 50 or more a click does
    // nothing.
    if (const int points = SeasonProgress::Points(); points < _reward.RequireKill()) {
        RewardBalloon::ShowText(*_balloonTipView,
                                TextManager::Format("level_point_progress_text_format", points, _reward.RequireKill()),
                                _pointCheckButton->GetNode()->Position(), TailPosition::Center, _isBottom);
    }
}

} // namespace Quor
