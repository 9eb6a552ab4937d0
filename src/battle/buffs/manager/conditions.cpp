/*
 * Keeps the list of conditions a unit is under: it decides whether a buff may become one, adds it,
 * and takes it away again. CheckAddBuffCond asks CanSetBuffCond for room, puts the new BuffCond in
 * _conds and, unless it is permanent, watches it each frame until it ends. Removal passes through
 * RemoveBuffCond, whether the buff's record goes or a life is used up. Both paths finish in
 * OnBuffCondChanged, which reads _conds as it now stands, so the list must be changed before it is
 * called. The queries further down search the same list.
 */
#include "battle/buffs/buff_manager.h"

#include "battle/buffs/buff_cond.h"
#include "battle/buffs/current_player.h"
#include "battle/flow/battle_types.h"
#include "battle/units/unit_base.h"
#include "engine/reactive/streams.h"
#include "masterdata/buff_values.h"
#include "rules/buff_utility.h"

#include <algorithm>

namespace Quor {

namespace Effect = BuffEffectId;

namespace {

/// This extra life keeps its record when it is used, so that it cannot be won a second time.
constexpr int OnceOnlyExtraLifeBuffId = 10410;

/// How many conditions of a kind a unit can have.
enum class Room { None, OneRunning, One, OnePerCategory, Any };

// OneRunning lets a new condition replace one that has ended, while One refuses it as long as the
// old one is still listed. OnePerCategory lets the same effect be held several times if the
// categories differ. None means that the buff is no condition, so a new effect that should become
// one needs a case here.
Room RoomFor(const BuffData& buff) {
    switch (buff.BuffEffectId) {
    case Effect::Burned:
    case Effect::Frozen:
    case Effect::Poisoned:
    case Effect::Barrier:
    case Effect::Electrify:
    case Effect::Wingman:
        return Room::OneRunning;
    case Effect::VoltStrike:
    case Effect::WaterWalker:
    case Effect::WallWalker:
    case Effect::AutoMeteor:
    case Effect::VoltAutoMeteor:
        return Room::One;
    case Effect::DebuffStrike:
    case Effect::RandomIntervalAddBuff:
    case Effect::DebuffAutoMeteor:
        return Room::OnePerCategory;
    case Effect::ExtraLife:
        return Room::Any;
    default:
        return Room::None;
    }
}

/// An attack's set may hold a copy of the unit's own walker, which must outlast it.
void UpdateWalking(Ref<UnitBase> unit, int walkerEffectId, bool isSet) {
    if (!unit) {
        return;
    }
    const Ref<BuffManager> own = unit->BuffManager;
    // On removal the unit's own manager is asked too. If an attack's copy goes while the unit
    // still holds its own walker, the collider keeps the buff. This relies on RemoveBuffCond
    // having erased the condition first, or a unit's last walker would still find itself here.
    if (isSet ||
        (own && (walkerEffectId == Effect::WaterWalker ? own->IsWaterWalkerCond() : own->IsWallWalkerCond()))) {
        unit->CapsuleColliderInfo.AddBuff(walkerEffectId);
    } else {
        unit->CapsuleColliderInfo.RemoveBuff(walkerEffectId);
    }
}

} // namespace

bool BuffManager::IsBuffCond(const Buff& buff) {
    return buff && RoomFor(*buff) != Room::None;
}

// A condition of kind One or OnePerCategory blocks its successor even after it has ended, until it
// is removed from the list. Extra lives pass every time, because GetCurrentBuffCond finds no rival
// for them.
bool BuffManager::CanSetBuffCond(const Buff& buff) const {
    if (!IsBuffCond(buff)) {
        return false;
    }
    if (buff->BuffEffectId == Effect::Wingman) {
        return !IsWingmanCond();
    }
    const Shared<BuffCond> current = GetCurrentBuffCond(buff);
    return !current || (RoomFor(*buff) == Room::OneRunning && current->IsEnd());
}

// Gives the listed condition that competes with this buff for its place, whether or not it has
// ended. The buff must not be null, which callers make sure of by asking IsBuffCond or
// CanSetBuffCond first.
Shared<BuffCond> BuffManager::GetCurrentBuffCond(const Buff& buff) const {
    const Room room = RoomFor(*buff);
    if (room == Room::Any) {
        return nullptr;
    }
    const auto found = std::ranges::find_if(_conds, [&](const Shared<BuffCond>& cond) {
        return cond->EffectId() == buff->BuffEffectId &&
               (room != Room::OnePerCategory || cond->Buff->Category == buff->Category);
    });
    return found != _conds.end() ? *found : nullptr;
}

void BuffManager::CheckAddBuffCond(const BuffInfo& buffInfo) {
    if (!CanSetBuffCond(buffInfo.Buff)) {
        return;
    }
    // Left to its watcher, a predecessor that has just ended would still be found in place of the new condition.
    if (const Shared<BuffCond> predecessor = GetCurrentBuffCond(buffInfo.Buff); predecessor && predecessor->IsEnd()) {
        RemoveBuffInfo(predecessor->Buff->Id);
    }

    const auto cond = MakeShared<BuffCond>(buffInfo);
    // Listed before the two calls at the end: the staggering of strikes and meteors has to count
    // the new condition, and a loop effect is only attached while its condition is in _conds.
    _conds.push_back(cond);
    if (!cond->IsPermanent) {
        // The callback holds on to the condition that keeps the subscription, so RemoveBuffCond
        // disposes of the watcher explicitly.
        cond->EndWatcher = Streams::EveryFrame().Subscribe(this, [this, cond] {
            if (cond->IsEnd()) {
                RemoveBuffInfo(cond->Buff->Id);
            }
        });
    }
    OnBuffCondChanged(cond, /*isSet=*/true);
    PlayAddBuffEffect(cond);
}

// Takes away the first condition made from this buff's Id, and does nothing if there is none.
void BuffManager::CheckRemoveBuffCond(const BuffData& buff) {
    const auto found = std::ranges::find(_conds, buff.Id, [](const Shared<BuffCond>& cond) { return cond->Buff->Id; });
    if (found != _conds.end()) {
        RemoveBuffCond(*found);
    }
}

// The condition is taken by value because callers may pass an element of _conds itself, which the
// erase would destroy while it is still needed below.
void BuffManager::RemoveBuffCond(Shared<BuffCond> cond) {
    std::erase(_conds, cond);
    cond->EndWatcher.Dispose();
    CheckDeleteBuffEffect(*cond);
    OnBuffCondChanged(cond, /*isSet=*/false);
}

void BuffManager::OnBuffCondChanged(const Shared<BuffCond>& cond, bool isSet) {
    switch (cond->EffectId()) {
    case Effect::DebuffStrike:
    case Effect::VoltStrike:
        // Runs on adding and on removing alike, so that the remaining conditions spread out again
        // over the whole interval.
        ResetCoolTimeStrikeCond();
        break;
    case Effect::DebuffAutoMeteor:
    case Effect::VoltAutoMeteor:
        ResetCoolTimeAutoMeteorCond();
        break;
    case Effect::WaterWalker:
    case Effect::WallWalker:
        UpdateWalking(_unit, cond->EffectId(), isSet);
        break;
    case Effect::ExtraLife:
        // Each removal of an extra life counts as a use, whatever led to it.
        _usedExtraLifeCount += isSet ? 0 : 1;
        break;
    default:
        break;
    }
}

// With several matches the one added first wins, and it may already have ended. IsRunning is the
// query that leaves ended ones out.
Shared<BuffCond> BuffManager::FindCond(int buffEffectId) const {
    const auto found = std::ranges::find(_conds, buffEffectId, &BuffCond::EffectId);
    return found != _conds.end() ? *found : nullptr;
}

std::vector<Shared<BuffCond>> BuffManager::FindConds(int buffEffectId) const {
    std::vector<Shared<BuffCond>> found;
    for (const Shared<BuffCond>& cond : _conds) {
        if (cond->EffectId() == buffEffectId) {
            found.push_back(cond);
        }
    }
    return found;
}

bool BuffManager::IsRunning(int buffEffectId) const {
    return MayHold(buffEffectId) && std::ranges::any_of(_conds, [&](const Shared<BuffCond>& cond) {
               return cond->EffectId() == buffEffectId && !cond->IsEnd();
           });
}

// Saws and floors depend on the buff's own values, and for any other tag holding the walker is
// enough. Both walkers are read through the WaterWalker values.
bool BuffManager::IsWalker(int buffEffectId, std::string_view tag) const {
    const Shared<BuffCond> walker = FindCond(buffEffectId);
    if (!walker) {
        return false;
    }
    const BuffValues::WaterWalker values(*walker->Buff);
    if (tag == BattleTags::SpecialObstacleSaw) {
        return values.SafeFromSaws();
    }
    return tag != BattleTags::SpecialObstacleFloor || values.SafeFromFloors();
}

bool BuffManager::IsExtraLifeCond() const {
    return static_cast<bool>(FindCond(Effect::ExtraLife));
}

void BuffManager::ActiveExtraLife(Ref<Node> place) {
    const Shared<BuffCond> life = FindCond(Effect::ExtraLife);
    if (life && life->Buff->Id == OnceOnlyExtraLifeBuffId) {
        if (const Ref<Player> player = CurrentPlayer()) {
            // The gift of this life goes to the current player, who need not be the unit of this
            // manager. Only the condition is removed afterwards, while the other branch drops the
            // whole record.
            player->CurrentBuffManager()->AddBuffInfo(BuffValues::ExtraLife(*life->Buff).Buff());
        }
        RemoveBuffCond(life);
    } else if (life) {
        AddBuffInfo(BuffValues::ExtraLife(*life->Buff).Buff());
        RemoveBuffInfo(life->Buff->Id);
    }
    PlayBuffEffect("eff_buff_extra_life_01", place, {}, /*isDisableLoop=*/true, /*isRevival=*/true);
}

// Uses up lives without their gifts or effects, and leaves their buff records alone. It stops when
// the lives run out: a count of 3 with 2 lives held removes 2 and raises _usedExtraLifeCount by 2.
void BuffManager::SetUsedExtraLifeCount(int count) {
    for (int used = 0; used < count && IsExtraLifeCond(); ++used) {
        RemoveBuffCond(FindCond(Effect::ExtraLife));
    }
}

} // namespace Quor
