#pragma once

#include "engine/reactive/subscription.h"
#include "engine/scene/component.h"

namespace Quor {
class Camera;
class SkeletalAnimation;
} // namespace Quor

namespace Quor::Kestrel {

/// Loops a default animation, and returns to it after each one-shot animation.
class SkeletalAnimationController final : public Component {
public:
    void PlayOneShot(std::string_view toAnimation);

private:
    void Start() override;
    void RevertDefaultAnimation();

    OptionalRef<SkeletalAnimation> _animation;
    std::string _defaultAnimationName;
    FIELDS(_animation, _defaultAnimationName)

    Subscription _revert;
};

/// Plays an animation wherever the screen is touched, in every scene.
class TapEffect final : public Component {
    void Start() override;
    void Update() override;

    Ref<SkeletalAnimation> _tapEffectAnimation;
    std::string _animationName;
    OptionalRef<Camera> _camera;
    FIELDS(_tapEffectAnimation, _animationName, _camera)
};

} // namespace Quor::Kestrel
