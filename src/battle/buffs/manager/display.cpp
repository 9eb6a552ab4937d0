/*
 * Shows a unit's buffs: the circles that turn around it, the loop effects of its conditions and
 * the one-off effects of hits. All of these objects are borrowed from BattlePoolManager and arrive
 * through a coroutine or a callback, so each arrival is checked against the present state and
 * handed back if it is no longer wanted. Circles are kept by category in _circleBuffDict, and loop
 * effects in the EffectObjList of their condition. The pool may take an object back on its own, so
 * both are filtered before use to those that are still with this unit.
 */
#include "battle/buffs/buff_manager.h"

#include "battle/ai/familiar_unit.h"
#include "battle/buffs/buff_cond.h"
#include "battle/buffs/circle_buff.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/pools/battle_pool_manager.h"
#include "engine/async/wait.h"
#include "framework/extensions/number_extensions.h"
#include "masterdata/buff_values.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/rates.h"

#include <algorithm>

namespace Quor {

namespace Effect = BuffEffectId;

namespace {

/// Empty when the effect has none.
std::string HitEffectName(int buffEffectId) {
    switch (buffEffectId) {
    case Effect::Burned:
        return "eff_buff_hit_flame_01";
    case Effect::Frozen:
        return "eff_buff_hit_ice_01";
    case Effect::Poisoned:
        return "eff_buff_hit_poison_01";
    case Effect::VoltChain:
        return "eff_buff_hit_Thunder_01";
    case Effect::Spread:
        return "eff_buff_hit_sacred_01";
    case Effect::HeadShot:
        return MasterUtility::GetConstString("head_shot_effect");
    default:
        return {};
    }
}

/// Empty when the condition has none.
std::string LoopEffectName(const BuffData& buff) {
    switch (buff.BuffEffectId) {
    case Effect::Barrier:
        return BuffValues::Barrier(buff).View();
    case Effect::Wingman:
        return BuffValues::Wingman(buff).View();
    case Effect::Electrify:
        return BuffValues::Electrify(buff).View();
    default:
        return {};
    }
}

void ReturnToPool(Ref<Node> object) {
    if (const Ref<BattlePoolManager> pools = BattlePoolManager::Instance()) {
        pools->Return(PoolType::BuffEffect, object);
    }
}

// The effect leaves the pool's ring list under the same name it was played with, and only then
// goes back to the pool.
void ReturnLoopEffect(const BuffData& buff, Ref<Node> effect) {
    if (const Ref<BattlePoolManager> pools = BattlePoolManager::Instance()) {
        pools->RemoveRingBuffEffectList(LoopEffectName(buff), effect);
    }
    ReturnToPool(effect);
}

/// The effect keeps its size however the unit is scaled, unless it is to wrap the unit's body.
void AttachEffect(Node& effect, const UnitBase& unit, bool isRescale) {
    const bool isAgent = unit.Type == UnitType::Player;
    const float unitScale = isAgent ? 1 : ThousandthRateToFloat(unit.Character.IngameScale());
    const float height = MasterUtility::GetConstRate("buff_effect_relative_position_y");
    const Ref<Node> body = unit.GetNode();
    effect.SetParent(body);
    // The effect becomes a child of the unit and would inherit its scale, so scale and height are
    // divided by it. For a unit at 2000 per mille the scale is 2, so the effect gets 0.5 and half
    // the height, and ends up at its normal size and place. With isRescale the hit radius sets the
    // size instead.
    effect.SetLocalScale(Vector3::One * (isRescale ? unit.HitRadius : 1 / unitScale));
    effect.SetLocalPosition({0, height / unitScale, 0});
    if (isAgent) {
        // A player's effect takes over the visibility of the first child of its node, so that it
        // does not appear on a player who is hidden just then.
        effect.SetActive(body->Child(0)->IsActiveSelf());
    }
}

} // namespace

void BuffManager::CheckAddCircleBuff(const Buff& buff) {
    if (_unit && !CircleBuff::TemplateName(*buff).empty()) {
        CreateCircleBuff(buff);
    }
}

// The buff is taken by value because it has to outlive the waits below. If two calls for one
// category overlap, the one that finishes last keeps its circle and the other circle is returned.
Task<> BuffManager::CreateCircleBuff(Buff buff) {
    const bool isShortLived = _unit->Type == UnitType::Enemy || _unit.As<TemporaryFamiliarUnit>();
    const CacheArea area = isShortLived ? CacheArea::Temporary : CacheArea::Permanent;
    // InitializeCircleBuff raises this number, so a request begun before it can tell after each
    // wait that it is out of date.
    const int generation = _circleGeneration;
    // The unit may still be setting up, and the circle keeps the attack that it finds.
    co_await NextFrame();
    if (generation != _circleGeneration) {
        co_return;
    }
    const auto circle = co_await BattlePoolManager::Instance()->RentAsync<CircleBuff>(
        PoolType::BuffEffect, CircleBuff::TemplateName(*buff), area);
    if (!circle) {
        co_return;
    }
    if (generation != _circleGeneration) {
        // By now a circle has been rented, so giving up must also hand it back, unlike the exit
        // after the first wait.
        ReturnToPool(circle->GetNode());
        co_return;
    }

    // The old circle of this category leaves the dictionary first, and the new one enters it last.
    // Circles() therefore gives SpaceAgainst neither of them, and the new ring is not spaced
    // against itself or the one it replaces.
    ReturnCircle(std::exchange(_circleBuffDict[buff->Category], nullptr));
    circle->GetNode()->SetActive(true);
    circle->Initialize(buff, _unit);
    circle->SpaceAgainst(Circles());
    _circleBuffDict[buff->Category] = circle;
}

// Entries can be stale, since a circle may have gone back to its pool or to another unit while the
// dictionary still names it.
std::vector<Ref<CircleBuff>> BuffManager::Circles() const {
    std::vector<Ref<CircleBuff>> circles = _circleBuffDict.Values();
    std::erase_if(circles, [this](const Ref<CircleBuff>& circle) { return !circle || !circle->IsAround(_unit); });
    return circles;
}

// Without the IsAround check, a stale entry would pull a circle away from the unit that has it
// now.
void BuffManager::ReturnCircle(Ref<CircleBuff> circle) const {
    if (circle && circle->IsAround(_unit)) {
        ReturnToPool(circle->GetNode());
    }
}

// Returns the circles and forgets them. Raising the generation also cancels those still on their
// way, which are not in the dictionary yet.
void BuffManager::InitializeCircleBuff() {
    for (const auto& [category, circle] : _circleBuffDict) {
        ReturnCircle(circle);
    }
    _circleBuffDict.clear();
    ++_circleGeneration;
}

void BuffManager::ChangeActiveEffectCircleBuff(bool isActive) const {
    for (const Ref<CircleBuff>& circle : Circles()) {
        if (BattleManager::Instance()->IsReady) {
            // Once the battle is ready, isActive is not used: the circle hides and decides by its
            // own check when to show again.
            circle->StartCheckActiveObserver();
        } else {
            circle->GetNode()->SetActive(isActive);
        }
    }
}

// An effect without a hit effect gives an empty name, and the overload below then plays nothing.
void BuffManager::PlayBuffEffect(int buffEffectId, Ref<Node> target, EffectProc postProc, bool isDisableLoop) const {
    PlayBuffEffect(HitEffectName(buffEffectId), target, std::move(postProc), isDisableLoop, /*isRevival=*/false);
}

void BuffManager::PlayBuffEffect(std::string name, Ref<Node> target, EffectProc postProc, bool isDisableLoop,
                                 bool isRevival) const {
    const Ref<BattlePoolManager> pools = BattlePoolManager::Instance();
    if (pools && !name.empty()) {
        pools->PlayBuffEffect(
            std::move(name), target, _unit,
            {.PostProc = std::move(postProc), .IsDisableLoop = isDisableLoop, .IsRevival = isRevival});
    }
}

void BuffManager::PlayAddBuffEffect(const Shared<BuffCond>& cond) const {
    if (!_unit || (cond->EffectId() == Effect::Wingman && !IsFamiliar())) {
        return;
    }
    const auto attach = [self = Ref<const BuffManager>(this), cond](Ref<Particles>, Ref<Node> effect) {
        // The effect may arrive after the condition was removed or the unit has gone. The
        // condition itself is looked for, not its buff, so a successor made from the same buff
        // does not adopt the effect of its predecessor.
        const bool isStillWanted = self && self->_unit && std::ranges::count(self->_conds, cond) > 0;
        if (isStillWanted) {
            cond->EffectObjList.push_back(effect);
            AttachEffect(*effect, *self->_unit, /*isRescale=*/cond->EffectId() == Effect::Electrify);
        } else {
            ReturnLoopEffect(*cond->Buff, effect);
        }
    };
    PlayBuffEffect(LoopEffectName(*cond->Buff), _unit->GetNode(), attach, /*isDisableLoop=*/false, /*isRevival=*/true);
}

// The pool takes back the oldest of too many effects, and those have left the unit.
std::vector<Ref<Node>> BuffManager::EffectsOf(const BuffCond& cond) const {
    std::vector<Ref<Node>> effects = cond.EffectObjList;
    std::erase_if(effects,
                  [this](Ref<Node> effect) { return !effect || !_unit || effect->Parent() != _unit->GetNode(); });
    return effects;
}

void BuffManager::CheckDeleteBuffEffect(const BuffCond& cond) const {
    for (const Ref<Node>& effect : EffectsOf(cond)) {
        ReturnLoopEffect(*cond.Buff, effect);
    }
}

void BuffManager::ShowEffects(int buffEffectId, bool isActive) const {
    for (const Shared<BuffCond>& cond : FindConds(buffEffectId)) {
        for (const Ref<Node>& effect : EffectsOf(*cond)) {
            // An ended condition that is still listed stays hidden even when its effects are to be
            // shown.
            effect->SetActive(isActive && !cond->IsEnd());
        }
    }
}

void BuffManager::ChangeActiveEffectObj(bool isActive) const {
    ShowEffects(Effect::Barrier, isActive);
    ShowEffects(Effect::Wingman, isActive);
}

// Electrify is switched apart from the barrier and the wingman, so each group can be shown while
// the other is hidden.
void BuffManager::DisplayEffectActive(bool isActive) const {
    ShowEffects(Effect::Electrify, isActive);
}

} // namespace Quor
