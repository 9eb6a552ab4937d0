/*
 * Shows the user's login bonuses from the current day on, and plays the stamps and the gifts while
 * closing. SetParameters builds the panels and starts the wait that WaitToClose hands out. On
 * closing, CloseTask takes the bonuses one after another and finds the panels of today and
 * tomorrow in _eventLoginPanelList. The panels have to last until it is done, so it runs ahead of
 * the base class's closing.
 */
#include "outgame/events/event_login_bonus_dialog.h"

#include "app/dialogs/common_dialog_view.h"
#include "engine/scene/lookup.h"
#include "engine/ui/graphics/text.h"
#include "framework/utility/date_time_utility.h"
#include "masterdata/queries/events.h"
#include "masterdata/system_voice.h"
#include "outgame/events/event_banner_strip.h"
#include "persistence/stores/api_access_data_store.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/models/event.h"
#include "protocol/schema/event_login_bonus_rewards.h"
#include "protocol/schema/event_login_bonuses.h"
#include "rules/queries/terms.h"
#include "rules/text/text_manager.h"
#include "sound/sound_manager.h"
#include "widgets/dialogs/quor_dialog_utility.h"
#include "widgets/event_login_bonus_content_view.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(EventLoginBonusDialogView);

namespace {

MasterData::EventLoginBonus CardOf(const Models::UserEventLoginBonus& record) {
    return MasterUtility::GetEventLoginBonus(static_cast<int>(record.EventLoginBonusId));
}

} // namespace

void EventLoginBonusDialogView::SetParameters(Shared<Parameter> param) {
    // The panels of an earlier showing were destroyed on hiding, so their references must go
    // before new ones are added.
    _eventLoginPanelList.clear();
    for (const auto& record : GetDataStore<UserDataStore>()->UserEventLoginBonus) {
        AddCard(*record);
    }
    _onShow = Linger();
}

void EventLoginBonusDialogView::AddCard(const Models::UserEventLoginBonus& record) {
    const MasterData::EventLoginBonus card = CardOf(record);
    if (!card.IsValid()) {
        return;
    }
    for (const auto& reward : MasterUtility::GetEventLoginBonusRewardList(card.RewardGroupId())) {
        // Days before the current one are left out. With LoginDays 3 and rewards for 7 days,
        // panels for days 3 to 7 are made, and day 3 is the one to be stamped.
        if (reward.Days() >= record.LoginDays) {
            const auto panel = _eventLoginPanelOrign->CloneEventLoginPanel(_eventLoginPanelParent);
            DestroyOnHide(panel->GetNode());
            // Today's panel starts unstamped as well, since its stamp is played on closing.
            panel->SetDate(reward, card.Name(), /*isGet=*/false, /*next=*/false);
            panel->SetPanelImage(card.SeatPicture());
            _eventLoginPanelList.push_back(panel);
        }
    }
    // There is one banner and one time text for all bonuses, so with several the last one that has
    // a valid event sets the time shown.
    if (const auto event = MasterUtility::GetEventManagement(card.EventManagementId()); event.IsValid()) {
        _banner->Show(event);
        const TimeSpan left = MasterUtility::DataEndTime(event.EndAt()) - ServerClock().Now();
        _eventTimeText->SetText(TextManager::Format("event_end_at_title", DateTimeUtility::GetTimeRemainingText(left)));
    }
}

Task<> EventLoginBonusDialogView::Linger() {
    co_await Delay(EventLoginBonusContentView::DelayEffet);
    // Nobody would see the stamp beneath the report of a failed request.
    co_await WaitWhile([] { return static_cast<bool>(FindComponent<CommonDialogView>()); });
}

Task<> EventLoginBonusDialogView::OnOpen() {
    // The voice waits until the base class has finished opening the dialog.
    co_await QuorDialogViewBase::OnOpen();
    SoundManager::Instance()->PlaySystemVoice(SystemVoiceConstants::SystemVoiceType::EventLoginVoice);
}

Task<> EventLoginBonusDialogView::OnClose() {
    co_await CloseTask();
    co_await QuorDialogViewBase::OnClose();
}

Task<> EventLoginBonusDialogView::CloseTask() {
    const auto user = GetDataStore<UserDataStore>();
    // The loop runs over a copy, so a change to the stored list during the waits below cannot
    // upset it.
    for (const int id : user->EventLoginBonusId.Copy()) {
        const auto record =
            user->UserEventLoginBonus.Find([id](const auto& each) { return each->EventLoginBonusId == id; });
        const Ref<EventLoginBonusContentView> today = record ? GetRecievePanel(*record, false) : nullptr;
        // Without a record or a panel for today there is nothing to stamp, and the gift dialog of
        // this bonus is skipped too.
        if (!today) {
            continue;
        }
        co_await today->GetStamp();
        co_await QuorDialogUtility::ShowDetailGetDialog(today->ItemObjectList);
        // After the last day there is no next panel: day 7 of 7 looks for day 8, finds no reward
        // and gets null.
        if (const auto tomorrow = GetRecievePanel(*record, true)) {
            co_await tomorrow->NextStamp();
        }
    }
}

Ref<EventLoginBonusContentView> EventLoginBonusDialogView::GetRecievePanel(const Models::UserEventLoginBonus& record,
                                                                           bool isNext) const {
    const auto rewards = MasterUtility::GetEventLoginBonusRewardList(CardOf(record).RewardGroupId());
    const auto reward =
        std::ranges::find(rewards, record.LoginDays + (isNext ? 1 : 0), &MasterData::EventLoginBonusReward::Days);
    // Panels of several bonuses share the list and can have the same day, so they are matched by
    // the id of the reward row. The test against end() comes first, as a day without a reward must
    // not be dereferenced.
    const auto panel = std::ranges::find_if(_eventLoginPanelList, [&](const auto& each) {
        return reward != rewards.end() && each->EventLoginBonusesRewardId == reward->Id();
    });
    return panel != _eventLoginPanelList.end() ? *panel : nullptr;
}

} // namespace Quor
