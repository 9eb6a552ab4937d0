/*
 * Keeps the player's notification switch in the save and schedules the reminder that action points
 * are full. RecoveryActionPoint checks the points and the switch, then registers the channel,
 * clears old notices and adds the new one. AddSchedule does not look at the switch, so its callers
 * must.
 */
#include "rules/local_push_notification.h"

#include "base/numeric.h"
#include "persistence/quor_save_utility.h"
#include "persistence/stores/api_access_data_store.h"
#include "persistence/stores/user_data_store.h"
#include "platform/services/local_notifications.h"
#include "protocol/local_app_const.h"
#include "rules/text/text_manager.h"

namespace Quor::LocalPushNotification {
namespace {

constexpr const char* ApplicationName = "Quor";

} // namespace

bool IsPushNotification() {
    // A save without an entry counts as on.
    return QuorSaveUtility::LoadOrDefault(SaveKeys::PushNotification, true);
}

void SetPushNotification(bool isOn) {
    QuorSaveUtility::Save(SaveKeys::PushNotification, isOn);
}

void RegisterChannel(const std::string& channelId, const std::string& name, const std::string& description) {
    LocalNotifications::RegisterChannel(channelId, {name, description, LocalNotifications::Importance::High});
}

void AddSchedule(const std::string& title, const std::string& message, int badgeCount, int secondsFromNow,
                 const std::string& channelId) {
    LocalNotifications::Schedule({
        .ChannelId = channelId,
        .Title = title,
        .Text = message,
        .SmallIcon = "ic_stat_notify_small",
        .LargeIcon = "ic_stat_notify_large",
        .FireTime = DateTime::Now().AddSeconds(secondsFromNow),
        .Number = badgeCount,
    });
}

void AllClear() {
    LocalNotifications::CancelAll();
}

void RecoveryActionPoint() {
    const auto user = GetDataStore<UserDataStore>();
    // Returning here leaves notices that are already waiting in place, because AllClear is not
    // reached.
    if (user->ActionPoint.Value() >= user->MaxActionPoint.Value() || !IsPushNotification()) {
        return;
    }
    // Both times are the server's, and only their difference is passed on, so a device clock that
    // is wrong does not change the delay. With recovery due at 12:10 and a server time of 12:00,
    // the notice comes 600 seconds from now.
    const TimeSpan untilFull = user->ActionPointRecoveredAt.Value() - ServerClock().Now();
    RegisterChannel(LocalAppConst::NotificationchannelId, ApplicationName, TextManager::GetFixedText("スタミナ全回復"));
    // Has to come before AddSchedule, or it would cancel the new notice too.
    AllClear();
    AddSchedule(TextManager::Get("recovery_actionpoint_noticetitle"),
                TextManager::Get("recovery_actionpoint_noticemessage"), 1, TruncateToInt(untilFull.TotalSeconds()),
                LocalAppConst::NotificationchannelId);
}

} // namespace Quor::LocalPushNotification
