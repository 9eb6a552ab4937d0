#pragma once

#include "engine/scene/node.h"
#include "engine/tween/node_tweens.h"

/// The one tremble that the window, the background and the characters share.
namespace Quor::StoryShake {

constexpr float Strength = 3;
constexpr int Vibrato = 90;
constexpr float DefaultTime = 1;

/// A `time` of zero or less is the default one. However the shake ends, the node is back in its place.
inline Tween Once(Owner owner, Ref<Node> node, float time, float intensity) {
    const Shake shake{.Strength = Strength * intensity, .Vibrato = Vibrato, .FadeOut = false};
    return Tweens::ShakePosition(owner, node, time > 0 ? time : DefaultTime, shake)
        .OnKill([node, rest = node->LocalPosition()] {
            if (node) {
                node->SetLocalPosition(rest);
            }
        });
}

/// With a `time` of zero it goes on until it is killed.
inline Tween Start(Owner owner, Ref<Node> node, float time, float intensity) {
    return Once(owner, node, time, intensity).SetLoops(time == 0 ? Tween::Endless : 1);
}

} // namespace Quor::StoryShake
