/*
 * Shows the path of a shot as a chain of pooled segments, one for each straight stretch between
 * reflections. Initialize aims the first segment, casts a ray and rents the next one at the hit
 * point while reflections remain, so the reflect count must be set before it. SetTarget later
 * moves the existing chain along a new aim. Neighbours hold links to each other, which Dispose
 * cuts on both sides.
 */
#include "battle/bullets/unit_phantom_line.h"

#include "battle/bullets/bullet_info.h"
#include "battle/bullets/bullet_layers.h"
#include "battle/flow/pools/battle_pool_manager.h"
#include "battle/units/player.h"
#include "battle/units/player_manager.h"
#include "battle/units/unit_base.h"
#include "engine/reactive/streams.h"

#include <limits>

namespace Quor {

REGISTER_COMPONENT(UnitPhantomLine);

namespace {

constexpr float Unlimited = std::numeric_limits<float>::infinity();
/// A unit closer to a wall than this shows no line towards it.
constexpr float LeastRoom = 0.5F;

} // namespace

Ref<UnitPhantomLine> UnitPhantomLine::Rent(Vector3 position) {
    const auto line = BattlePoolManager::Instance()->Rent<UnitPhantomLine>(PoolType::PhantomTemplates, "PhantomLine");
    line->GetNode()->SetPosition(position);
    return line;
}

void UnitPhantomLine::OnCreate() {
    // With x at 1, the width passed to Stretch alone decides how wide the line is.
    _originalScale = GetNode()->LocalScale().WithX(1);
}

void UnitPhantomLine::Initialize(Vector3 direction, Ref<UnitBase> unit, Shared<BulletInfo> info, float width) {
    _unit = unit;
    _bulletInfo = std::move(info);
    _isInUse = true;
    EndNextSegment();
    _plane->SetActive(unit->Weapon.IsPhantomLineInvisible() == 0);

    const BulletLayers& layers = BulletLayers::Get();
    const bool passesObstacles = unit->IsFly || _bulletInfo->PierceObstacleBuffInfo.CanRun();
    _reflectLayers = passesObstacles ? layers.Wall : layers.Wall | layers.Obstacle;

    Aim(direction);
    if (const CastHit hit = Stretch(width); hit && _reflectCount > 0) {
        GrowNextSegment(hit.Point, Reflect(_targetDir, hit.Normal), width);
    }
}

void UnitPhantomLine::SetTarget(Vector3 launchPosition, Vector3 direction, float width) {
    if (!_isInUse) {
        return;
    }
    GetNode()->SetPosition(launchPosition);
    Aim(direction);
    // Only moves segments that exist; a new aim does not grow the chain.
    if (const CastHit hit = Stretch(width); hit && _phantomLine) {
        _phantomLine->SetTarget(hit.Point, Reflect(_targetDir, hit.Normal), width);
    }
}

void UnitPhantomLine::Aim(Vector3 direction) {
    _targetDir = direction.WithY(0).Normalized();
    GetNode()->SetRotation(Quaternion::LookRotation(_targetDir));
}

/// Gives what the line ends at, if anything.
CastHit UnitPhantomLine::Stretch(float width) {
    const Ref<Node> node = GetNode();
    if (!CanView(_targetDir)) {
        // A length of zero hides the line while the node stays active, so a later aim can stretch
        // it again.
        node->SetLocalScale(Scale(_originalScale, {width, 1, 0}));
        return {};
    }
    const CastHit hit = Physics::Raycast(node->Position(), _targetDir, Unlimited, _reflectLayers);
    if (hit) {
        node->SetLocalScale(Scale(_originalScale, {width / 2, 1, hit.Distance}));
    }
    return hit;
}

bool UnitPhantomLine::CanView(Vector3 direction) const {
    return !Physics::Raycast(_unit->GetNode()->Position() + Vector3::Up * Height, direction, LeastRoom, _reflectLayers);
}

void UnitPhantomLine::GrowNextSegment(Vector3 position, Vector3 direction, float width) {
    _phantomLine = Rent(position);
    _phantomLine->_previous = this;
    // With a count of 2, this segment drops to 1 and hands on 1, the next drops to 0 and hands on
    // 0, and the third stops: three segments in all.
    _phantomLine->SetReflectCount(--_reflectCount);
    _phantomLine->Initialize(direction, _unit, _bulletInfo, width);
    _phantomLine->GetNode()->SetActive(true);
}

void UnitPhantomLine::EndNextSegment() {
    if (const Ref<UnitPhantomLine> next = std::exchange(_phantomLine, nullptr)) {
        next->Dead();
    }
}

void UnitPhantomLine::Update() {
    const auto players = PlayerManager::Instance();
    if (IsUnitGone()) {
        Dead();
    } else if (players->IsSpecialAttackProcess()) {
        HideDuringSpecialMove();
    } else if (players->IsAllDead()) {
        Dead();
    }
}

bool UnitPhantomLine::IsUnitGone() const {
    return !_unit || _unit->IsDead();
}

void UnitPhantomLine::HideDuringSpecialMove() {
    GetNode()->SetActive(false);
    // The death is watched here as well, so a hidden line can be returned before the move ends.
    const Stream<> unitDied = Streams::EveryFrame().Filter([this] { return IsUnitGone(); });
    const Stream<> moveEnded = PlayerManager::Instance()->GetPlayer()->EndOugiAllTimelineObserble();
    // Drops an earlier wait, so that one wait at most can show or return the line.
    _ougiWait.Dispose();
    _ougiWait = moveEnded.Merge(unitDied).First().Subscribe(this, [this] {
        if (IsUnitGone()) {
            Dead();
        } else {
            GetNode()->SetActive(true);
        }
    });
}

void UnitPhantomLine::Dead() {
    // The manager can already be gone when a battle is torn down.
    if (const auto pools = BattlePoolManager::Instance()) {
        pools->Return(PoolType::PhantomTemplates, GetNode());
    }
}

void UnitPhantomLine::Dispose() {
    _ougiWait.Dispose();
    if (const Ref<UnitPhantomLine> previous = std::exchange(_previous, nullptr)) {
        // The segment before must let go of this one, or it would go on steering a node that the
        // pool may have rented out again.
        previous->_phantomLine = nullptr;
    }
    EndNextSegment();
    _isInUse = false;
    // A pooled segment must not bring old reflections to its next use.
    _reflectCount = 0;
    _unit = nullptr;
    _bulletInfo = nullptr;
    GetNode()->SetActive(false);
}

} // namespace Quor
