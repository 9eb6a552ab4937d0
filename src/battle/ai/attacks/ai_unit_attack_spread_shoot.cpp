/*
 * Loads bullets ahead of the shot, because setting one up is asynchronous. AttackTo starts
 * LoadVolley, which awaits LoadBullet once per shot and schedules the volley only when all are in
 * _newBulletQueue. FireVolley then gives ShootBullet a factory that takes a bullet from that
 * queue, places it at the launch point and switches it on. Bullets still queued when the attack is
 * destroyed are destroyed with it.
 */
#include "battle/ai/attacks/ai_unit_attack_spread_shoot.h"

#include "battle/bullets/bullet_info.h"
#include "battle/bullets/kinds/unit_spread_bullet.h"
#include "battle/flow/pools/battle_pool_manager.h"
#include "framework/extensions/collection_extensions.h"
#include "framework/extensions/number_extensions.h"

namespace Quor {

namespace {

constexpr std::string_view BulletName = "SpreadBullet";

} // namespace

void AIUnitAttackSpreadShoot::Initialize(Ref<AIUnitBase> unit, const Setup& setup) {
    AIUnitAttackAimed::Initialize(unit, setup);
    WarmUpPool(BulletName);
}

void AIUnitAttackSpreadShoot::Destroy() {
    AIUnitAttackAimed::Destroy();
    // The queue is emptied before the loop, so nothing that a bullet's Destroy sets off can
    // disturb the iteration, and a second call finds no bullets.
    for (const Ref<UnitSpreadBullet>& bullet : std::exchange(_newBulletQueue, {})) {
        bullet->Destroy();
    }
}

void AIUnitAttackSpreadShoot::ProcessBeforeAttack() {
    if (_bulletInfo->BoundBuffInfo.Remaining >= 1) {
        AddPhantomLine(GetPhantomLineOrigin(), _transform->Forward(), 0);
    }
}

void AIUnitAttackSpreadShoot::RefreshPhantomLines() {
    AimPhantomLine(0, GetPhantomLineOrigin(), _transform->Forward());
}

void AIUnitAttackSpreadShoot::AttackTo(Ref<Node> target, bool isMultiAttack) {
    // So that the unit turns after its target again between the volleys.
    _fireIntervalTimer = 0;
    LoadVolley({target, isMultiAttack, MakeFinishAction()});
}

Task<> AIUnitAttackSpreadShoot::LoadVolley(Volley volley) {
    // The dictionary's values are added up: counts of 2 and 3 load five bullets, one after the
    // other.
    for (const int shotCount : GetShootDict().Values()) {
        for (int shot = 0; shot < shotCount; ++shot) {
            co_await LoadBullet();
        }
    }
    ScheduleVolley(std::move(volley));
}

Task<> AIUnitAttackSpreadShoot::LoadBullet() {
    const Ref<Node> object =
        co_await BattlePoolManager::Instance()->RentAsync(PoolType::BulletTemplate, std::string(BulletName));
    const auto bullet = object->GetComponentInChildren<UnitSpreadBullet>(Inactive::Include);
    co_await bullet->InitializeBullet(_unit, CopyBulletInfo(true));
    // It waits in the queue switched off, so it is not seen until TakeBullet has placed and aimed
    // it.
    object->SetActive(false);
    _newBulletQueue.push_back(bullet);
}

void AIUnitAttackSpreadShoot::FireVolley(const Volley& volley) {
    volley.Finish();
    ShootBullet([this, volley] { return TakeBullet(volley); }, !volley.IsMultiAttack);
}

Ref<UnitBulletBase> AIUnitAttackSpreadShoot::TakeBullet(const Volley& volley) {
    const Ref<UnitSpreadBullet> bullet = CollectionExtension::Dequeue(_newBulletQueue);
    // With no bullet to take, null goes back to ShootBullet as the factory's result.
    if (!bullet) {
        return nullptr;
    }
    const Ref<Node> object = bullet->GetNode();
    object->SetPosition(LaunchPoint());
    object->SetLocalScale(Vector3::One * ThousandthRateToFloat(_weapon.AmmoScale()));
    bullet->TargetDistance = Distance(volley.Target->Position(), LaunchPoint());
    AimBullet(bullet, volley);
    object->SetActive(true);
    return bullet;
}

} // namespace Quor
