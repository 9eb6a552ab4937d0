#pragma once

#include "engine/engine.h"

#include <vector>

namespace Quor {

class Particles;

/// One effect of a level-up. It plays whenever its node is shown.
struct EffectContent {
    /// A share of the effect's whole seconds.
    int GetWaitTimeForMillisecond(int coef) const;
    bool IsEnd() const;

    Ref<Node> EffectObject;
    Ref<Particles> ParticleSystem;
};

/// The sparks of a level-up: they gather on what is spent, fly to what is raised, and burst there. Its template is
/// "ui/widgets/level_up_effects", to be placed over the dialog's content. Positions are world points, and offsets are
/// in interface units.
class LevelUpDirectionContent final : public Component {
public:
    using Effects = std::vector<EffectContent>;

    /// The charge, if asked for, and then the flight with its sound.
    Task<> PlaySparks(std::vector<Vector3> spent, Vector3 raised, bool isCharged);
    /// The burst.
    void PlayLevelUpEffect(Vector3 position);
    /// Swells a value and lets it shrink back. `change` runs while it is at its largest.
    Task<> Pulse(Ref<Node> node, std::function<void()> change = {});
    /// Destroys the effects that are at rest.
    void ClearEffect();

private:
    Effects MakeTraceEffect(const std::vector<Vector3>& starts);
    Task<> PlayTraceEffect(Effects effects, Vector3 endPosition);
    Effects MakeChargeEffect(const std::vector<Vector3>& starts);
    Task<> PlayChargeEffect(Effects effects);
    Task<> ReturnChargeEffect(Effects effects);

    /// An effect from the pool or else a new one, hidden at that position.
    EffectContent Take(Effects& pool, Ref<Node> origin, Vector3 position);
    static void Return(Effects& pool, const Effects& effects);

    Ref<Node> _traceEffectOrigin;
    Ref<Node> _chargeEffectOrigin;
    Ref<Node> _levelupEffectOrigin;
    /// For each thing spent.
    int _makeTraceEffectCount = 3;
    /// The ranges of the offset by which a spark swerves.
    Vector2 _traceEffectRandX{120, 150};
    Vector2 _traceEffectRandY{120, 180};
    float _traceEffectDuration = 0.5F;
    Vector2 _levelupEffectOffset;
    Vector3 _effectScale{1.5F, 1.5F, 1};
    /// The seconds in which a pulse swells, and in which it shrinks.
    Vector2 _effectTime{0.15F, 0.25F};
    FIELDS(_traceEffectOrigin, _chargeEffectOrigin, _levelupEffectOrigin, _makeTraceEffectCount, _traceEffectRandX,
           _traceEffectRandY, _traceEffectDuration, _levelupEffectOffset, _effectScale, _effectTime)

    Effects _traceEffectList;
    Effects _chargeEffectList;
    /// Never more than one.
    Effects _levelupEffectList;
};

} // namespace Quor
