#pragma once

#include "engine/async/task.h"
#include "persistence/records/local_user_data.h"

#include <functional>

/// The options in the device's account record, as the settings see them.
namespace Quor::Options {

/// With what is still being saved. A quality or frame rate that was never chosen reads as its default.
LocalUserData::Values Current();

/// Saves the current options with that change, so that it undoes no other.
Task<> Change(const std::function<void(LocalUserData::Values&)>& change);

} // namespace Quor::Options
