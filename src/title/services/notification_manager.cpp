/*
 * Asks for push permission at start, then passes the push token to AdjustManager once it arrives,
 * without making Start wait.
 */
#include "title/services/notification_manager.h"

#include "platform/services/push_messaging.h"
#include "title/services/adjust_manager.h"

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
