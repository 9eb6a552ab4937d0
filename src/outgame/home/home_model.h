#pragma once

#include "engine/engine.h"
#include "network/network_model_base.h"

namespace Quor {

/// The home tab's state and requests.
// TODO(outgame/home): everything.
class HomeModel final : public NetworkModelBase {
public:
    /// 0 when store purchases are stopped for this player, and when the call failed.
    Task<int> RequestGetAvailablePurchase();

    /// The start button should look again at the chapter and the action points.
    Subject<> OnChangeChapter;
};

} // namespace Quor
