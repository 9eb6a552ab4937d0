/*
 * Fills the login dialog from the master tables and the player's stored records, with daily cards
 * on one side and event cards on the other. SetParameters resets the controls, builds both sides
 * and then starts the stamping, which needs the daily panels to exist. Stamping works on the first
 * two entries of the panel list, so the list has to start at the day just received; it is emptied
 * when the dialog hides, and each opening appends afresh.
 */
#include "outgame/bonuses/login/login_bonus_dialog.h"

#include "app/assets/background_sprite_loader.h"
#include "app/game_manager.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/controls/scroll_view.h"
#include "engine/ui/controls/toggle.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "framework/utility/date_time_utility.h"
#include "masterdata/queries/events.h"
#include "masterdata/queries/tables.h"
#include "masterdata/system_voice.h"
#include "outgame/bonuses/login/login_bonus_content.h"
#include "persistence/stores/api_access_data_store.h"
#include "persistence/stores/reply_stores.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/models/event.h"
#include "protocol/schema/event_login_bonus_rewards.h"
#include "protocol/schema/event_login_bonuses.h"
#include "protocol/schema/event_managements.h"
#include "rules/queries/terms.h"
#include "rules/text/text_manager.h"
#include "sound/sound_manager.h"
#include "widgets/dialogs/quor_dialog_utility.h"
#include "widgets/event_login_bonus_content_view.h"

#include <map>

