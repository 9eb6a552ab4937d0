/*
 * Builds a unit's attack handlers from its weapon data and runs them. The main handler and its
 * slaves are updated together; once the main attack is over, the two chain handlers follow in
 * turn, and EndAttack then tells the state handler to move on. The other handlers receive the main
 * one in their setup, so it is made first. The vanish attack stands apart, with its own frame
 * subscription and its own cleanup.
 */
#include "battle/ai/ai_status.h"
#include "battle/ai/ai_unit_base.h"
#include "battle/ai/attacks/ai_unit_attack_base.h"
#include "battle/buffs/buff_manager.h"
#include "engine/reactive/streams.h"
#include "masterdata/queries/weapons.h"
#include "network/server_utility.h"

#include <algorithm>

namespace Quor {

using Role = AIUnitAttackBase::Role;
using ServerUtility::IntToBool;

void AIUnitBase::SetAttackHandler() {
    ReleaseAttackHandlers();
    if (!Weapon.IsValid()) {
        _fireIntervalTimer = 0;
        return;
    }
    _attackHandler = AIUnitAttackBase::GetAttackHandler(this, {.Weapon = Weapon});
    _chainAttackHandler = MakeChainHandler(ChainWeapon);
    _chainAttack2Handler = MakeChainHandler(ChainWeapon2);
    SetSlaveAttackHandlers();
    SetVanishAttackHandler();
}

Owned<AIUnitAttackBase> AIUnitBase::MakeChainHandler(const MasterData::Weapon& chainWeapon) {
    if (!chainWeapon.IsValid()) {
        return nullptr;
    }
    // The handlers of one weapon are made twice during set-up, and its buffs must not pile up.
    BuffManager->RemoveWeaponBuff(chainWeapon);
    BuffManager->AddWeaponBuff(chainWeapon);
    // Both chain handlers take this flag from the main weapon, not from the chain weapon they are
    // made for.
    const bool isBuffInherit = IntToBool(Weapon.ChainToWeaponBuffInherit());
    return AIUnitAttackBase::GetAttackHandler(this, {chainWeapon, Role::Chain, isBuffInherit, _attackHandler});
}

// Follows the links from weapon to slave until one is invalid or already listed, which keeps
// circular data from looping forever. Links A, B, C, B give the slaves B and C and stop when B
// recurs. Each slave's inherit flag comes from the weapon that links to it, while its setup always
// refers to the main handler.
void AIUnitBase::SetSlaveAttackHandlers() {
    SlaveWeapons.clear();
    for (MasterData::Weapon master = Weapon;;) {
        const MasterData::Weapon slave = MasterUtility::GetWeapon(master.SlaveWeapon());
        const auto isSlave = [&](const MasterData::Weapon& weapon) { return weapon.Id() == slave.Id(); };
        if (!slave.IsValid() || std::ranges::any_of(SlaveWeapons, isSlave)) {
            return;
        }
        const AIUnitAttackBase::Setup setup{slave, Role::Slave, IntToBool(master.SlaveWeaponBuffInherit()),
                                            _attackHandler};
        _slaveAttackHandlers.push_back(AIUnitAttackBase::GetAttackHandler(this, setup));
        SlaveWeapons.push_back(slave);
        master = slave;
    }
}

void AIUnitBase::SetVanishAttackHandler() {
    const MasterData::Weapon weapon = MasterUtility::GetWeapon(Character.VanishWeapon());
    if (weapon.IsValid()) {
        _vanishAttackHandler = AIUnitAttackBase::GetAttackHandler(this, {weapon, Role::Vanish, true, _attackHandler});
    }
}

void AIUnitBase::ReleaseAttackHandlers() {
    for (const Ref<AIUnitAttackBase>& handler : AttackHandlers()) {
        handler->Destroy();
    }
    // AttackHandlers leaves this one out, so it is destroyed separately.
    if (_vanishAttackHandler) {
        _vanishAttackHandler->Destroy();
    }
    // The subscription uses _vanishAttackHandler unchecked, so it has to end before the handler is
    // cleared.
    _vanishUpdate.Dispose();
    _attackHandler = nullptr;
    _chainAttackHandler = nullptr;
    _chainAttack2Handler = nullptr;
    _vanishAttackHandler = nullptr;
    _slaveAttackHandlers.clear();
}

// Lists the main handler, the slaves and the chains without empty entries, so callers can loop
// without checks. Leaving the vanish handler out keeps CancelAttacks from touching a vanish
// attack.
std::vector<Ref<AIUnitAttackBase>> AIUnitBase::AttackHandlers() const {
    std::vector<Ref<AIUnitAttackBase>> handlers{_attackHandler};
    handlers.insert(handlers.end(), _slaveAttackHandlers.begin(), _slaveAttackHandlers.end());
    handlers.push_back(_chainAttackHandler);
    handlers.push_back(_chainAttack2Handler);
    std::erase_if(handlers, [](const Ref<AIUnitAttackBase>& handler) { return !handler; });
    return handlers;
}

bool AIUnitBase::IsAttacking() const {
    return _attackHandler && _attackHandler->IsAttacking();
}

bool AIUnitBase::IsProcessBeforeAttack() const {
    return _attackHandler && _attackHandler->IsProcessBeforeAttack;
}

void AIUnitBase::InitPhantomLine() {
    for (const Ref<AIUnitAttackBase>& handler : AttackHandlers()) {
        handler->CancelProcessBeforeAttack();
    }
}

void AIUnitBase::SelectAttackToDelayTime(int pattern) {
    // An unknown pattern, such as -1, takes the delay of pattern 0 instead of making at() throw.
    const bool isKnown = pattern >= 0 && pattern < AIUnitConst::AttackAnimationMaxPattern;
    AttackToDelayTime = _attackToDelayTimes.at(isKnown ? pattern : 0);
}

void AIUnitBase::UpdateAttack() {
    if (_isHide) {
        SetHide(false);
    }
    // Being pushed during the preparation costs the unit its attack and sets the timer to the full
    // fire interval.
    if (IsProcessBeforeAttack() && IsInKnockBack()) {
        _fireIntervalTimer = UnitStatus.BulletFireInterval;
        CancelAttacks();
        return;
    }
    // The main handler is used unchecked, so a unit without a valid weapon must not get here.
    _attackHandler->Update();
    for (const Owned<AIUnitAttackBase>& slave : _slaveAttackHandlers) {
        slave->Update();
    }
    _intervalHandler->Update();
    // Only the main handler holds the chains back; a slave that is still attacking does not.
    if (_attackHandler->IsAttacking()) {
        return;
    }
    // A second chain weapon counts only if there is a first one.
    if (!_chainAttackHandler) {
        EndAttack();
        SetShield(IsShield(), false);
        return;
    }
    const auto goesOn = [](Ref<AIUnitAttackBase> chain) {
        if (chain) {
            chain->Update();
        }
        return chain && chain->IsAttacking();
    };
    // The second chain is not updated while the first still attacks, and gets its first update in
    // the very frame in which the first is done. The first goes on being updated in later frames,
    // and a missing second chain counts as finished.
    if (!goesOn(_chainAttackHandler) && !goesOn(_chainAttack2Handler)) {
        EndAttack();
    }
}

void AIUnitBase::EndAttack() {
    SetIsEndAttack(true);
    _stateHandler->Known.IsStopAction = true;
    InitPhantomLine();
}

void AIUnitBase::CancelAttacks() {
    for (const Ref<AIUnitAttackBase>& handler : AttackHandlers()) {
        handler->CancelAttack();
    }
    _stateHandler->Known.IsStopAction = true;
}

void AIUnitBase::VanishAttack() {
    if (!_vanishAttackHandler) {
        return;
    }
    const MasterData::Weapon slave = MasterUtility::GetWeapon(Weapon.SlaveWeapon());
    // The ordinary weapons' buffs go before the vanish weapon's buff comes, so they do not add to
    // the last attack.
    for (const MasterData::Weapon& weapon : {ChainWeapon, ChainWeapon2, Weapon, slave}) {
        BuffManager->RemoveWeaponBuff(weapon);
    }
    BuffManager->AddWeaponBuff(MasterUtility::GetWeapon(Character.VanishWeapon()));
    _vanishAttackHandler->StartAttack();
    // UpdateAttack does not drive this handler, so it needs a frame loop of its own, which
    // UpdateVanishAttack ends.
    _vanishUpdate = Streams::EveryFrame().Subscribe(this, [this] { UpdateVanishAttack(); });
}

void AIUnitBase::UpdateVanishAttack() {
    _vanishAttackHandler->Update();
    if (!_vanishAttackHandler->IsAttacking()) {
        _vanishUpdate.Dispose();
        BuffManager->RemoveWeaponBuff(MasterUtility::GetWeapon(Character.VanishWeapon()));
    }
}

} // namespace Quor
