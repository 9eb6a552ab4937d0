/*
 * Shows buff effects rented from their pools and keeps them from piling up. For each template name
 * it holds the recent starts, against which repeats are checked, and the effects now showing. Play
 * checks for a repeat, makes room, rents, places and activates the effect, and enters it in both
 * lists. EndFrame has to run every frame, since it drops old starts and returns one-shot effects
 * that have ended.
 */
#include "battle/flow/pools/buff_effect_player.h"

#include "battle/ai/enemy_unit.h"
#include "battle/ai/familiar_unit.h"
#include "engine/loop/time.h"
#include "engine/reactive/streams.h"
#include "engine/render/world/particles.h"
#include "framework/extensions/number_extensions.h"
#include "masterdata/queries/constants.h"

#include <algorithm>

namespace Quor {

namespace {

/// A start this close to a recent one of the same effect is dropped.
constexpr float BuffEffectDistance = 0.5F;
constexpr double RecentSeconds = 0.23;
constexpr std::size_t MaxBuffEffectDisplay = 32;

/// The effects of units that end with the stage end with it too.
CacheArea AreaFor(Ref<UnitBase> unit) {
    const bool isTemporary = unit.As<EnemyUnit>() || unit.As<TemporaryFamiliarUnit>();
    return isTemporary ? CacheArea::Temporary : CacheArea::Permanent;
}

Vector3 StartPosition(const Node& target, bool isRaised) {
    const int height = isRaised ? MasterUtility::GetConstInt("buff_effect_relative_position_y") : 0;
    return target.Position() + Vector3::Up * ThousandthRateToFloat(height);
}

/// Until the effect is switched off, so that its next renter does not inherit the target.
void FollowTarget(Ref<Node> effect, Ref<Node> target) {
    Streams::EveryFrame().TakeUntil(Streams::Disabled(effect)).Subscribe(effect, [effect, target] {
        // The target may be destroyed first; the effect then stays where it was last put.
        if (target) {
            effect->SetPosition(target->Position());
        }
    });
}

} // namespace

Task<> BuffEffectPlayer::Play(std::string templateName, Ref<Node> target, Ref<UnitBase> unit,
                              BuffEffectOptions options) {
    if (!target) {
        co_return;
    }
    // Read before the wait for the pool, as the target may be gone by the time loading is done.
    const Vector3 position = StartPosition(*target, options.IsRelativePositionY);
    const Quaternion rotation = target->Rotation();
    std::vector<BuffEffectStruct>& recent = _buffEffectCache[templateName];
    std::vector<RingBuffEffectStruct>& live = _ringBuffEffectCache[templateName];
    if (!options.IsRevival && IsRepeat(recent, position)) {
        co_return;
    }
    // The oldest effect goes back before the rent, so that its copy can be lent out again instead
    // of a new one being cloned.
    MakeRoom(live);
    const Ref<Node> effect = co_await _pools->RentAsync(PoolType::BuffEffect, templateName, AreaFor(unit));
    if (!effect) {
        co_return;
    }
    effect->SetPosition(position);
    effect->SetRotation(rotation);
    effect->SetActive(true);

    const Ref<Particles> particles = effect->GetComponentInChildren<Particles>();
    recent.push_back({position, Time::Now()});
    // The end of a stage takes effects back without telling; such an entry must not push out the effect's next use.
    Forget(live, effect);
    // Only one-shot effects keep their particles here. EndFrame passes over an entry without them,
    // so a looping effect stays listed until Forget or MakeRoom takes it out.
    live.push_back({effect, options.IsDisableLoop ? particles : nullptr});
    // An effect without particles is still shown, but PostProc and following are skipped.
    if (!particles) {
        co_return;
    }
    if (options.IsDisableLoop) {
        particles->SetLooping(false);
    }
    if (options.PostProc) {
        options.PostProc(particles, effect);
    }
    if (options.IsFollow) {
        FollowTarget(effect, target);
    }
}

void BuffEffectPlayer::Forget(const std::string& templateName, Ref<Node> effectObj) {
    Forget(_ringBuffEffectCache[templateName], effectObj);
}

void BuffEffectPlayer::EndFrame() {
    for (auto& [name, starts] : _buffEffectCache) {
        // A start at 10.0 seconds is still kept at 10.2 and goes at the end of the first frame
        // from 10.23 on.
        std::erase_if(starts,
                      [](const BuffEffectStruct& start) { return Time::Now() - start.StartTime >= RecentSeconds; });
    }
    for (auto& [name, live] : _ringBuffEffectCache) {
        std::erase_if(live, [this](const RingBuffEffectStruct& effect) {
            const bool isOver = effect.OneShot && !effect.OneShot->IsAlive();
            if (isOver) {
                _pools->Return(PoolType::BuffEffect, effect.EffectObj);
            }
            return isOver;
        });
    }
}

bool BuffEffectPlayer::IsRepeat(const std::vector<BuffEffectStruct>& recent, Vector3 position) {
    return !recent.empty() && Distance(recent.front().Pos, position) <= BuffEffectDistance;
}

void BuffEffectPlayer::MakeRoom(std::vector<RingBuffEffectStruct>& live) {
    // The limit holds for each template name by itself: with 32 showing, the next start takes back
    // the first.
    if (live.size() >= MaxBuffEffectDisplay) {
        // Held in a variable of its own, because erasing destroys the entry that refers to it.
        const Ref<Node> oldest = live.front().EffectObj;
        live.erase(live.begin());
        _pools->Return(PoolType::BuffEffect, oldest);
    }
}

void BuffEffectPlayer::Forget(std::vector<RingBuffEffectStruct>& live, Ref<Node> effectObj) {
    std::erase_if(live, [&](const RingBuffEffectStruct& effect) { return effect.EffectObj == effectObj; });
}

} // namespace Quor
