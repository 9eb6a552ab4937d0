/*
 * Draws one day of the login card and requests the daily reward. Refresh fills the card once with
 * an icon for each row and keeps the day and cycle length, from which ChangePanelData can work out
 * the mark again later. For the animated path, InitializeStamp has to come first: it clears both
 * marks and enables the animator, after which GetStamp or GetNext puts one mark on.
 */
#include "outgame/bonuses/login/login_bonus_content.h"

#include "engine/animation/animator.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/tables.h"
#include "network/endpoints/home.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/schema/item_packs.h"
#include "rules/text/text_manager.h"
#include "sound/sound_manager.h"
#include "widgets/icons/item_icon_view.h"
#include "widgets/reward_balloon.h"

namespace Quor {
namespace {

using PanelType = LoginBonusContentView::LoginBonusPanelType;
using TailPosition = BalloonTipView::TailPosition;

// Picks the balloon's tail by the icon's place among six: index 2 gives Center, index 5 Right, and
// index 6 or more falls back to Left.
TailPosition TailOf(std::size_t index) {
    using enum TailPosition;
    constexpr TailPosition Tails[] = {Left, Left, Center, Center, Right, Right};
    return index < std::size(Tails) ? Tails[index] : Left;
}

} // namespace

REGISTER_COMPONENT(LoginBonusContentModel);
REGISTER_COMPONENT(LoginBonusContentView);

Task<int> LoginBonusContentModel::GetLoginBonusItem() {
    const auto [response, ok] = co_await CallApi(Server::Home::HomeReceiveLoginBonusPost);
    if (!ok) {
        co_return response.ResultCode;
    }
    UpdatePossessions(*response.Data);
    UpdateLoginBonusItem(response.Data->ReceiveItems);
    co_return 0;
}

// With 9 days received in a cycle of 7, inCycle is 2: days 1 and 2 are AlreadyReceived, 3 is Next,
// later ones NoReceive. After exactly 7 it is 0, so day 1 is Next again. A cycle length of 0 skips
// the remainder, which would divide by zero.
PanelType LoginBonusContentView::CheckLoginBonusType(int loginBonusDay, int maxLoginBonusDay) {
    const int received = GetDataStore<UserDataStore>()->LoginBonusReceivedDays.Value();
    const int inCycle = maxLoginBonusDay == 0 ? received : received % maxLoginBonusDay;
    if (loginBonusDay == inCycle + 1) {
        return PanelType::Next;
    }
    return loginBonusDay <= inCycle ? PanelType::AlreadyReceived : PanelType::NoReceive;
}

void LoginBonusContentView::Refresh(const std::vector<MasterData::LoginBonus>& loginBonus, int maxLoginBonusDay) {
    // A second pass would add the icons again, and front() needs at least one row.
    if (IsRefreshed() || loginBonus.empty()) {
        return;
    }
    _day = loginBonus.front().Day();
    _maxLoginBonusDay = maxLoginBonusDay;
    _nextGetText->SetText(TextManager::Get("acquired_loginbonus_text"));
    _loginDayText->SetText(TextManager::Format("loginbonus_day_title", _day));
    for (std::size_t index = 0; index < loginBonus.size(); ++index) {
        AddIcon(loginBonus[index], TailOf(index));
    }
    ChangePanelData();
    MarkRefreshed();
}

void LoginBonusContentView::AddIcon(const MasterData::LoginBonus& reward, TailPosition tail) {
    const Ref<ItemIconView> icon = Clone(_origin, _iconContentArea);
    icon->GetNode()->SetActive(true);
    if (reward.ItemPackGroupId() == 0) {
        icon->RefreshIcon(reward.ItemId(), reward.ItemQuantity());
    } else {
        // A pack is shown through the first row of its group, with that row's minimum quantity.
        const auto pack = MasterUtility::GetTable<MasterData::ItemPacks>().First(&MasterData::ItemPack::GroupId,
                                                                                 reward.ItemPackGroupId());
        icon->RefreshIcon(pack.ItemId(), pack.QuantityMin(), /*requireCount=*/0, pack.IconImage());
    }
    icon->InteractableIconButton(true);
    // The position is read at the click, not now, so it follows the icon when the layout moves it.
    icon->OnClickItemIconButtonId().Subscribe(
        this, [this, icon, tail](int itemId) { OnclickItemIcon(itemId, icon->GetNode()->Position(), tail); });
}

void LoginBonusContentView::OnclickItemIcon(int itemId, Vector3 position, TailPosition tail) {
    RewardBalloon::ShowDescription(*_balloonTip, itemId, position, tail, /*isBottom=*/false);
}

void LoginBonusContentView::ChangePanelData() {
    ChangeRightPanel(CheckLoginBonusType(_day, _maxLoginBonusDay));
}

void LoginBonusContentView::ChangeRightPanel(PanelType panelType) {
    _getStampObject->SetActive(panelType == PanelType::AlreadyReceived);
    _nextObject->SetActive(panelType == PanelType::Next);
}

void LoginBonusContentView::InitializeStamp() {
    _stampAnimator->SetEnabled(true);
    ChangeRightPanel(PanelType::NoReceive);
}

// Takes two delays: one before the stamp and its sound, one before the animator stops.
Task<> LoginBonusContentView::GetStamp() {
    co_await Delay(DelayEffect);
    _getStampObject->SetActive(true);
    SoundManager::Instance()->SE()->Play(SoundDefine::SEType::QuorSeAbilityStop);
    co_await Delay(DelayEffect);
    _stampAnimator->SetEnabled(false);
}

Task<> LoginBonusContentView::GetNext() {
    _nextObject->SetActive(true);
    co_await Delay(DelayEffect);
}

} // namespace Quor
