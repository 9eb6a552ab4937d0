#pragma once

#include "engine/engine.h"
#include "framework/core/singleton.h"

namespace Quor {

enum class AdsPlace { ActionPoint = 2, Revival = 6, NPC, Roulette, Gold, Event };

/// Shows rewarded advertisements.
class AdsManager final : public Singleton<AdsManager> {
public:
    void Initialize() {}

    /// Whether the reward was earned.
    Task<bool> ShowAD(AdsPlace place, std::function<void()> onBeforeShow = {}, std::function<void()> onFailure = {});
};

} // namespace Quor
