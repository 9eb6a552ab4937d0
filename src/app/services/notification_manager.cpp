/*
 * At its start, requests permission for notifications and launches a task that fetches the push
 * token and hands it to AdjustManager.
 */
#include "app/services/notification_manager.h"

#include "app/services/adjust_manager.h"
#include "platform/services/push_messaging.h"

namespace Quor {

void NotificationManager::Start() {
    PushMessaging::RequestPermission();
    PassOnPushToken();
}

Task<> NotificationManager::PassOnPushToken() {
    const std::string token = co_await PushMessaging::GetToken();
    AdjustManager::Instance()->SetDeviceToken(token);
}

} // namespace Quor
