#pragma once

#include <string>

/// The player's notification switch, and the reminder of refilled action points.
namespace Quor::LocalPushNotification {

/// Read from the save each time, so a wipe switches it back on.
bool IsPushNotification();
void SetPushNotification(bool isOn);

void RegisterChannel(const std::string& channelId, const std::string& name, const std::string& description);
void AddSchedule(const std::string& title, const std::string& message, int badgeCount, int secondsFromNow,
                 const std::string& channelId);
/// Withdraws the notices that are waiting and those already shown.
void AllClear();

/// Replaces any waiting notice by one for the moment of full recovery, if points are missing and notices are on.
void RecoveryActionPoint();

/// Schedules that reminder as the game is suspended, and withdraws it on resuming.
inline void FollowApplicationPause(bool isPaused) {
    if (isPaused) {
        RecoveryActionPoint();
    } else {
        AllClear();
    }
}

} // namespace Quor::LocalPushNotification
