/*
 * Each click on the button registers the channel, clears the earlier notifications and schedules
 * one test notification.
 */
#include "engine/ui/controls/button.h"
#include "protocol/local_app_const.h"
#include "rules/local_push_notification.h"

namespace Quor {
namespace {

/// A developer's button that schedules a test notification.
class LocalPushNotificationCheck final : public Component {
    void Start() override {
        m_Button->OnClick().Subscribe(this, [] { ScheduleTest(); });
    }

    static void ScheduleTest() {
        // The notification's text also speaks of 45 seconds, so change both together.
        constexpr int DelaySeconds = 45;
        const std::string channel(LocalAppConst::NotificationchannelId);
        // Android does not show a notification whose channel does not exist, so this comes before
        // the scheduling.
        LocalPushNotification::RegisterChannel(channel, "PushTest", "通知の説明");
        LocalPushNotification::AllClear();
        LocalPushNotification::AddSchedule("プッシュ通知一つ目", "45秒経過", /*badgeCount=*/1, DelaySeconds, channel);
    }

    Ref<Button> m_Button;
    FIELDS(m_Button)
};

} // namespace

REGISTER_COMPONENT(LocalPushNotificationCheck);

} // namespace Quor
