/*
 * Runs the buffs that act on an event: a defeated enemy, a heal, a hit, a special move or rage.
 * Gifts from events pass through AddAdditionalTempBuffInfo and end by a timer in _removalTimers.
 * Special move buffs pass through OugiAddBuff and are tracked in _hasTimerDictByBuffId, by which
 * they are replaced and their icons switched. On both paths a healing buff is carried out instead
 * of held.
 */
#include "battle/buffs/buff_manager.h"

#include "battle/buffs/buff_attacks.h"
#include "battle/buffs/buff_cond.h"
#include "battle/buffs/buff_icon_manager.h"
#include "battle/buffs/current_player.h"
#include "battle/units/unit_base.h"
#include "engine/async/wait.h"
#include "engine/reactive/streams.h"
#include "framework/extensions/number_extensions.h"
#include "framework/utility/utility.h"
#include "masterdata/buff_values.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/weapons.h"
#include "protocol/local_app_const.h"
#include "rules/buff_utility.h"
#include "rules/queries/skills.h"

namespace Quor {

namespace Effect = BuffEffectId;

namespace {

/// Stands as the parent of a special move's timed buff, which therefore fills no stack.
constexpr int OugiParentBuffId = 99999;
/// Seconds between the looks at whether a special move's untimed buff is still held.
constexpr double OugiCheckInterval = 0.5;

// Puts the heal off until the special attack is over. The player may vanish meanwhile, which also
// ends the wait, so the handle is tested again before use.
Task<> RecoveryHPWaitPlayerActiveAsync(Shared<const BuffData> buff, Ref<Player> player) {
    co_await WaitWhile([&] { return player && player->IsSpecialAttackProcess; });
    if (!player) {
        co_return;
    }
    const BuffValues::RecoveryHp healing(*buff);
    if (healing.Base() == LocalAppConst::RecoveryHpBuffTargetType::StartMaxHp) {
        player->RecoveryByStartHpRate(healing.Rate());
    } else {
        player->RecoveryByMaxHpRate(healing.Rate());
    }
}

/// True for a healing buff, which acts once instead of being held.
bool ExecuteRecoveryHpBuff(const Shared<const BuffData>& buff) {
    const bool isRecovery = buff->BuffEffectId == Effect::RecoveryHp;
    if (isRecovery) {
        // The task is not awaited, so the caller goes on while the heal may still be waiting.
        RecoveryHPWaitPlayerActiveAsync(buff, CurrentPlayer());
    }
    return isRecovery;
}

void RemoveIcon(int buffId) {
    if (const Ref<BuffIconManager> icons = BuffIconManager::Instance()) {
        icons->RemoveIcon(buffId);
    }
}

// A tie goes to the held buff. A newcomer with Time 0 has no end and loses to a permanent buff
// alone; one with Time 5000 lasts 5 seconds and loses to a buff with 5 or more left.
bool Outlasts(const BuffCond& held, const BuffData& newcomer) {
    const float timeLeft = held.EndTime - BuffCond::Now();
    return held.IsPermanent || (newcomer.Time != 0 && ThousandthRateToFloat(newcomer.Time) <= timeLeft);
}

} // namespace

// The three draws are independent, so one kill can set off all of them.
void BuffManager::DefeatedActivateBuff(Ref<UnitBase> ownerUnit, Ref<UnitBase> occurUnit) const {
    const auto draw = [this](int buffEffectId) {
        const Buff buff = GetBuffByBuffEffectId(buffEffectId);
        return buff && Utility::LotteryByThousandthRate(BuffValues::AtKill(*buff).Chance()) ? buff : nullptr;
    };
    const Vector3 place = occurUnit->GetNode()->Position();
    if (const Buff nova = draw(Effect::DeathNova)) {
        BuffAttacks::DeathNova(nova, ownerUnit, place);
    }
    if (const Buff bomb = draw(Effect::DeathBomb)) {
        BuffAttacks::DeathBomb(bomb, ownerUnit, place);
    }
    if (const Buff blast = draw(Effect::DebuffBlast)) {
        BuffAttacks::DebuffBlast(blast, ownerUnit, place);
    }
}

// Returns the heal for the caller to apply, but grants the linked buff itself, so a call is more
// than a query.
int BuffManager::GetRecoveryValueWhenDefeated() {
    const Buff buff = GetBuffByBuffEffectId(Effect::RecoveryOnDefeat);
    if (!buff) {
        return 0;
    }
    const BuffValues::RecoveryOnDefeat recovery(*buff);
    if (_unit->GetCurrentHpPercentage() > ThousandthToPercentage(recovery.MostHealth()) ||
        !Utility::LotteryByThousandthRate(recovery.Chance())) {
        return 0;
    }
    // Max HP is read before the gift is added, so a gift that raises it does not enlarge this
    // heal.
    const auto [hp, maxHp] = _unit->GetCurrentAndMaxHp();
    AddAdditionalTempBuffInfo(recovery.Buff(), recovery.Duration());
    return BuffUtility::GetBuffedValue(maxHp, recovery.Heal(), /*isFixCeiling=*/true);
}

void BuffManager::AddTempBuffByRecovery() {
    if (const Buff buff = GetBuffByBuffEffectId(Effect::BuffOnRecovery)) {
        const BuffValues::BuffOnRecovery gift(*buff);
        AddAdditionalTempBuffInfo(gift.Buff(), gift.Duration());
    }
}

void BuffManager::AddTempBuffBySuccessfulAttack(const MasterData::Weapon& weapon) {
    const Buff buff = GetBuffByBuffEffectId(Effect::BuffOnHit);
    if (!buff) {
        return;
    }
    using Range = LocalAppConst::SuccessfulAttackBuffType;
    const BuffValues::BuffOnHit gift(*buff);
    const Range range = gift.Range();
    if ((range == Range::LongAttack && MasterUtility::IsLongAttackType(weapon)) ||
        (range == Range::ShortAttack && MasterUtility::IsShortAttackType(weapon))) {
        AddAdditionalTempBuffInfo(gift.Buff(), gift.Duration());
    }
}

// A buff that is already held is left as it is: its time is not extended. The removal timer starts
// after a successful add, so a refused gift leaves no timer behind.
void BuffManager::AddAdditionalTempBuffInfo(int buffId, float time) {
    const Buff buff = MasterUtility::GetBuff(buffId);
    if (!buff || ExecuteRecoveryHpBuff(buff)) {
        return;
    }
    if (HasBuff(buffId) || (IsBuffCond(buff) && !CanSetBuffCond(buff))) {
        return;
    }
    if (AddBuffInfo(buff, {.ParentBuffId = buffId})) {
        RemoveAfter(buffId, time);
    }
}

// Zero seconds means no timer, and the buff stays until something else removes it.
void BuffManager::RemoveAfter(int buffId, float seconds) {
    if (seconds != 0) {
        _removalTimers += Streams::Timer(seconds).Subscribe(this, [this, buffId] { RemoveBuffInfo(buffId); });
    }
}

// Using the move again restarts its buff: the old copy is removed and added anew. False also comes
// back for a healing buff, although its heal has been started.
bool BuffManager::OugiAddBuff(int buffId) {
    const Buff buff = MasterUtility::GetBuff(buffId);
    if (!buff || ExecuteRecoveryHpBuff(buff)) {
        return false;
    }
    // Has to run before the timer is looked up. It may already have removed an old copy of this
    // same buff with its timer, and then hasRoom alone lets the add go on.
    const bool hasRoom = MakeRoomForOugiCond(buff);
    if (StopOugiTimer(buffId)) {
        RemoveBuffInfo(buffId);
    } else if (!hasRoom) {
        return false;
    }
    AddBuffInfo(buff, {.ParentBuffId = buff->Time != 0 ? OugiParentBuffId : 0});
    StartOugiTimer(*buff);
    return true;
}

bool BuffManager::MakeRoomForOugiCond(const Buff& buff) {
    if (!IsBuffCond(buff) || CanSetBuffCond(buff)) {
        return true;
    }
    // The slot is taken here, so a held buff is expected and used without a null test.
    const Shared<BuffCond> held = GetCurrentBuffCond(buff);
    if (Outlasts(*held, *buff)) {
        return false;
    }
    // Stopping the timer also cancels its finish step, which would have removed the icon, so the
    // icon is removed here.
    if (StopOugiTimer(held->Buff->Id)) {
        RemoveIcon(held->Buff->Id);
    }
    RemoveBuffInfo(held->Buff->Id);
    return true;
}

void BuffManager::StartOugiTimer(const BuffData& buff) {
    const int buffId = buff.Id;
    const float endTime = BuffCond::Now() + ThousandthRateToFloat(buff.Time);
    // StopOugiTimer goes last because it disposes of the subscription that this callback runs
    // from.
    const auto finish = [this, buffId] {
        RemoveBuffInfo(buffId);
        RemoveIcon(buffId);
        StopOugiTimer(buffId);
    };
    if (buff.Time != 0) {
        const auto isOver = [endTime] { return BuffCond::Now() >= endTime; };
        _hasTimerDictByBuffId[buffId] = Streams::EveryFrame().Filter(isOver).Subscribe(this, finish);
    } else {
        // With no end time to compare, the timer watches for the buff being removed elsewhere,
        // then clears its icon and entry.
        const auto isGone = [this, buffId] { return !HasBuff(buffId); };
        _hasTimerDictByBuffId[buffId] = Streams::Interval(OugiCheckInterval).Filter(isGone).Subscribe(this, finish);
    }
}

// The result also tells whether the buff came from a special move. The buff itself stays held.
bool BuffManager::StopOugiTimer(int buffId) {
    const auto timer = _hasTimerDictByBuffId.find(buffId);
    if (timer == _hasTimerDictByBuffId.end()) {
        return false;
    }
    timer->second.Dispose();
    _hasTimerDictByBuffId.erase(timer);
    return true;
}

void BuffManager::ChangeActiveOugiBuffIcon(bool isActive) const {
    if (const Ref<BuffIconManager> icons = BuffIconManager::Instance()) {
        for (const int buffId : _hasTimerDictByBuffId.Keys()) {
            icons->ChangeActiveIcon(buffId, isActive);
        }
    }
}

void BuffManager::StartRAGEBuff() {
    AddBuffInfo(MasterUtility::GetRageBuff());
}

void BuffManager::FinishRAGEBuff() {
    RemoveBuffInfo(MasterUtility::GetConstInt("rage_buff_id"));
}

void BuffManager::AddMultipleBuffsBuff(const BuffData& buff) {
    const BuffValues::MultipleBuffs several(buff);
    for (const int buffId : {several.Buff1(), several.Buff2(), several.Buff3(), several.Buff4()}) {
        AddBuffInfo(buffId);
    }
}

// Acts for a unit of the Player type; for others, or with no unit, nothing happens.
void BuffManager::AddExpIncreaseBuff() const {
    const bool isAgent = _unit && _unit->Type == UnitType::Player;
    if (const Ref<Player> player = isAgent ? CurrentPlayer() : nullptr) {
        player->AddPlayerMaxLevel();
    }
}

} // namespace Quor
