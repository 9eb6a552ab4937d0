/*
 * Collects channels and scheduled notifications in one journal, which callers read by reference.
 */
#include "platform/services/local_notifications.h"

namespace Quor::LocalNotifications {
namespace {

Journal TheJournal;

} // namespace

void RegisterChannel(const std::string& id, Channel channel) {
    // Registering an id again replaces its channel.
    TheJournal.Channels.insert_or_assign(id, std::move(channel));
}

void Schedule(Notification notification) {
    TheJournal.Scheduled.push_back(std::move(notification));
}

void CancelAll() {
    // The channels stay registered.
    TheJournal.Scheduled.clear();
}

const Journal& Received() {
    return TheJournal;
}

} // namespace Quor::LocalNotifications
