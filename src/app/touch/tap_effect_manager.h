#pragma once

#include "engine/engine.h"
#include "framework/core/singleton.h"

namespace Quor {

/// Sparkles where the player touches the screen.
class TapEffectManager final : public Singleton<TapEffectManager> {
public:
    static constexpr std::string_view PrefabPath = "singletons/tap_effect_manager";

    /// Switches it on.
    void Initialize();
    /// Switches it off.
    void EndEvent();

private:
    void OnBeginPress();

    Ref<Node> _tapEffect;
    float _tapEffectCooltime = 0.3F;
    /// In milliseconds.
    int _tapEffectWaitEndtime = 300;
    FIELDS(_tapEffect, _tapEffectCooltime, _tapEffectWaitEndtime)

    Subscription _presses;
    Subscription _hiding;
};

} // namespace Quor
