#pragma once

#include "framework/core/singleton.h"

namespace Quor {

/// Asks leave to show notifications, and passes the push-messaging token on to the attribution service.
class NotificationManager final : public Singleton<NotificationManager> {
private:
    void Start() override;
    Task<> PassOnPushToken();
};

} // namespace Quor
