#pragma once

#include "engine/async/task.h"

#include <string>

/// Stands in for a push-messaging service. No message ever arrives.
namespace Quor::PushMessaging {

inline Task<bool> RequestPermission() {
    co_return true;
}

inline Task<std::string> GetToken() {
    co_return "stand-in-push-token";
}

} // namespace Quor::PushMessaging
