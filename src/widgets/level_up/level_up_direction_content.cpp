/*
 * Plays level-up effects: sparks that fly from several points to one, a charge before them, a
 * burst, and a pulse of a node. The effects are clones kept in three pools. Take removes one from
 * its pool or makes a new one, hidden and in place; the play methods switch it on, and it goes
 * back through Return or, for the burst, at once. ClearEffect destroys what lies in the pools at
 * that moment, so effects taken out for a running flight are not among them.
 */
#include "widgets/level_up/level_up_direction_content.h"

#include "engine/loop/random.h"
#include "engine/render/world/particles.h"
#include "engine/tween/node_tweens.h"
#include "engine/ui/canvas.h"
#include "sound/sound_manager.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(LevelUpDirectionContent);

namespace {

constexpr int MillisecondsPerSecond = 1000;
/// The sparks set off after this part of the charge.
constexpr int ChargeEffectDivisionNum = 5;

// The offset grows and shrinks with the canvas: {10, 0} at a scale factor of 0.5 moves the point
// by 5.
Vector3 Moved(Vector3 point, Vector2 offset) {
    return point + Vector3{offset.x, offset.y, 0} * Canvas::ScaleFactor();
}

} // namespace

int EffectContent::GetWaitTimeForMillisecond(int coef) const {
    // The cast drops the fraction of the duration first: 2.5 seconds and a coef of 5 give 2 * 1000
    // / 5 = 400.
    return static_cast<int>(ParticleSystem->Duration) * MillisecondsPerSecond / coef;
}

bool EffectContent::IsEnd() const {
    return ParticleSystem->PlaybackTime() <= ParticleSystem->Duration || !ParticleSystem->IsAlive();
}

Task<> LevelUpDirectionContent::PlaySparks(std::vector<Vector3> spent, Vector3 raised, bool isCharged) {
    const Effects sparks = MakeTraceEffect(spent);
    if (isCharged) {
        co_await PlayChargeEffect(MakeChargeEffect(spent));
    }
    SoundManager::Instance()->SE()->Play(SoundDefine::SEType::QuorSeEnhancement);
    co_await PlayTraceEffect(sparks, raised);
}

Task<> LevelUpDirectionContent::Pulse(Ref<Node> node, std::function<void()> change) {
    co_await Tweens::Scale(this, node, _effectScale, _effectTime.x);
    // The node may be gone after the wait; then the change is not made either.
    if (!node) {
        co_return;
    }
    if (change) {
        change();
    }
    co_await Tweens::Scale(this, node, 1, _effectTime.y);
}

void LevelUpDirectionContent::ClearEffect() {
    for (Effects* pool : {&_traceEffectList, &_chargeEffectList, &_levelupEffectList}) {
        for (const EffectContent& effect : std::exchange(*pool, {})) {
            effect.EffectObject->Destroy();
        }
    }
}

LevelUpDirectionContent::Effects LevelUpDirectionContent::MakeTraceEffect(const std::vector<Vector3>& starts) {
    Effects effects;
    for (const Vector3 start : starts) {
        for (int made = 0; made < _makeTraceEffectCount; ++made) {
            effects.push_back(Take(_traceEffectList, _traceEffectOrigin, start));
        }
    }
    return effects;
}

Task<> LevelUpDirectionContent::PlayTraceEffect(Effects effects, Vector3 endPosition) {
    const Sequence flight(this);
    for (const EffectContent& effect : effects) {
        const Ref<Node> spark = effect.EffectObject;
        // Each spark gets its own random swerve, so those from one start fan out before they meet
        // at the end.
        const Vector2 swerve{Random::Range(_traceEffectRandX.x, _traceEffectRandX.y),
                             Random::Range(_traceEffectRandY.x, _traceEffectRandY.y)};
        spark->SetActive(true);
        flight.Join(Tweens::Path(this, spark, {Moved(spark->Position(), swerve), endPosition}, _traceEffectDuration));
    }
    co_await flight;
    Return(_traceEffectList, effects);
}

LevelUpDirectionContent::Effects LevelUpDirectionContent::MakeChargeEffect(const std::vector<Vector3>& starts) {
    Effects effects;
    for (const Vector3 start : starts) {
        effects.push_back(Take(_chargeEffectList, _chargeEffectOrigin, start));
    }
    return effects;
}

Task<> LevelUpDirectionContent::PlayChargeEffect(Effects effects) {
    // The first effect stands for the whole list below, so an empty list must leave here.
    if (effects.empty()) {
        co_return;
    }
    for (const EffectContent& effect : effects) {
        effect.EffectObject->SetActive(true);
    }
    // Held as a double so that the division by 1000 keeps the fraction: 400 gives 0.4 seconds,
    // where two ints would give 0.
    const double milliseconds = effects.front().GetWaitTimeForMillisecond(ChargeEffectDivisionNum);
    co_await Delay(milliseconds / MillisecondsPerSecond);
    // Not awaited, so the sparks don't have to wait for the charge to be put back.
    ReturnChargeEffect(effects);
}

// Takes the list by value: the coroutine keeps its own copy, which the waiting lambda can still
// refer to after the caller has returned.
Task<> LevelUpDirectionContent::ReturnChargeEffect(Effects effects) {
    co_await WaitUntil([&] { return effects.front().IsEnd(); });
    Return(_chargeEffectList, effects);
}

void LevelUpDirectionContent::PlayLevelUpEffect(Vector3 position) {
    const EffectContent burst = Take(_levelupEffectList, _levelupEffectOrigin, Moved(position, _levelupEffectOffset));
    burst.EffectObject->SetActive(true);
    _levelupEffectList.push_back(burst);
}

EffectContent LevelUpDirectionContent::Take(Effects& pool, Ref<Node> origin, Vector3 position) {
    EffectContent effect;
    if (const auto idle = std::ranges::find_if(pool, &EffectContent::IsEnd); idle != pool.end()) {
        effect = *idle;
        pool.erase(idle);
    } else {
        effect.EffectObject = Clone(origin, GetNode());
        // The search includes inactive nodes, so it also works when the clone starts out hidden.
        effect.ParticleSystem = effect.EffectObject->GetComponentInChildren<Particles>(Inactive::Include);
    }
    effect.EffectObject->SetActive(false);
    effect.EffectObject->SetPosition(position);
    return effect;
}

// The nodes stay active here; Take hides them before they are used again.
void LevelUpDirectionContent::Return(Effects& pool, const Effects& effects) {
    for (const EffectContent& effect : effects) {
        effect.ParticleSystem->Stop();
        pool.push_back(effect);
    }
}

} // namespace Quor
