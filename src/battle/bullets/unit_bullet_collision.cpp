/*
 * Sweeps the bullet's shape along each step and decides what every contact does. MoveAndHit finds
 * how far the bullet gets, handles the targets it passes through, moves it, and then handles what
 * stopped it. Contacts go through ProcCollision, which damages a target and lets the modifiers
 * choose between springing, bouncing, turning back, flying on and ending. Ids touched in one step
 * are ignored in the next, so a lasting contact counts once. The queries share one result buffer,
 * and each overwrites the hits of the one before.
 */
#include "battle/ai/ai_unit_base.h"
#include "battle/buffs/buff_manager.h"
#include "battle/bullets/bullet_layers.h"
#include "battle/bullets/damage/shield_info.h"
#include "battle/bullets/unit_bullet_base.h"
#include "battle/flow/battle_manager.h"
#include "battle/units/player.h"
#include "battle/units/player_manager.h"
#include "engine/reactive/streams.h"
#include "framework/utility/math_utility.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/weapons.h"

#include <algorithm>

namespace Quor {

namespace {

/// A bullet stops this far before what it hits, and a beam reaches this far into it.
constexpr float ContactGap = 0.001F;
// Added to the overlap depth, so that the shapes are clear of each other after a bounce.
constexpr float PushOutMargin = 0.01F;
constexpr float ShieldedBulletLifetime = 1;
constexpr float MaxLaserCast = 99;
// Where a beam ends when nothing stops it. The beam's length is the distance to this point, about
// 1732 from the world's origin.
constexpr Vector3 EndlessLaserPoint{999.9F, 999.9F, 999.9F};

bool Contains(const std::vector<int>& ids, int id) {
    return std::ranges::find(ids, id) != ids.end();
}

bool PlayerHasWingman() {
    const Ref<Player> player = PlayerManager::Instance()->GetPlayer();
    return player && player->CurrentBuffManager()->HasWingman();
}

} // namespace

void UnitBulletBase::MoveAndHit(Vector3 to) {
    _tempPassInstanceIdList.clear();
    if (_info->IsCircle()) {
        // Its buff carries it around, so it only looks at what it touches.
        CheckPierceTargetHits(GetNode()->Position());
    } else {
        // Holds a copy of the hit, since the next query reuses the result buffer.
        const ObstacleCheck step = GetObstacleCheckedPos(to);
        // Swept only as far as the obstacle, so targets behind a wall are not hit, and before the
        // move, because the cast starts at the node's position.
        CheckPierceTargetHits(step.Position);
        GetNode()->SetPosition(step.Position);
        // Comes after the move, because a bounce pushes the bullet out from where it now stands.
        CheckHit(step.Hit);
    }
    // Replaced only at the end, since IsIgnore reads the last step's list while this step runs.
    // What was not touched this time drops out and can be hit again.
    _passInstanceIdList = _tempPassInstanceIdList;
}

std::span<const CastHit> UnitBulletBase::GetCastAll(Vector3 to, LayerMask mask) {
    if (!_hitCollider) {
        return {};
    }
    const Vector3 way = to - GetNode()->Position();
    const float distance = way.Length();
    // A step of zero length has no direction; any unit vector then serves, and the cast finds what
    // the bullet overlaps on the spot. OverlappedIds relies on this.
    const Vector3 direction = distance > 0 ? way / distance : Vector3::Forward;
    return std::span(_castResults)
        .first(Physics::CastAll(_hitCollider->GetShape(), direction, distance, mask, _castResults));
}

UnitBulletBase::ObstacleCheck UnitBulletBase::GetObstacleCheckedPos(Vector3 to) {
    const std::span<const CastHit> hits = GetCastAll(to, GetObstacleLayerMask());
    for (const CastHit& hit : hits) {
        if (Contains(_notCollideIdList, hit.GetNode()->InstanceId())) {
            continue;
        }
        if (!IsIgnore(*hit.GetNode())) {
            const Vector3 from = GetNode()->Position();
            // A hit at distance 2.5 lets the bullet travel 2.499. At distance 0 the result would
            // be -0.001, and the lower bound keeps the bullet from stepping backwards.
            return {from + (to - from).Normalized() * std::max(hit.Distance - ContactGap, 0.0F), hit};
        }
    }
    // Reporting what is ignored keeps it on the pass list for as long as it is touched.
    const auto ignored = std::ranges::find_if(hits, [this](const CastHit& hit) { return IsIgnore(*hit.GetNode()); });
    return {to, ignored == hits.end() ? CastHit() : *ignored};
}

std::vector<int> UnitBulletBase::OverlappedIds(LayerMask mask) {
    std::vector<int> ids;
    for (const CastHit& hit : GetCastAll(GetNode()->Position(), mask)) {
        ids.push_back(hit.GetNode()->InstanceId());
    }
    return ids;
}

void UnitBulletBase::SecondInitialize() {
    _notCollideIdList = OverlappedIds(GetTargetLayerMask());
}

// An id leaves the list once a cast on the spot no longer finds it; from then on that object can
// stop the bullet.
void UnitBulletBase::UpdateNotCollideIdList() {
    if (!_notCollideIdList.empty()) {
        const std::vector<int> overlapped = OverlappedIds(GetObstacleLayerMask());
        std::erase_if(_notCollideIdList, [&](int id) { return !Contains(overlapped, id); });
    }
}

void UnitBulletBase::CheckPierceTargetHits(Vector3 movePos) {
    // Such targets are in the obstacle mask and arrive through CheckHit; sweeping them here too
    // would handle them twice.
    if (IsStopTarget()) {
        return;
    }
    for (const CastHit& hit : GetCastAll(movePos, GetTargetLayerMask())) {
        const Ref<Node> object = hit.GetNode();
        // Noted even when ProcCollision is going to ignore it. That keeps a target on the list for
        // as long as the bullet is inside it, so it is hurt once per passage.
        _tempPassInstanceIdList.push_back(object->InstanceId());
        ProcCollision(object, hit.Normal);
    }
}

void UnitBulletBase::CheckHit(const CastHit& hit) {
    if (!hit) {
        return;
    }
    const Ref<Node> object = hit.GetNode();
    // LeaveObstacle needs the collider itself to work out the way out of it.
    _obstacleCollider = hit.Collider;
    _tempPassInstanceIdList.push_back(object->InstanceId());
    ProcCollision(object, hit.Normal);
}

int UnitBulletBase::MaxCastHits() {
    // At least 1, so the buffer has room for a hit even if the constant is 0.
    return std::max(MasterUtility::GetConstInt("hit_cast_count_bullet_max"), 1);
}

LayerMask UnitBulletBase::GetTargetLayerMask() const {
    const BulletLayers& layers = BulletLayers::Get();
    // A shield circle looks for the other side's bullets, the rest for its units.
    return _info->IsShieldCircle() ? layers.BulletsOf(_targetType) : layers.UnitsOf(_targetType);
}

// Walls are in the mask whatever the modifiers; piercing obstacles takes out only the obstacle
// layer. Targets join when they stop the bullet, and the familiar barrier only for enemy bullets
// while the player has a wingman.
LayerMask UnitBulletBase::GetObstacleLayerMask() const {
    const BulletLayers& layers = BulletLayers::Get();
    LayerMask mask = layers.Wall;
    if (!_info->PierceObstacleBuffInfo.CanRun()) {
        mask |= layers.Obstacle;
    }
    if (IsStopTarget()) {
        mask |= GetTargetLayerMask();
    }
    if (_unitType == UnitType::Enemy && PlayerHasWingman()) {
        mask |= layers.FamiliarBarrier;
    }
    return mask;
}

bool UnitBulletBase::IsIgnore(const Node& object) const {
    const int id = object.InstanceId();
    return Contains(_ignoreInstanceIdList, id) || Contains(_passInstanceIdList, id) ||
           BulletLayers::Contains(_ignoreLayers, object.Layer());
}

bool UnitBulletBase::IsOwnSide(const Node& object) const {
    const std::string_view ownTag = _unitType == UnitType::Enemy ? BattleTags::Enemy : BattleTags::Player;
    // Familiars count as own side for enemy bullets too, so touching one neither bounces nor stops
    // them.
    return object.Tag() == ownTag || object.Tag() == BattleTags::Familiar;
}

bool UnitBulletBase::IsStopWingman(const Node& object) const {
    return _unitType == UnitType::Enemy && object.Tag() == BulletTags::FamiliarBarrier && PlayerHasWingman();
}

bool UnitBulletBase::CanSpring() const {
    return _info->SpringBuffInfo.CanRun() && !_info->ReturnBuffInfo.IsReturn();
}

// Decides which of the two sweeps meets the targets: true puts them among the obstacles, false
// leaves them to CheckPierceTargetHits. A plain bullet gives true, a piercing one that is no beam
// false. Springing gives true even with piercing, as the bullet has to change course at each
// target.
bool UnitBulletBase::IsStopTarget() const {
    if (_info->IsCircle()) {
        return false;
    }
    const bool canPierce = _info->PierceBuffInfo.CanRun();
    // A piercing beam has to meet the enemies, to find one whose shield ends it.
    if ((canPierce && MasterUtility::IsLaser(_weapon)) || CanSpring()) {
        return true;
    }
    return !canPierce && !_info->ReturnBuffInfo.CanRun();
}

void UnitBulletBase::ProcCollision(Ref<Node> otherObj, Vector3 normal) {
    if (!CanCollideWith(*otherObj)) {
        return;
    }
    const bool isTarget = IsTarget(*otherObj);
    if (IsInvalidBoundShot && _info->SplitBuffInfo.CanRun() && !_info->BoundBuffInfo.CanRun()) {
        SplitBullet(isTarget ? otherObj : nullptr);
    }
    // A shield circle acts on bullets and deals no damage itself.
    if (_info->IsShieldCircle()) {
        ShieldCircleProc(otherObj);
        return;
    }
    if (isTarget) {
        Damage(otherObj, IsInvalidDamageIncrease, false);
        CheckBuffWhenDamaged(otherObj);
    }
    // The damage or the modifiers may have returned the bullet already, and then it must not be
    // steered or ended again. An attack circle stops here, because its buff carries it on.
    if (_isDestroyed || _info->IsAttackCircle()) {
        return;
    }
    if (isTarget) {
        PassOrStopAtTarget(otherObj);
    } else if (!IsOwnSide(*otherObj)) {
        BounceOrStopAtWall(otherObj, normal);
    }
}

void UnitBulletBase::PassOrStopAtTarget(Ref<Node> target) {
    // Listed before the next target is sought, so that the search does not pick the one just hit.
    _springIgnoreInstanceIdList.push_back(target->InstanceId());
    if (CanSpring()) {
        // Homing goes off so that it does not compete with the heading chosen here. Without a next
        // target the bullet keeps its heading, and the spring is used up all the same.
        _info->HomingBuffInfo.Disable();
        _info->SpringBuffInfo.CountRun();
        if (const Ref<Node> next = TakeNextSpringTarget(target)) {
            TurnTowards(next);
        }
    } else if (_info->ReturnBuffInfo.CanRun()) {
        // A boomerang passes through at no cost.
    } else if (_info->PierceBuffInfo.CanRun()) {
        _info->PierceBuffInfo.CountRun();
    } else {
        _onHideBulletEvent.Send();
        Destroy();
    }
}

// Only shots aimed at enemies get a next target. The one found is listed at once, so a later
// search passes over it even if the bullet does not reach it.
Ref<Node> UnitBulletBase::TakeNextSpringTarget(Ref<Node> otherObj) {
    if (_info->TargetType != UnitType::Enemy) {
        return nullptr;
    }
    const Ref<Node> next =
        BattleManager::GetNearestTarget(UnitType::Enemy, otherObj->Position(), _springIgnoreInstanceIdList);
    if (next) {
        _springIgnoreInstanceIdList.push_back(next->InstanceId());
    }
    return next;
}

void UnitBulletBase::BounceOrStopAtWall(Ref<Node> wall, Vector3 normal) {
    _info->HomingBuffInfo.Disable();
    if (IsStopWingman(*wall)) {
        // Disabled before the test below, so the barrier sends the bullet into one of the other
        // two branches.
        _info->BoundBuffInfo.Disable();
    }

    if (_info->BoundBuffInfo.CanRun() && !IsInvalidBoundShot) {
        // Pushed out first, or the next step would start inside the wall and meet it again at
        // distance 0.
        LeaveObstacle();
        _info->BoundBuffInfo.CountRun();
        // A heading of (0.6, 0, -0.8) on a surface with normal (0, 0, 1) becomes (0.6, 0, 0.8).
        SetMoveDirection(Reflect(_moveDirection, MathUtility::GetSurfaceNormal(normal)));
        LookAtMoveDirection();
    } else if (_info->ReturnBuffInfo.IsOutward()) {
        // On its way out a returning bullet turns back here instead of stopping.
        _info->ReturnBuffInfo.ChangeReturn();
    } else {
        PlayMistEffect(/*isActiveWallHit=*/true);
        _isWallHit = true;
        _onHideBulletEvent.Send();
        return;
    }
    // The bullet flies on, and the same wall may stop it again.
    std::erase(_tempPassInstanceIdList, wall->InstanceId());
}

void UnitBulletBase::LeaveObstacle() {
    if (!_obstacleCollider) {
        return;
    }
    // An overlap 0.2 deep moves the bullet by 0.21. Shapes that do not overlap give no way out,
    // and it stays where it is.
    if (const auto wayOut = ComputePenetration(_hitCollider->GetShape(), _obstacleCollider->GetShape())) {
        GetNode()->SetPosition(GetNode()->Position() + wayOut->Direction * (wayOut->Depth + PushOutMargin));
    }
}

// StopsLaser compares this tag with the side that the beam aims at, so a beam can tell the other
// side's shield from its own.
void UnitBulletBase::SetShieldCircleTag(const Shared<const BuffData>& buff) {
    if (buff->BuffEffectId == BuffEffectId::ShieldCircle) {
        GetNode()->SetTag(std::string(BulletTags::ShieldOf(_unitType)));
    }
}

void UnitBulletBase::ShieldCircleProc(Ref<Node> otherObj) {
    if (otherObj->Layer() != _info->ShieldCircleBuffInfo.TargetLayer) {
        return;
    }
    // From here on it is the other bullet that is stopped, not the circle. An object without a
    // bullet component is destroyed outright.
    const auto bullet = otherObj->GetComponent<UnitBulletBase>();
    if (!bullet) {
        otherObj->Destroy();
    } else if (bullet->IsStoppedByShieldCircle()) {
        bullet->StopAtShield();
    }
}

void UnitBulletBase::StopAtShield() {
    PlayMistEffect(/*isActiveWallHit=*/true);
    _isShieldHit = true;
    OnHitShield();
    _onHideBulletEvent.Send();
    // Leaves the wall-hit effect a moment to show before the bullet goes back.
    DelayStopCollisionAndDestroy(ShieldedBulletLifetime);
}

// Casts a cube as wide as the beam from its start and ends the beam at the first hit that
// StopsLaser accepts. Without an id to skip, the comparison is true for every hit and leaves none
// out.
UnitBulletBase::LaserEnd UnitBulletBase::ReScaleLaser(Vector3 position, std::optional<int> skipInstanceId) {
    const Ref<Node> node = GetNode();
    const auto box = _hitCollider.As<BoxCollider>();
    const float width = box ? box->Size().x * node->WorldScale().x : 0;
    const Shape tip = Shape::Box(position, Vector3::One * (width / 2), node->Rotation());
    // Shield circles are not in the obstacle mask, so they are added for beams.
    const LayerMask mask = GetObstacleLayerMask() | BulletLayers::Get().ShieldCircle;
    const auto hits =
        std::span(_castResults).first(Physics::CastAll(tip, node->Forward(), MaxLaserCast, mask, _castResults));

    const auto stop = std::ranges::find_if(hits, [&](const CastHit& hit) {
        return hit.GetNode()->InstanceId() != skipInstanceId && StopsLaser(hit.GetNode());
    });
    LaserEnd end{.Position = EndlessLaserPoint};
    if (stop != hits.end()) {
        const Ref<Node> object = stop->GetNode();
        // With a width of 0.4 and a hit at 3, the beam reaches 3.401. At an enemy it ends at the
        // enemy's own position instead.
        const Vector3 reached = position + node->Forward() * (width + stop->Distance + ContactGap);
        end = {object->Tag() == BattleTags::Enemy ? object->Position() : reached, stop->Normal};
    }
    // Multiplies what is there, so a second call without putting z back to 1 would lengthen the
    // beam by both distances.
    node->SetLocalScale(node->LocalScale().WithZ(node->LocalScale().z * Distance(position, end.Position)));
    return end;
}

// Of the shield circles only those of the side aimed at end the beam. Anything else that is not an
// enemy ends it too, which covers walls and obstacles.
bool UnitBulletBase::StopsLaser(Ref<Node> object) const {
    if (BulletLayers::Contains(BulletLayers::Get().ShieldCircle, object->Layer())) {
        return object->Tag() == BulletTags::ShieldOf(_targetType);
    }
    if (object->Tag() != BattleTags::Enemy) {
        return true;
    }
    const auto enemy = object->GetComponent<AIUnitBase>();
    if (enemy && enemy->CanGuardByShield()) {
        return enemy->ShieldInfo.IsGuard(object, _moveDirection, false);
    }
    // An enemy that cannot guard lets the beam through only while piercing can run.
    return !_info->PierceBuffInfo.CanRun();
}

} // namespace Quor
