#pragma once

#include "battle/buffs/buff_records.h"
#include "engine/reactive/subscription.h"
#include "protocol/buff_const.h"
#include "protocol/schema/weapons.h"

namespace Quor {

class Node;
class UnitBase;

/// The state in time of one held buff, such as a burn, a barrier or a strike. Times are on the battle's buff clock.
class BuffCond {
public:
    /// How a volley of meteors falls.
    struct AutoMeteorParameter {
        using Pattern = BuffConst::MeteorPattern;

        MasterData::Weapon WeaponData;
        Pattern FallPattern = Pattern::AnyTarget;
        int FallCount = 0;
        float MultipleFallInterval = 0;
    };

    /// It starts now.
    explicit BuffCond(const BuffInfo& buffInfo);

    /// The buff clock, which stands at 0 outside a battle.
    static float Now();

    int EffectId() const { return Buff->BuffEffectId; }
    bool IsEnd() const { return !IsPermanent && EndTime <= Now(); }
    /// Its effect is due or, for one that acts in cycles, is acting.
    bool IsIncurBuffEffect() const;
    /// Counts from when the effect was due, so that slow frames cause no drift.
    void UpdateNextBuffTime();
    void SaveNextBuffEffectRemainingTime() { _nextBuffEffectRemainingTime = NextBuffEffectTime - Now(); }
    void ResetNextBuffEffectTime() { NextBuffEffectTime = Now() + _nextBuffEffectRemainingTime; }

    // For a buff that hands out another at random intervals
    void AddCountInterval(float elapsed) { _countInterval += elapsed; }
    bool IsIncurRandomIntervalBuffEffect() const { return !IsEnd() && _countInterval >= _buffEffectInterval; }
    void UpdateRandomIntervalNextBuffTime();
    bool ServesWeaponCategory(int weaponCategoryId) const;
    bool IsMeetConditionsWeaponCategory(const UnitBase& unit) const;
    bool IsMeetConditionsHPPerMille(const UnitBase& unit) const;

    /// Of one tick of a burn or poison.
    int TickDamage() const;

    Shared<const BuffData> Buff;
    BuffSource Source;
    bool IsPermanent;
    float EndTime;
    float NextBuffEffectTime = 0;
    AutoMeteorParameter AutoMeteorParam;
    /// The looping effects that show it.
    std::vector<Ref<Node>> EffectObjList;
    Subscription EndWatcher;

private:
    void StartInterval(float seconds);
    void StartMeteors();
    bool HasActivePhase() const { return _persistenceBuffEffectTimeInCycle != 0; }

    float _buffEffectInterval = 0;
    float _nextBuffEffectRemainingTime = 0;
    float _persistenceBuffEffectTimeInCycle = 0;
    float _persistenceBuffEffectFinishTimeInCycle = 0;
    float _countInterval = 0;
};

} // namespace Quor
