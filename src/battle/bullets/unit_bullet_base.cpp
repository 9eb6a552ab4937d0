/*
 * Carries one bullet through a rental. Initialize takes the shot's data, clears what the last
 * rental left behind and arms the attacks; the timed ends lead to Destroy, which offers the node
 * to the pools; Dispose, called by the pool, tells the listeners and closes the rental. Pending
 * calls are dropped at both ends and a counter marks each change, so a timer or an awaited part of
 * one rental cannot reach the next.
 */
#include "battle/bullets/unit_bullet_base.h"

#include "battle/buffs/buff_manager.h"
#include "battle/bullets/attacks/unit_bullet_attacks.h"
#include "battle/bullets/bullet_layers.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/pools/battle_pool_manager.h"
#include "battle/units/drops/drop_shadow.h"
#include "battle/units/player_manager.h"
#include "battle/units/unit_base.h"
#include "engine/reactive/streams.h"
#include "engine/render/world/particles.h"
#include "framework/extensions/number_extensions.h"
#include "framework/extensions/transform_extensions.h"
#include "masterdata/queries/weapons.h"
#include "persistence/stores/local_user_data_store.h"

namespace Quor {

namespace {

// Seconds that particles already in the air get to fade once emission has stopped.
constexpr float DelayStopAnimation = 1;

/// Most weapons carry no attack, and then none is made.
template <class Attack>
void SetUpAttack(Owned<Attack>& attack, int weaponId, Ref<UnitBulletBase> bullet, Ref<UnitBase> unit) {
    const MasterData::Weapon weapon = weaponId == 0 ? MasterData::Weapon() : MasterUtility::GetWeapon(weaponId);
    if (!weapon.IsValid()) {
        // A pooled bullet may still hold the attack of its last weapon, so it is dropped when this
        // weapon names none.
        attack = nullptr;
        return;
    }
    if (!attack) {
        attack = New<Attack>();
    }
    attack->Initialize(weapon, bullet, unit);
}

} // namespace

void UnitBulletBase::Initialize(Ref<UnitBase> unit, const MasterData::Weapon& weapon, Shared<BulletInfo> info) {
    _info = std::move(info);
    _unit = unit;
    _weapon = weapon;
    _unitType = unit->Type;
    _targetType = unit->TargetType;
    _targetTag = _unitType == UnitType::Enemy ? BattleTags::Player : BattleTags::Enemy;

    // Has to come before the steps below: it cancels the pending end, which would include the
    // popup timer set further down, and it clears the buff mark that the alpha depends on.
    ResetForRental();
    SetAmmoSpeedBuffRate(unit->BuffManager ? unit->BuffManager->AmmoSpeedBuffRate : 1);
    InitializeBulletAttacks();
    ApplyPlayerAlpha();
    SetEventAfterAttack();
    SetPopupBulletAutoDestroy();
    // Asks for the split prefab now, ahead of the hit that may need it.
    if (_info->SplitBuffInfo.CanRun()) {
        BattlePoolManager::Instance()->LoadObject(PoolType::BulletModel, _info->SplitBuffInfo.Prefab);
    }
}

void UnitBulletBase::ResetForRental() {
    EndPendingCalls();
    _isDestroyed = false;
    _isWallHit = false;
    _isShieldHit = false;
    _isLanding = false;
    _isBuffAttack = false;
    IsInvalidDamageIncrease = false;
    IsInvalidBoundShot = false;

    _limitDistance.reset();
    _limitTime.reset();
    _endPoint.reset();
    TargetDistance = 0;
    _movedDistance = 0;

    _notCollideIdList.clear();
    // Assigned, not added to, so layers that AddIgnoreLayer set in the last rental are gone.
    // Shield circles start out ignored.
    _ignoreLayers = BulletLayers::Get().ShieldCircle;
    _ignoreInstanceIdList.clear();
    _passInstanceIdList.clear();
    _springIgnoreInstanceIdList.clear();
    // Sized once and kept for later rentals. Its size is also the most hits that one query can
    // report.
    if (_castResults.empty()) {
        _castResults.resize(MaxCastHits());
    }
}

// Runs when a rental starts and when it ends. Raising the count tells a RentPart that is still
// waiting that its part is no longer wanted.
void UnitBulletBase::EndPendingCalls() {
    ++_rental;
    _delayDestroy.Dispose();
    _rentalSubscriptions.Clear();
}

void UnitBulletBase::InitializeBulletAttacks() {
    SetUpAttack(_childWeapon, _weapon.ChildWeapon(), this, _unit);
    SetUpAttack(_chainWeapon, _weapon.ChainToWeapon(), this, _unit);
}

// Initialize clears the mark and has already applied the alpha of an ordinary bullet, so the alpha
// is worked out again here.
void UnitBulletBase::MarkAsBuffAttack() {
    _isBuffAttack = true;
    ApplyPlayerAlpha();
}

void UnitBulletBase::ApplyPlayerAlpha() {
    const auto options =
        _unitType == UnitType::Player ? GetDataStore<LocalUserDataStore>()->LocalUserData.Value() : nullptr;
    // Bullets not fired by a player, and players without stored options, are opaque. This is set
    // explicitly because the pooled node may still carry the tint of a see-through shot.
    if (!options) {
        SetBulletAlpha(1);
        return;
    }
    SetBulletAlpha(_isBuffAttack ? options->PlayerSkillAlpha() : options->PlayerBulletAlpha());
}

// The tint component is added at the first alpha below 1. Once there it is written each time, so
// that 1 makes the bullet opaque again.
void UnitBulletBase::SetBulletAlpha(float alpha) {
    if (!_tint && alpha < 1) {
        _tint = GetNode()->GetOrAddComponent<Tint>();
    }
    if (_tint) {
        _tint->Opacity = Clamp01(alpha);
    }
}

void UnitBulletBase::ApplyAmmoScale() {
    if (_weapon.AmmoScale() > 0) {
        const float scale = ThousandthRateToFloat(_weapon.AmmoScale());
        SetScales(scale, scale);
    }
}

void UnitBulletBase::SetScales(float bulletScale, float wallHitScale) {
    GetNode()->SetLocalScale(Vector3::One * bulletScale);
    if (_wallHitEffectObject) {
        _wallHitEffectObject->SetLocalScale(Vector3::One * wallHitScale);
    }
}

void UnitBulletBase::SetPopupBulletAutoDestroy() {
    if (_weapon.AmmoPopup() != 0 && _weapon.ValueE() != 0 && MasterUtility::IsAttackTypeShoot(_weapon)) {
        // The hide event goes out before Destroy, because Dispose clears its subscribers.
        DelayDestroyOverwrite(ThousandthRateToFloat(_weapon.ValueE()), [this] { _onHideBulletEvent.Send(); });
    }
}

void UnitBulletBase::Destroy() {
    if (_info && !_info->CanDestroy()) {
        return;
    }
    const auto pools = BattlePoolManager::Instance();
    // The bullet does not record which pool it came from, so a return that the first one refuses
    // is tried on the other.
    if (pools && !pools->Return(PoolType::BulletModel, GetNode())) {
        pools->Return(PoolType::BulletTemplate, GetNode());
    }
}

void UnitBulletBase::Dispose() {
    // A repeated call only hides the node; the listeners are not told again.
    if (_isDestroyed) {
        GetNode()->SetActive(false);
        return;
    }
    // Sent while the bullet still counts as live and its listeners are still subscribed; both end
    // just below.
    _onPostProcEvent.Send();
    _isDestroyed = true;
    EndPendingCalls();
    _onPostProcEvent.ClearSubscribers();
    _onHideBulletEvent.ClearSubscribers();
    // The attack objects stay for the next rental, where SetUpAttack initializes them again.
    if (_childWeapon) {
        _childWeapon->ClearReference();
    }
    if (_chainWeapon) {
        _chainWeapon->ClearReference();
    }
    GetNode()->SetActive(false);
    OnDispose();
}

void UnitBulletBase::DelayDestroyOverwrite(float delaySeconds, std::function<void()> action) {
    _delayDestroy.Dispose();
    _delayDestroy = Streams::Timer(delaySeconds).Subscribe(this, [this, action = std::move(action)] {
        if (action) {
            action();
        }
        Destroy();
    });
}

void UnitBulletBase::DelayDestroyOverwrite(std::function<bool()> isDestroyable) {
    _delayDestroy.Dispose();
    // Tests the condition once a frame; First ends the stream at the first true, so Destroy is
    // called once.
    _delayDestroy =
        Streams::EveryFrame().Filter(std::move(isDestroyable)).First().Subscribe(this, [this] { Destroy(); });
}

void UnitBulletBase::DelayDestroy(Ref<Particles> particles) {
    particles->Stop();
    if (const auto shadow = FindDropShadow()) {
        shadow->Fadeout();
    }
    DelayDestroyOverwrite(DelayStopAnimation);
}

void UnitBulletBase::DelayStopCollisionAndDestroy(float delaySeconds) {
    // Kept apart from the pending end, so neither replaces the other. Whichever returns the bullet
    // first cancels the other through Dispose.
    _rentalSubscriptions += Streams::Timer(delaySeconds).Subscribe(this, [this] {
        SetColliderEnabled(false);
        Destroy();
    });
}

bool UnitBulletBase::IsBattleInterrupted() {
    return PlayerManager::Instance()->IsSpecialAttackProcess() || BattleManager::Instance()->IsStageCleared();
}

Task<Ref<Node>> UnitBulletBase::RentPart(std::string name) {
    if (name.empty()) {
        co_return nullptr;
    }
    // Noted before the wait and compared after it. If the request was made in count 3, a return
    // makes it 4 and a new rental 5; 3 no longer matches, so the part goes back and the caller
    // gets null.
    const int rental = _rental;
    Ref<Node> part =
        co_await BattlePoolManager::Instance()->RentAsync(PoolType::BulletModel, std::move(name), GetNode());
    if (rental != _rental) {
        ReturnPart(part);
    } else if (part) {
        // A pooled part may keep the placement of its last use.
        TransformExtension::Reset(part);
    }
    co_return part;
}

void UnitBulletBase::ReturnPart(Ref<Node>& part) {
    // The caller's reference is emptied first, so the same part cannot be returned twice through
    // it.
    const Ref<Node> returned = std::exchange(part, nullptr);
    if (returned && !BattlePoolManager::Instance()->Return(PoolType::BulletModel, returned)) {
        returned->Destroy(); // Its pool has been dropped.
    }
}

Ref<Particles> UnitBulletBase::ParticlesOf(Ref<Node> node) {
    return node ? node->GetComponentInChildren<Particles>(Inactive::Include) : nullptr;
}

Ref<DropShadow> UnitBulletBase::FindDropShadow() const {
    return _dropShadowEffect ? _dropShadowEffect->GetComponent<DropShadow>() : nullptr;
}

void UnitBulletBase::SetShown(Ref<Node> node, bool isShown) {
    if (node) {
        node->SetActive(isShown);
    }
}

void UnitBulletBase::SetColliderEnabled(bool isEnabled) {
    if (_hitCollider) {
        _hitCollider->SetEnabled(isEnabled);
    }
}

void UnitBulletBase::SetSphereRadius(float radius) {
    if (const auto sphere = _hitCollider.As<SphereCollider>()) {
        sphere->SetRadius(radius);
    }
}

// Undoes the swap to the wall-hit effect and the disabled collider that an earlier hit may have
// left on a pooled bullet.
void UnitBulletBase::ShowInFlight() {
    SetShown(_attackEffectObject, true);
    SetShown(_wallHitEffectObject, false);
    SetShown(_dropShadowEffect, true);
    SetColliderEnabled(true);
}

} // namespace Quor
