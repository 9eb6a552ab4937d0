#pragma once

#include "base/date_time.h"

#include <map>
#include <string>
#include <vector>

/// Stands in for a phone's scheduled notifications. It keeps them in memory and shows none.
namespace Quor::LocalNotifications {

enum class Importance { Default, High };

struct Channel {
    std::string Name;
    std::string Description;
    LocalNotifications::Importance Importance = Importance::Default;
};

struct Notification {
    std::string ChannelId;
    std::string Title;
    std::string Text;
    std::string SmallIcon;
    std::string LargeIcon;
    DateTime FireTime;
    int Number = 0;
};

struct Journal {
    std::map<std::string, Channel> Channels;
    std::vector<Notification> Scheduled;
};

void RegisterChannel(const std::string& id, Channel channel);
void Schedule(Notification notification);
void CancelAll();

const Journal& Received();

} // namespace Quor::LocalNotifications
