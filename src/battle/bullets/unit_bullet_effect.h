#pragma once

#include "engine/engine.h"
#include "protocol/se_type.h"

namespace Quor {

class Particles;

/// Plays a muzzle flash or a swing with its sound, and returns the effect to its pool when it has died out.
class UnitBulletEffect final : public Object {
public:
    /// An id below 1 is no effect.
    Task<> Initialize(int effectId);
    /// Each call rents the effect anew.
    void Play(Vector3 position, Quaternion rotation);
    void Play(Vector3 scale, Vector3 position, Quaternion rotation);
    /// Hides the effect at once.
    void EffectClear();
    bool IsPlay() const { return _isPlay; }

    /// Set it to end the effect without waiting for its particles.
    bool IsDestroy = false;
    /// The effect has ended and is back in its pool.
    bool IsEffectEnd = false;

private:
    void OnDestroy() override { Release(); }
    void CheckEnd();
    void Release();

    std::string _templateName;
    Ref<Node> _shootEffect;
    Ref<Particles> _shootEffectParticleSystem;
    SoundDefine::SEType _shootCue{};
    bool _isPlay = false;
    Subscription _endWatch;
};

} // namespace Quor
