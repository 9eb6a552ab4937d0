#include "battle/flow/pools/buff_effect_player.h"

#include "battle/ai/enemy_unit.h"
#include "battle/ai/familiar_unit.h"
#include "engine/async/wait.h"
#include "engine/reactive/streams.h"
#include "engine/render/world/particles.h"
#include "framework/extensions/number_extensions.h"
#include "masterdata/master_utility.h"

#include <algorithm>

namespace Quor {

namespace {

/// A start this close to a recent one of the same effect is dropped.
constexpr float BuffEffectDistance = 0.5F;
constexpr int MaxBuffEffectFrameCount = 15;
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
    const Vector3 position = StartPosition(*target, options.IsRelativePositionY);
    const Quaternion rotation = target->Rotation();
    if (!options.IsRevival && IsRepeat(templateName, position)) {
        co_return;
    }
    MakeRoom(templateName);
    const Ref<Node> effect = co_await _pools->RentAsync(PoolType::BuffEffect, templateName, AreaFor(unit));
    if (!effect) {
        co_return;
    }
    const CancellationToken pushedOut = Remember(templateName, effect, position);
    effect->SetPosition(position);
    effect->SetRotation(rotation);
    effect->SetActive(true);

    const Ref<Particles> particles = effect->GetComponentInChildren<Particles>();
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
    if (options.IsDisableLoop) {
        co_await WaitWhile([&] { return !pushedOut.IsCancelled() && particles && particles->IsAlive(); });
        if (!pushedOut.IsCancelled()) {
            Forget(templateName, effect);
            _pools->Return(PoolType::BuffEffect, effect);
        }
    }
}

void BuffEffectPlayer::Forget(const std::string& templateName, Ref<Node> effectObj) {
    std::erase_if(_ringBuffEffectCache[templateName],
                  [&](const RingBuffEffectStruct& live) { return live.EffectObj == effectObj; });
}

void BuffEffectPlayer::AgeRecentStarts() {
    for (auto& [name, starts] : _buffEffectCache) {
        for (BuffEffectStruct& start : starts) {
            ++start.Count;
        }
        std::erase_if(starts, [](const BuffEffectStruct& start) { return start.Count >= MaxBuffEffectFrameCount; });
    }
}

bool BuffEffectPlayer::IsRepeat(const std::string& templateName, Vector3 position) {
    const std::vector<BuffEffectStruct>& recent = _buffEffectCache[templateName];
    return !recent.empty() && Distance(recent.front().Pos, position) <= BuffEffectDistance;
}

void BuffEffectPlayer::MakeRoom(const std::string& templateName) {
    std::vector<RingBuffEffectStruct>& live = _ringBuffEffectCache[templateName];
    if (live.size() < MaxBuffEffectDisplay) {
        return;
    }
    RingBuffEffectStruct oldest = live.front();
    live.erase(live.begin());
    oldest.CancelToken.Cancel();
    _pools->Return(PoolType::BuffEffect, oldest.EffectObj);
}

CancellationToken BuffEffectPlayer::Remember(const std::string& templateName, Ref<Node> effect, Vector3 position) {
    // The end of a stage takes effects back without telling; such an entry must not push out the effect's next use.
    Forget(templateName, effect);
    _buffEffectCache[templateName].push_back({position});
    return _ringBuffEffectCache[templateName].emplace_back(CancellationSource(), effect).CancelToken.Token();
}

} // namespace Quor
