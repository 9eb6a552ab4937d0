/*
 * Lets a bullet in flight, or one that has landed, fire a weapon of its own. Initialize builds the
 * buffs, bullet data and model for that weapon; StartAttack then aims and fires volleys, with
 * CreateBullet making the bullets. The chain attack fires immediately, while the child attack can
 * first show warning lines that follow the carrier. The child attack also keeps its lasers and
 * shots, so that Stop and Destroy can end them.
 */
#include "battle/bullets/attacks/unit_bullet_attacks.h"

#include "battle/buffs/buff_manager.h"
#include "battle/bullets/attacks/bullet_models.h"
#include "battle/bullets/kinds/unit_laser.h"
#include "battle/bullets/unit_phantom_line.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/pools/battle_pool_manager.h"
#include "battle/units/attacks/bullet_shoot_info.h"
#include "battle/units/unit_base.h"
#include "engine/reactive/streams.h"
#include "framework/extensions/number_extensions.h"
#include "masterdata/queries/weapons.h"
#include "protocol/shot_directions.h"

namespace Quor {

using namespace LocalGameConstants;

namespace {

/// What a landed lob fires would otherwise fly inside the floor.
constexpr float LandedLaunchHeight = 0.4F;

// A carrier at or below ground height launches from 0.4; one in the air keeps its own height.
Vector3 LaunchPoint(const UnitBulletBase& carrier) {
    const Vector3 position = carrier.GetNode()->Position();
    return position.y <= UnitBulletBase::GroundHeight ? position.WithY(LandedLaunchHeight) : position;
}

} // namespace

void UnitBulletAttackBase::Initialize(const MasterData::Weapon& weapon, Ref<UnitBulletBase> parent,
                                      Ref<UnitBase> unit) {
    // Clears what an earlier use left running, so the same object can be set up again.
    ClearReference();
    _weapon = weapon;
    _parentBullet = parent;
    _unitBase = unit;
    // The order matters: the buffs need the unit and weapon, the bullet info takes the buff
    // manager, and the shoot info takes the bullet info.
    InitializeBuffs();
    _bulletInfo = MakeShared<BulletInfo>(unit, weapon, _buffManager);
    _bulletShootInfo = New<BulletShootInfo>();
    _bulletShootInfo->Initialize(unit, _bulletInfo);
    // Not awaited. Until the model is loaded, CreateBullet makes nothing.
    InitializeLoadBullet();
}

void UnitBulletAttackBase::InitializeBuffs() {
    _buffManager = New<BuffManager>();
    if (_unitBase->Type != UnitType::Player) {
        _buffManager->InitializeAIUnit([unit = _unitBase] { unit->RecalcBuff(); }, _unitBase, _weapon, true);
    }
    _buffManager->AddWeaponBuff(_weapon);
}

Task<> UnitBulletAttackBase::InitializeLoadBullet() {
    _bulletWidth = 0;
    _bulletModelName = BulletModels::GetBulletModeName(_weapon);
    if (!_bulletModelName.empty()) {
        // The width is measured on the pooled template, so it stays 0 until the load is done.
        co_await BattlePoolManager::Instance()->LoadObject(PoolType::BulletModel, _bulletModelName);
        _bulletWidth = BulletModels::GetBulletWidth(_weapon);
    }
}

void UnitBulletAttackBase::ClearReference() {
    Stop();
    if (_buffManager) {
        _buffManager->Dispose();
    }
    if (_bulletShootInfo) {
        // Dropping the handle would not tell the shoot info to stop, so the flag is set first.
        _bulletShootInfo->IsStopAttack = true;
    }
    _buffManager = nullptr;
    _bulletShootInfo = nullptr;
    _bulletInfo = nullptr;
    _parentBullet = nullptr;
    _unitBase = nullptr;
}

// Cancels the volleys still to come; bullets already fired are left alone.
void UnitBulletAttackBase::Stop() {
    _followUps.Clear();
}

std::optional<Vector3> UnitBulletAttackBase::TargetPosition() const {
    const Ref<Node> target = _unitBase->AimedObject();
    return target ? std::optional(target->Position()) : std::nullopt;
}

Vector3 UnitBulletAttackBase::CurrentAim() const {
    return _parentBullet->GetShotDirection(TargetPosition(), false, _weapon, _parentBullet->GetNode()->Position());
}

void UnitBulletAttackBase::SetAttack() {
    FireVolley();
    _followUps.Clear();
    for (int volley = 1; volley < _bulletInfo->MultiAttackCount; ++volley) {
        const float delay = _bulletInfo->MultiAttackInterval * static_cast<float>(volley);
        _followUps += Streams::Timer(delay).Subscribe(this, [this] { FireVolley(); });
    }
}

void UnitBulletAttackBase::FireVolley() {
    _bulletShootInfo->ShootBullet(
        [attack = Ref<UnitBulletAttackBase>(this)] { return attack ? attack->CreateBullet() : nullptr; });
}

Ref<UnitBulletBase> UnitBulletAttackBase::CreateBullet() {
    if (!_unitBase || !BattlePoolManager::Instance()->IsPoolAlready(PoolType::BulletModel, _bulletModelName)) {
        return nullptr;
    }
    const Vector3 launch = LaunchPoint(*_parentBullet);
    const bool isLaser = MasterUtility::IsLaser(_weapon);
    // A laser works on the attack's own info, while other bullets each get a new one built from
    // it.
    const auto info = isLaser ? _bulletInfo : MakeShared<BulletInfo>(*_bulletInfo, true);
    const auto bullet = BattleManager::MakeBullet(_bulletModelName, launch, _attackDirection, _unitBase, _weapon, info);
    if (isLaser) {
        SetUpLaser(bullet.As<UnitLaser>());
    } else if (MasterUtility::IsAttackTypeShoot(_weapon)) {
        SetUpShot(*bullet, launch);
        OnShotMade(bullet);
    }
    return bullet;
}

void UnitBulletAttackBase::SetUpLaser(Ref<UnitLaser> laser) {
    const float width = ThousandthRateToFloat(_weapon.AmmoScale());
    laser->GetNode()->SetLocalScale({width, width, 1});
    // Set before Stretch, so the laser already knows where to rent its models.
    laser->SetInstantiateBullet(
        [name = _bulletModelName] { return BattlePoolManager::Instance()->Rent(PoolType::BulletModel, name); });
    laser->Stretch();
    OnLaserMade(laser);
}

void UnitBulletAttackBase::SetUpShot(UnitBulletBase& bullet, Vector3 launch) const {
    const Ref<Node> node = bullet.GetNode();
    const std::optional<Vector3> target = TargetPosition();
    bullet.ApplyAmmoScale();
    if (static_cast<AmmoPopup>(_weapon.AmmoPopup()) == AmmoPopup::Normal) {
        node->SetPosition(launch);
        // A locked aim keeps the shot on the direction already chosen. Otherwise each shot aims
        // afresh from the carrier to where the target is now.
        bullet.SetMoveDirection(IsAimLocked() ? _attackDirection : CurrentAim());
    } else {
        // A popup shot appears at a place of its own and takes just its height from the launch
        // point.
        node->SetPosition(bullet.GetBulletPopupPosition(target).WithY(launch.y));
        bullet.SetMoveDirection(bullet.GetPopupShotDirection(target));
    }
    bullet.DefaultPosition = node->Position();
    bullet.TargetDistance = Distance(target.value_or(Vector3::Zero), launch);
    bullet.LookAtMoveDirection();

    if (_weapon.AmmoPopupDir() == AmmoPopupDirection::Self) {
        const Vector3 firer = _unitBase->GetNode()->Position();
        bullet.SetEndPoint(firer);
        // Measured from the final position, so this has to follow the placing above.
        bullet.MoveDistance = Distance(node->Position(), firer);
    }
}

void UnitBulletChainAttack::StartAttack() {
    Aim();
    SetAttack();
}

// An interval of 0 fires without a warning. One of 1500 shows the lines for 1.5 seconds first.
void UnitBulletChildAttack::StartAttack() {
    Aim();
    if (_weapon.PhantomLineInterval() == 0) {
        SetAttack();
        return;
    }
    ProcessBeforeAttack();
    const float delay = ThousandthRateToFloat(_weapon.PhantomLineInterval());
    _warningDelays += Streams::Timer(delay).Subscribe(this, [this] { FireAfterWarning(); });
}

void UnitBulletChildAttack::FireAfterWarning() {
    // The flag is down if the attack was cancelled, and taking it down here also ends the updates
    // of the lines.
    if (std::exchange(_isProcessBeforeAttack, false)) {
        SetAttack();
        ClearPhantomLine();
    }
}

void UnitBulletChildAttack::ProcessBeforeAttack() {
    ClearPhantomLine();
    _isProcessBeforeAttack = true;
    _fireIntervalTimer = 0;

    const float gap = BulletInfo::DoubldeShotDistance();
    for (const auto& [deg, count] : _bulletShootInfo->GetShootDict()) {
        // Each bullet gets its own line, spread evenly about the middle. With a gap of 0.4, three
        // bullets sit at -0.4, 0 and 0.4, and two at -0.2 and 0.2.
        for (int i = 0; i < count; ++i) {
            // A volley's angles run against the yaw.
            Warning warning{.Turn = Quaternion::AngleAxis(static_cast<float>(-deg), Vector3::Up),
                            .SideOffset = gap * (static_cast<float>(i) - static_cast<float>(count - 1) / 2)};
            const Path path = PathOf(warning);
            warning.Line = UnitPhantomLine::Rent(path.Launch);
            warning.Line->SetReflectCount(_bulletInfo->BoundBuffInfo.Remaining);
            warning.Line->Initialize(path.Direction, _unitBase, _parentBullet->Info(), _bulletWidth);
            warning.Line->GetNode()->SetActive(true);
            _warnings.push_back(warning);
        }
    }
}

// Computed from the current direction and carrier position, so a stored warning stays right while
// both change.
UnitBulletChildAttack::Path UnitBulletChildAttack::PathOf(const Warning& warning) const {
    const Vector3 direction = warning.Turn * _attackDirection;
    const Vector3 center = _parentBullet->GetNode()->Position().WithY(UnitPhantomLine::Height);
    return {center + Cross(Vector3::Up, direction) * warning.SideOffset, direction};
}

void UnitBulletChildAttack::Update() {
    if (!_isProcessBeforeAttack) {
        return;
    }
    _fireIntervalTimer += Time::Delta();
    // With PhantomLineFix at 1000 and an interval of 1500, the aim follows for 1 second and then
    // holds for the last half. The lines are still moved after that, because the carrier may be
    // moving.
    if (_fireIntervalTimer <= ThousandthRateToFloat(_weapon.PhantomLineFix())) {
        Aim();
    }
    UpdatePhantomLine();
}

void UnitBulletChildAttack::UpdatePhantomLine() {
    for (const Warning& warning : _warnings) {
        if (IsShown(warning)) {
            const Path path = PathOf(warning);
            warning.Line->SetTarget(path.Launch, path.Direction, _bulletWidth);
        }
    }
}

void UnitBulletChildAttack::ClearPhantomLine() {
    for (const Warning& warning : _warnings) {
        if (IsShown(warning)) {
            warning.Line->Dead();
        }
    }
    _warnings.clear();
}

// Lines are rented, so a handle may by now point to one that serves another unit. Such a line must
// be neither moved nor ended here.
bool UnitBulletChildAttack::IsShown(const Warning& warning) const {
    return warning.Line && warning.Line->BelongsTo(_unitBase);
}

void UnitBulletChildAttack::OnLaserMade(Ref<UnitLaser> laser) {
    laser->SetParentBullet(_parentBullet->GetNode());
    laser->DestroyObserble().Subscribe(this, [this, laser] { std::erase(_lasers, laser); });
    _lasers.push_back(laser);
}

void UnitBulletChildAttack::OnShotMade(Ref<UnitBulletBase> shot) {
    _shots.push_back(shot);
    // A finished shot leaves the list, so Destroy deals with those still under way.
    _shotWatches += shot->OnPostProcEvent().Subscribe(this, [this, shot] { std::erase(_shots, shot); });
}

void UnitBulletChildAttack::CancelAttack() {
    // Names the base version because this class's own Stop calls CancelAttack and would recurse
    // without end. Shots and lasers already fired stay.
    UnitBulletAttackBase::Stop();
    _isProcessBeforeAttack = false;
    _warningDelays.Clear();
    ClearPhantomLine();
}

void UnitBulletChildAttack::Destroy() {
    // The list is emptied first, since ending a shot can call the watcher that erases from _shots
    // during the loop.
    for (const Ref<UnitBulletBase>& shot : std::exchange(_shots, {})) {
        if (shot) {
            shot->Destroy();
        }
    }
    Stop();
}

// Shots in flight are forgotten and fly on, while lasers are destroyed. Destroy ends the shots as
// well.
void UnitBulletChildAttack::Stop() {
    CancelAttack();
    _shots.clear();
    _shotWatches.Clear();
    // Swapped out first, because a destroyed laser erases itself from _lasers.
    for (const Ref<UnitLaser>& laser : std::exchange(_lasers, {})) {
        if (laser) {
            laser->Destroy();
        }
    }
}

} // namespace Quor
