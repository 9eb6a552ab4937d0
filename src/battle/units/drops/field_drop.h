#pragma once

#include "base/shared.h"
#include "engine/scene/component.h"

namespace Quor {

class Sprite;
class SpriteRenderer;
class TrailRenderer;

/// Something an enemy dropped: it hops twice, lies still, and when it is called in, rises and flies to the player.
class FieldDrop : public Component {
public:
    /// Shows it where it stands. `scatter` is its drift while it hops, in units a second.
    void Launch(Ref<Node> player, Vector3 scatter);
    /// False once the player has it.
    bool IsPlayAnimation() const { return _step != Step::Collected; }

    /// It comes to the player without waiting for the stage to be cleared.
    bool IsOrderedRecovery = false;

protected:
    void OnEnable() override { SkipsNextSound() = false; }
    void Update() override;
    virtual void PlayBounceSound() const = 0;
    virtual void PlayCollectSound() const = 0;
    /// Drops arrive in a crowd, so only every second one of a kind is heard. This says that the next is not.
    virtual bool& SkipsNextSound() const = 0;

private:
    enum class Step { Hop, Bounce, Up, RecoverDelay, Recover, Collected };

    void Enter(Step step);
    void Hop(float seconds, float height, Step next);
    void Rise();
    void FlyToPlayer();

    Ref<TrailRenderer> _trail;
    /// The bounce is this many times lower and shorter than the first hop.
    float _attenuation = 2.6F;
    float _recoverSpeed = 4;
    float _recoverDelay = 0.2F;
    FIELDS(_trail, _attenuation, _recoverSpeed, _recoverDelay)

    Ref<Node> _player;
    Vector3 _scatter;
    Step _step = Step::Collected;
    float _secondsInStep = 0;
};

/// A piece of gold.
class Coin final : public FieldDrop {
    void Update() override;
    void PlayBounceSound() const override;
    void PlayCollectSound() const override;
    bool& SkipsNextSound() const override;

    /// In degrees a second.
    float _rotateSpeed = 72;
    FIELDS(_rotateSpeed)
};

/// An item or a heart, shown by its icon.
class DropItem final : public FieldDrop {
public:
    void Initialize(Shared<Sprite> icon);

private:
    void PlayBounceSound() const override;
    void PlayCollectSound() const override;
    bool& SkipsNextSound() const override;

    Ref<SpriteRenderer> _contentIcon;
    FIELDS(_contentIcon)
};

} // namespace Quor
