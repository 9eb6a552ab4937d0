/*
 * Works out where the shots of a rain land and sends each spot to the subscribers of one subject.
 * The buff's category picks a fixed pattern round the given position or random spots across the
 * map. Patterns are sent at once, while random spots go out together or one by one, as the buff's
 * animation says.
 */
#include "battle/bullets/attacks/multi_bullet_shot_manager.h"

#include "battle/map/map_manager.h"
#include "battle/units/player_manager.h"
#include "battle/units/unit_base.h"
#include "engine/loop/random.h"
#include "masterdata/buff_values.h"
#include "masterdata/queries/rates.h"

#include <algorithm>

namespace Quor {

namespace {

constexpr int MaxDrawsPerSpot = 20;
constexpr float PatternPositionSpaceDistance = 0.2F;
constexpr float DiagonalShare = 0.70710677F;

/// How far the diagonal spots of a pattern lie from its centre along each axis.
float DiagonalOffset(float attackRange) {
    // The share is the square root of one half, which puts the diagonal spot a full range plus the
    // gap from the centre. A range of 1.8 gives 2 * 0.7071 = 1.414 along each axis.
    return (attackRange + PatternPositionSpaceDistance) * DiagonalShare;
}

// Spots are drawn on a map centred on the origin, whose y size runs along z. Blasts may touch but
// not overlap. An empty result means that 20 draws failed, not that no room is left.
std::optional<Vector3> DrawFreeSpot(const std::vector<Vector3>& taken, float attackRange, Vector2 mapSize) {
    for (int draw = 0; draw < MaxDrawsPerSpot; ++draw) {
        const Vector3 spot{mapSize.x / 2 * Random::Range(-1.0F, 1.0F), 0, mapSize.y / 2 * Random::Range(-1.0F, 1.0F)};
        if (std::ranges::none_of(taken, [&](Vector3 other) { return Distance(spot, other) < attackRange; })) {
            return spot;
        }
    }
    return std::nullopt;
}

} // namespace

void MultiBulletShotManager::MultiBulletShot(Vector3 position, const Shared<const BuffData>& buff, Ref<UnitBase> unit,
                                             float attackRange) {
    // CountOrPattern is read by category: as a pattern for Pattern, as a number of shots for
    // Random. The position matters to the first alone, the unit to the second.
    switch (BuffValues::LandingShot(*buff).Category()) {
    case ShotLandingCategory::Pattern:
        PatternShot(*buff, position, attackRange);
        break;
    case ShotLandingCategory::Random:
        RandomShot(*buff, unit, attackRange);
        break;
    }
}

void MultiBulletShotManager::RandomShot(const BuffData& buff, Ref<UnitBase> unit, float attackRange) {
    const BuffValues::LandingShot shot(buff);
    const auto positions =
        GetRandomLandingPosition(shot.CountOrPattern(), attackRange, MapManager::Instance()->MapSize().XY());
    switch (shot.Animation()) {
    case ShotAnimationPattern::Order:
        OrderShot(positions, unit);
        break;
    case ShotAnimationPattern::Together:
        TogetherShot(positions);
        break;
    }
}

void MultiBulletShotManager::PatternShot(const BuffData& buff, Vector3 center, float attackRange) {
    switch (static_cast<ShotLandingPattern>(BuffValues::LandingShot(buff).CountOrPattern())) {
    case ShotLandingPattern::Cross:
        TogetherShot(GetCrossShotPositon(center, attackRange));
        break;
    case ShotLandingPattern::Rhombus:
        TogetherShot(GetRhombusShotPositon(center, attackRange));
        break;
    }
}

std::vector<Vector3> MultiBulletShotManager::GetRandomLandingPosition(int count, float attackRange, Vector2 mapSize) {
    std::vector<Vector3> positions;
    while (std::ssize(positions) < count) {
        const std::optional<Vector3> spot = DrawFreeSpot(positions, attackRange, mapSize);
        if (!spot) {
            // Giving up at the first failure keeps a crowded map from looping forever.
            break;
        }
        positions.push_back(*spot);
    }
    return positions;
}

std::vector<Vector3> MultiBulletShotManager::GetCrossShotPositon(Vector3 center, float attackRange) {
    const float offset = DiagonalOffset(attackRange);
    return {center, center + Vector3{offset, 0, offset}, center + Vector3{offset, 0, -offset},
            center + Vector3{-offset, 0, offset}, center + Vector3{-offset, 0, -offset}};
}

std::vector<Vector3> MultiBulletShotManager::GetRhombusShotPositon(Vector3 center, float attackRange) {
    std::vector<Vector3> positions = GetCrossShotPositon(center, attackRange);
    // The tips lie twice the diagonal offset out, which keeps the spacing. With an offset of 1.414
    // a tip at (2.83, 0) is 2 away from its neighbour at (1.414, 1.414).
    for (const Vector3 axis : {Vector3::Right, Vector3::Left, Vector3::Forward, Vector3::Back}) {
        positions.push_back(center + axis * (2 * DiagonalOffset(attackRange)));
    }
    return positions;
}

void MultiBulletShotManager::TogetherShot(const std::vector<Vector3>& positions) {
    for (const Vector3 position : positions) {
        _bulletShotSubject.Send(position);
    }
}

// The positions are taken by value, because the caller's list is gone while this task still waits
// between shots.
Task<> MultiBulletShotManager::OrderShot(std::vector<Vector3> positions, Ref<UnitBase> unit) {
    const auto players = PlayerManager::Instance();
    const float interval = MasterUtility::GetConstRate("meteor_multi_interval");
    for (const Vector3 position : positions) {
        // Checked before each shot, so a special attack or a hold on the unit delays the rest of
        // the rain without losing spots.
        co_await WaitWhile([&] { return (players && players->IsSpecialAttackProcess()) || (unit && unit->IsHeld()); });
        // Tested after the wait, during which the unit may have died; its remaining shots are then
        // dropped.
        if (!unit || unit->IsDead()) {
            co_return;
        }
        _bulletShotSubject.Send(position);
        co_await Delay(interval);
    }
}

} // namespace Quor
