/*
 * Times the conditions that act again and again: damage ticks, strikes, meteors and buffs given at
 * random intervals. Callers ask whether something is due and then trigger it, and the trigger sets
 * the next time before it acts. Strikes and meteors are also kept apart by Stagger, which
 * conditions.cpp sets off whenever one of them comes or goes. Their times can be read with
 * NextTimes and NextTime and put back with the ReInit methods, which must run after the conditions
 * exist again, since each change to the list staggers them anew.
 */
#include "battle/buffs/buff_manager.h"

#include "battle/buffs/buff_attacks.h"
#include "battle/buffs/buff_cond.h"
#include "battle/flow/battle_manager.h"
#include "framework/extensions/number_extensions.h"
#include "masterdata/buff_values.h"
#include "masterdata/queries/rates.h"
#include "rules/queries/skills.h"

#include <algorithm>

namespace Quor {

namespace Effect = BuffEffectId;

bool BuffManager::IsDue(int buffEffectId) const {
    return MayHold(buffEffectId) && std::ranges::any_of(_conds, [&](const Shared<BuffCond>& cond) {
               return cond->EffectId() == buffEffectId && cond->IsIncurBuffEffect();
           });
}

// Does not check whether the tick is due, so IsDue has to be asked first. The time moves on before
// the callback runs, and the local share keeps the condition alive if that callback removes it.
void BuffManager::DamageTick(int buffEffectId, const DamageProc& damageProc) {
    if (const Shared<BuffCond> cond = FindCond(buffEffectId)) {
        cond->UpdateNextBuffTime();
        damageProc(cond->Buff, cond->TickDamage());
    }
}

void BuffManager::UpdateElectrifyEffect() {
    if (const Shared<BuffCond> cond = FindCond(Effect::Electrify)) {
        cond->UpdateNextBuffTime();
    }
}

void BuffManager::Strike(int buffEffectId, Ref<UnitBase> unit) {
    // FindConds returns a copy, so the loop stays valid even if a strike leads to conditions being
    // added or removed. Each condition keeps its own time, and only those that are due strike.
    for (const Shared<BuffCond>& cond : FindConds(buffEffectId)) {
        if (cond->IsIncurBuffEffect()) {
            cond->UpdateNextBuffTime();
            BuffAttacks::Strike(cond->Buff, unit);
        }
    }
}

void BuffManager::DropMeteors(int buffEffectId) {
    for (const Shared<BuffCond>& cond : FindConds(buffEffectId)) {
        if (cond->IsIncurBuffEffect()) {
            cond->UpdateNextBuffTime();
            BuffAttacks::MeteorVolley(*cond, _unit);
        }
    }
}

// The interval is counted by hand from deltaTime, so it stands still while the battle does not
// count buff time.
void BuffManager::CountIntervalRandomIntervalAddBuff(float deltaTime) {
    if (!BattleManager::Instance()->CanCountBuffTime()) {
        return;
    }
    for (const Shared<BuffCond>& cond : _conds) {
        if (cond->EffectId() == Effect::RandomIntervalAddBuff) {
            cond->AddCountInterval(deltaTime);
        }
    }
}

bool BuffManager::IsIncurRandomIntervalAddBuff() const {
    return std::ranges::any_of(_conds, [](const Shared<BuffCond>& cond) {
        return cond->EffectId() == Effect::RandomIntervalAddBuff && cond->IsIncurRandomIntervalBuffEffect();
    });
}

void BuffManager::RandomIntervalAddBuff() {
    // The loop needs the copy from FindConds: a gift can be a condition itself, and adding it to
    // _conds would invalidate a loop over that list.
    for (const Shared<BuffCond>& cond : FindConds(Effect::RandomIntervalAddBuff)) {
        if (cond->IsIncurRandomIntervalBuffEffect()) {
            RandomIntervalAddBuff(*cond);
        }
    }
}

void BuffManager::RandomIntervalAddBuff(BuffCond& cond) {
    // The next time is set before the checks, so a gift that is refused is not tried again each
    // frame but waits for the next interval.
    cond.UpdateRandomIntervalNextBuffTime();
    if (!_unit || !cond.IsMeetConditionsWeaponCategory(*_unit) || !cond.IsMeetConditionsHPPerMille(*_unit)) {
        return;
    }
    const BuffValues::RandomIntervalAddBuff values(*cond.Buff);
    const Buff gift = MasterUtility::GetBuff(values.Buff());
    // A gift that is a condition needs room in the list. One that is no condition skips that test.
    if (!gift || (IsBuffCond(gift) && !CanSetBuffCond(gift))) {
        return;
    }

    // The gift inherits the skill or ability that its giver came from. It names the giver as its
    // parent only if it has a duration, and otherwise the parent is 0.
    const BuffSource source{.IsVeyraSkill = cond.Source.IsVeyraSkill,
                            .SkillId = cond.Source.SkillId,
                            .AbilityId = cond.Source.AbilityId,
                            .ParentBuffId = values.Duration() != 0 ? cond.Buff->Id : 0};
    // A gift that is a condition with a Time of at least 1 runs out on its own. Other gifts are
    // taken back through RemoveAfter, but only if they were really added.
    const bool endsByItself = IsBuffCond(gift) && gift->Time >= 1;
    if (AddBuffInfo(gift, source) && !endsByItself) {
        RemoveAfter(gift->Id, values.Duration());
    }
}

bool BuffManager::IsActiveRandomeBuff(int targetWeaponCategoryId, int category) const {
    return std::ranges::any_of(FindConds(Effect::RandomIntervalAddBuff), [&](const Shared<BuffCond>& cond) {
        return cond->Buff->Category == category && cond->ServesWeaponCategory(targetWeaponCategoryId);
    });
}

void BuffManager::ResetCoolTimeStrikeCond() {
    Stagger(Effect::DebuffStrike, Effect::VoltStrike, "strike_buff_interval");
}

void BuffManager::ResetCoolTimeAutoMeteorCond() {
    Stagger(Effect::DebuffAutoMeteor, Effect::VoltAutoMeteor, "meteor_buff_interval");
}

// Spreads the conditions evenly over one span, starting from the time of the first. With a span of
// 3 and three conditions, the first of them due at 10, they get 10, 11 and 12. Debuff conditions
// come in the order they were added, and the volt one comes last.
void BuffManager::Stagger(int debuffEffectId, int voltEffectId, std::string_view spanKey) {
    std::vector<Shared<BuffCond>> conds = FindConds(debuffEffectId);
    if (const Shared<BuffCond> volt = FindCond(voltEffectId)) {
        conds.push_back(volt);
    }
    // A single condition keeps its time, as there is nothing to hold it apart from.
    if (conds.size() < 2) {
        return;
    }
    const float spacing = MasterUtility::GetConstRate(spanKey) / static_cast<float>(conds.size());
    const float start = conds.front()->NextBuffEffectTime;
    for (std::size_t i = 0; i < conds.size(); ++i) {
        conds[i]->NextBuffEffectTime = start + spacing * static_cast<float>(i);
    }
}

// The category serves as the key because strikes and meteors of the debuff kind are limited to one
// per category. For an effect without that limit, later entries would overwrite earlier ones.
BuffManager::Timetable BuffManager::NextTimes(int buffEffectId) const {
    Timetable times;
    for (const Shared<BuffCond>& cond : FindConds(buffEffectId)) {
        times[cond->Buff->Category] = cond->NextBuffEffectTime;
    }
    return times;
}

// Gives 0 when there is no such condition, which SetNextTimes understands as no time to restore.
float BuffManager::NextTime(int buffEffectId) const {
    const Shared<BuffCond> cond = FindCond(buffEffectId);
    return cond ? cond->NextBuffEffectTime : 0;
}

void BuffManager::ReInitDebuffStrikeCond(const Timetable& debuffTimes, float voltTime) {
    SetNextTimes(Effect::DebuffStrike, debuffTimes, Effect::VoltStrike, voltTime);
}

void BuffManager::ReInitDebuffAutoMeteorCond(const Timetable& debuffTimes, float voltTime) {
    SetNextTimes(Effect::DebuffAutoMeteor, debuffTimes, Effect::VoltAutoMeteor, voltTime);
}

// Conditions whose category is not in the timetable keep the time they have, so one that is new
// since the times were read is left as Stagger placed it.
void BuffManager::SetNextTimes(int debuffEffectId, const Timetable& debuffTimes, int voltEffectId, float voltTime) {
    for (const Shared<BuffCond>& cond : FindConds(debuffEffectId)) {
        if (const auto entry = debuffTimes.find(cond->Buff->Category); entry != debuffTimes.end()) {
            cond->NextBuffEffectTime = entry->second;
        }
    }
    if (const Shared<BuffCond> volt = FindCond(voltEffectId); volt && voltTime != 0) {
        volt->NextBuffEffectTime = voltTime;
    }
}

// Covers the AutoMeteor condition alone, of which a unit has at most one. The debuff and volt
// meteors are restored through ReInitDebuffAutoMeteorCond instead.
void BuffManager::SaveNextBuffEffectRemainingTime() {
    if (const Shared<BuffCond> cond = FindCond(Effect::AutoMeteor)) {
        cond->SaveNextBuffEffectRemainingTime();
    }
}

void BuffManager::ResetNextBuffEffectTime() {
    if (const Shared<BuffCond> cond = FindCond(Effect::AutoMeteor)) {
        cond->ResetNextBuffEffectTime();
    }
}

} // namespace Quor
