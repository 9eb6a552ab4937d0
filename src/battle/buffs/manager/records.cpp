/*
 * Keeps the list of buffs that a unit holds and answers which of them are in force. An added buff
 * passes a stack check, is inserted by descending priority and then runs its follow-up hooks; a
 * removed one takes its conditions with it and has the rates recalculated. Lookups by effect go
 * through a filter and a cache derived from the list, so a change to the list must be followed by
 * ClearCache. Held and in force are not the same: a record beyond its stack limit stays in the
 * list and comes into force once a stronger one leaves.
 */
#include "battle/buffs/buff_manager.h"

#include "battle/buffs/buff_attacks.h"
#include "battle/buffs/buff_icon_manager.h"
#include "rules/queries/skills.h"

#include <algorithm>

namespace Quor {

namespace {

constexpr int DebuffEnchantType = 2;

int IdOf(const HeldBuff& record) {
    return record->Buff->Id;
}

int EffectOf(const HeldBuff& record) {
    return record->Buff->BuffEffectId;
}

int CategoryOf(const HeldBuff& record) {
    return record->Buff->Category;
}

int PriorityOf(const HeldBuff& record) {
    return record->Buff->Priority;
}

} // namespace

bool BuffManager::AddBuffInfo(const std::vector<Buff>& buffList, const BuffSource& source, bool isRecalcBuff) {
    bool isAdded = false;
    for (const Buff& buff : buffList) {
        // The single adds get false so that the rates are worked out once after the whole list.
        // The |= does not stop at the first success, so later buffs are still added.
        isAdded |= AddBuffInfo(buff, source, /*isRecalcBuff=*/false);
    }
    if (isRecalcBuff) {
        RecalcBuff();
    }
    return isAdded;
}

bool BuffManager::AddBuffInfo(const Buff& buff, const BuffSource& source, bool isRecalcBuff) {
    const bool canAdd = CanAddBuff(buff);
    if (canAdd) {
        const HeldBuff record = Share(BuffInfo{source, buff});
        // The record goes into the list before the hooks below, so they already find it there and
        // the cache is fresh.
        Hold(record);
        CheckAddBuffCond(*record);
        CheckAddCircleBuff(buff);
        BuffAttacks::Prepare(*buff);
        if (buff->BuffEffectId == BuffEffectId::ExpIncrease) {
            AddExpIncreaseBuff();
        } else if (buff->BuffEffectId == BuffEffectId::MultipleBuffs) {
            AddMultipleBuffsBuff(*buff);
        }
    }
    // Runs for a refused buff too, so a caller that put off earlier recalculations can rely on
    // this one.
    if (isRecalcBuff) {
        RecalcBuff();
    }
    return canAdd;
}

bool BuffManager::AddBuffInfo(int buffId, const BuffSource& source, bool isRecalcBuff) {
    const Buff buff = MasterUtility::GetBuff(buffId);
    // An id without a buff ends here with false, and then nothing is recalculated even if
    // isRecalcBuff is set.
    return buff && AddBuffInfo(buff, source, isRecalcBuff);
}

void BuffManager::Hold(const HeldBuff& buffInfo) {
    // The list descends by priority and a newcomer goes behind its equals: with 5, 3, 3, 1 held, a
    // new 3 lands just before the 1. InForce relies on this order to prefer the strongest, and the
    // oldest among equals.
    const auto afterItsEquals =
        std::ranges::upper_bound(_buffInfoList, PriorityOf(buffInfo), std::greater{}, PriorityOf);
    _buffInfoList.insert(afterItsEquals, buffInfo);
    ClearCache();
}

void BuffManager::OverwriteBuffInfoList(const std::vector<HeldBuff>& veyraList,
                                        const std::vector<HeldBuff>& familiarList) {
    // The merged copy is made before the clear, so the arguments may even be this manager's own
    // list. The stable sort keeps the first list ahead of the second at equal priority. No stack
    // check is made here, since the records were accepted before they came.
    std::vector<HeldBuff> records = veyraList;
    records.insert(records.end(), familiarList.begin(), familiarList.end());
    std::ranges::stable_sort(records, std::greater{}, PriorityOf);

    ClearBuffInfoList();
    for (const HeldBuff& record : records) {
        Hold(record);
        CheckAddBuffCond(*record);
    }
}

// Takes the record by value, because callers pass an element of the very list it is erased from,
// and the buff is still read after the erase. A record that is not held changes nothing.
void BuffManager::RemoveBuffInfo(HeldBuff buffInfo) {
    const auto found = std::ranges::find(_buffInfoList, buffInfo);
    if (found == _buffInfoList.end()) {
        return;
    }
    _buffInfoList.erase(found);
    ClearCache();
    CheckRemoveBuffCond(*buffInfo->Buff);
    RecalcBuff();
}

// A weaponId of 0 matches a record from any source. One record goes per call, the one with the
// highest priority among the matches.
void BuffManager::RemoveBuffInfo(int buffId, int weaponId) {
    const auto found = std::ranges::find_if(_buffInfoList, [&](const HeldBuff& record) {
        return IdOf(record) == buffId && (weaponId == 0 || record->WeaponId == weaponId);
    });
    if (found != _buffInfoList.end()) {
        RemoveBuffInfo(*found);
    }
}

void BuffManager::RemoveBuffInfoByBuffEffectId(int buffEffectId) {
    const SharedList<HeldBuff> records = GetBuffInfoList(buffEffectId);
    if (records.empty()) {
        return;
    }
    if (buffEffectId == BuffEffectId::SummonSquad) {
        if (const Ref<BuffIconManager> icons = BuffIconManager::Instance()) {
            icons->RemoveIcon(IdOf(records.front()));
        }
    }
    // The first record in force is the strongest one; the others with this effect stay held.
    RemoveBuffInfo(records.front());
}

void BuffManager::RemoveAllDeBuffInfo() {
    // Walks a copy, since RemoveBuffInfo erases from the list and would invalidate the iteration.
    for (const HeldBuff& record : std::vector(_buffInfoList)) {
        if (record->Buff->EnchantType == DebuffEnchantType) {
            RemoveBuffInfo(record);
        }
    }
}

void BuffManager::ClearBuffInfoList() {
    // The loop ends only because RemoveBuffCond takes the condition out of _conds. The rates keep
    // their old values until the next RecalcBuff.
    while (!_conds.empty()) {
        RemoveBuffCond(_conds.back());
    }
    _buffInfoList.clear();
    ClearCache();
}

bool BuffManager::CanAddBuff(const Buff& buff) const {
    // A StackCount of 0 means no limit. With a StackCount of 2, two records of equal or higher
    // priority refuse the buff, while one equal and one weaker record let it in.
    return buff && (buff->StackCount == 0 || CountStacked(*buff) < buff->StackCount);
}

// Counts over the whole category, whatever the effect. Weaker records are left out so that a
// stronger buff can enter a full stack, and so are records with a parent buff.
int BuffManager::CountStacked(const BuffData& buff) const {
    return static_cast<int>(std::ranges::count_if(_buffInfoList, [&](const HeldBuff& record) {
        return CategoryOf(record) == buff.Category && PriorityOf(record) >= buff.Priority && record->ParentBuffId < 1;
    }));
}

void BuffManager::ClearCache() {
    _inForceByEffect.clear();
    _effectFilter.reset();
    for (const HeldBuff& record : _buffInfoList) {
        // The cast keeps a negative id from giving a negative index. Two effects can share a bit,
        // so a set bit means perhaps and a clear bit means surely not.
        _effectFilter.set(static_cast<unsigned>(EffectOf(record)) % FilterSize);
    }
}

// The result refers into the cache and must not be kept across ClearCache. An empty result is
// cached as well, which spares a second search.
const SharedList<HeldBuff>& BuffManager::InForce(int buffEffectId) const {
    if (const auto cached = _inForceByEffect.find(buffEffectId); cached != _inForceByEffect.end()) {
        return cached->second;
    }
    std::vector<HeldBuff> taken;
    for (const HeldBuff& record : _buffInfoList) {
        if (EffectOf(record) != buffEffectId) {
            continue;
        }
        const int limit = record->Buff->StackCount;
        // The list runs from strong to weak, so the strongest fill the places: with a limit of 1,
        // priorities 5 and 3 of one category leave only the 5 in force.
        if (limit <= 0 || std::ranges::count(taken, CategoryOf(record), CategoryOf) < limit) {
            taken.push_back(record);
        }
    }
    return _inForceByEffect[buffEffectId] = std::move(taken);
}

SharedList<HeldBuff> BuffManager::GetBuffInfoList(int buffEffectId) const {
    return MayHold(buffEffectId) ? InForce(buffEffectId) : nullptr;
}

BuffManager::Buff BuffManager::GetBuffByBuffEffectId(int buffEffectId) const {
    // The check guards front(), which needs at least one record.
    return HasBuffEffect(buffEffectId) ? InForce(buffEffectId).front()->Buff : nullptr;
}

bool BuffManager::HasBuff(int buffId) const {
    // Searches all held records, so a buff outside its stack limit is found too.
    return std::ranges::find(_buffInfoList, buffId, IdOf) != _buffInfoList.end();
}

bool BuffManager::IsFamiliarBuff(const HeldBuff& buffInfo) {
    switch (buffInfo ? EffectOf(buffInfo) : 0) {
    case BuffEffectId::FamiliarAttackIncrease:
    case BuffEffectId::FamiliarAttackSpeedIncrease:
    case BuffEffectId::FamiliarCriticalIncrease:
    case BuffEffectId::Wingman:
    case BuffEffectId::FamiliarMultiAttack:
    case BuffEffectId::FamiliarFrontShot:
    case BuffEffectId::FamiliarDiagonalShot:
    case BuffEffectId::AttackHandOver:
        return true;
    default:
        return false;
    }
}

std::vector<HeldBuff> BuffManager::GetFamilairBuffList() const {
    std::vector<HeldBuff> records;
    std::ranges::copy_if(_buffInfoList, std::back_inserter(records), IsFamiliarBuff);
    return records;
}

} // namespace Quor
