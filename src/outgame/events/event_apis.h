#pragma once

#include "base/shared.h"
#include "engine/async/task.h"
#include "protocol/models/fwd.h"

#include <functional>
#include <string>

namespace Quor {

class TreasureBoxData;

/// The server calls that the event tab lends to the dialogs of its features. Those that give a bool give success.
struct EventApis {
    std::function<Task<bool>(Shared<Models::ShopPack>, int count, std::string receipt, std::string signature)>
        PurchaseApi;
    std::function<Task<bool>(int presentId, int count)> PresentApi;
    std::function<Task<bool>(Shared<TreasureBoxData>, int count)> PlayGachaApi;
    std::function<Task<bool>(int gachaId)> NextBoxGachaApi;
    std::function<Task<int>()> GetHomeInfo;
};

} // namespace Quor