namespace Quor {
namespace {

using RewardsByDay = std::map<int, std::vector<MasterData::LoginBonus>>;

// The map keeps the days ascending, which lets the caller take the last key as the cycle length
// and start from a given day. Rows of one day keep their table order.
RewardsByDay DailyRewards() {
    RewardsByDay days;
    for (const MasterData::LoginBonus& row : MasterUtility::GetTable<MasterData::LoginBonuses>()) {
        days[row.Day()].push_back(row);
    }
    return days;
}

// Unlike a plain remainder, the end of a cycle maps to its last day: with a length of 7, 9
// received days give 2 and 14 give 7. The length must not be 0.
int DayJustReceived(int cycleLength) {
    const int inCycle = GetDataStore<UserDataStore>()->LoginBonusReceivedDays.Value() % cycleLength;
    return inCycle == 0 ? cycleLength : inCycle;
}

} // namespace

REGISTER_COMPONENT(LoginBonusDialogView);

void LoginBonusDialogView::Initialize() {
    _eventToggle->Value().Subscribe(this, [this](bool isOn) { SetActiveEvent(isOn); });
}

void LoginBonusDialogView::SetParameters(Shared<Parameter> param) {
    SetControlsActive(true);
    SetEventLoginPanel();
    CreateDailyPanels(param->GetStamp);
    ResetScroll(_scroll);
    GetStampTask();
}

Task<> LoginBonusDialogView::OnOpen() {
    co_await QuorDialogViewBase::OnOpen();
    SoundManager::Instance()->PlaySystemVoice(SystemVoiceConstants::SystemVoiceType::LoginVoice);
}

void LoginBonusDialogView::SetActiveEvent(bool isEvent) {
    _eventContent->SetActive(isEvent);
    _dailyContent->SetActive(!isEvent);
}

void LoginBonusDialogView::SetControlsActive(bool isActive) {
    _closeButton->GetNode()->SetActive(isActive);
    _toggleArea->SetActive(isActive && !GetDataStore<UserDataStore>()->UserEventLoginBonus.empty());
    _scroll->Vertical = isActive;
}

void LoginBonusDialogView::CreateDailyPanels(bool isStamping) {
    const RewardsByDay days = DailyRewards();
    _noLoginBonusItemText->SetActive(days.empty());
    if (days.empty()) {
        return;
    }
    // Uses the highest day number, not the number of entries; the floor of 1 keeps the remainder
    // in DayJustReceived from dividing by zero.
    const int cycleLength = std::max(days.rbegin()->first, 1);
    const int firstDay = isStamping ? DayJustReceived(cycleLength) : 1;
    // With days 1 to 7 and 9 received, stamping starts at day 2 and makes panels 2 to 7.
    // lower_bound also copes with a start day that has no rows.
    for (auto day = days.lower_bound(firstDay); day != days.end(); ++day) {
        const Ref<LoginBonusContentView> panel = CloneWhileOpen(_origin, _loginBonusContentArea);
        panel->GetNode()->Name = Format("day{0}", day->first);
        panel->GetNode()->SetActive(true);
        panel->Refresh(day->second, cycleLength);
        _loginBonusContentList.push_back(panel);
    }
}

Task<> LoginBonusDialogView::GetStampTask() {
    const QuorDialogUtility::Items items = GetDataStore<UserDataStore>()->LoginBonusItemObjects;
    if (items.empty() || _loginBonusContentList.empty()) {
        co_return;
    }
    SetControlsActive(false);
    const Ref<LoginBonusContentView> today = _loginBonusContentList[0];
    // On the last day of the cycle there is one panel, and no next day to mark.
    const Ref<LoginBonusContentView> tomorrow = _loginBonusContentList.size() > 1 ? _loginBonusContentList[1] : nullptr;
    today->InitializeStamp();
    if (tomorrow) {
        tomorrow->InitializeStamp();
    }

    co_await today->GetStamp();
    co_await QuorDialogUtility::ShowDetailGetDialog(items);
    if (tomorrow) {
        co_await tomorrow->GetNext();
    }
    // Goes through the button's own click, so the dialog closes by the same path as when the
    // player presses it.
    _closeButton->Click();
}

Task<> LoginBonusDialogView::OnClickReceiveToUpdateData() {
    if (co_await _model->GetLoginBonusItem() != 0) {
        co_return;
    }
    // Each panel works its mark out anew from the stored count of received days.
    for (const Ref<LoginBonusContentView>& panel : _loginBonusContentList) {
        panel->ChangePanelData();
    }
    co_await QuorDialogUtility::ShowDetailGetDialog(GetDataStore<LoginBonusDataStore>()->LoginBonusItemList);
    co_await GameManager::CheckItemStackLimitOverDialog();
}

// Starts from the state without events; the title, banner and note change only when a valid card
// is added.
void LoginBonusDialogView::SetEventLoginPanel() {
    _eventTitleText->SetText(TextManager::Get("eventLogin_no_title"));
    _eventTimeObject->SetActive(false);
    _eventBannerImage->GetNode()->SetActive(false);
    _noEventCardNote->SetActive(true);
    for (const auto& record : GetDataStore<UserDataStore>()->UserEventLoginBonus) {
        AddEventCard(*record);
    }
}

void LoginBonusDialogView::AddEventCard(const Models::UserEventLoginBonus& record) {
    const auto card = MasterUtility::GetEventLoginBonus(static_cast<int>(record.EventLoginBonusId));
    if (!card.IsValid() ||
        !MasterUtility::IsCheckLimitTimeAndCountry(card.StartAt(), card.EndAt(), card.EventManagementId())) {
        return;
    }
    // A card tied to an event takes over the title and banner, so with several the last one stays.
    // A card without one sets the title only while no banner is shown.
    if (card.EventManagementId() > 0) {
        SetEventInfo(MasterUtility::GetEventManagement(card.EventManagementId()));
    } else if (!_eventBannerImage->GetNode()->IsActiveSelf()) {
        _eventTitleText->SetText(TextManager::Get(card.Name()));
    }
    CreateEventPanel(card, static_cast<int>(record.LoginDays));
}

void LoginBonusDialogView::SetEventInfo(const MasterData::EventManagement& event) {
    const std::string timeLeft =
        DateTimeUtility::GetDailyQuestElapsedTimeText(ServerClock().Now(), MasterUtility::DataEndTime(event.EndAt()));
    _eventBannerTimeText->SetText(TextManager::Format("event_end_at_title", timeLeft));
    _eventTitleText->SetText(TextManager::Get(event.Name()));
    _eventTimeObject->SetActive(true);
    _eventBannerImage->GetNode()->SetActive(true);
    GameManager::BgLoader().GetBackgroundByResourceImages(_eventBannerImage, event.BannerC());
}

void LoginBonusDialogView::CreateEventPanel(const MasterData::EventLoginBonus& card, int day) {
    _noEventCardNote->SetActive(false);
    for (const auto& reward : MasterUtility::GetEventLoginBonusRewardList(card.RewardGroupId())) {
        const auto panel = _eventPanelOrigin->CloneEventLoginPanel(_eventLoginBonusContentArea);
        DestroyOnHide(panel->GetNode());
        // With 3 login days, rewards for days 1 to 3 count as received and day 4 as next.
        panel->SetDate(reward, card.Name(), /*isGet=*/reward.Days() <= day, /*next=*/reward.Days() == day + 1);
        panel->SetPanelImage(card.SeatPicture());
    }
}

} // namespace Quor
