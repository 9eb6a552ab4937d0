/*
 * Gives names to numbers that weapon rows store. Each value is written out because the data
 * depends on it: enumerators may be reordered freely, but renumbering one changes what existing
 * rows mean.
 */
#pragma once

/// The codes that the columns of a weapon row hold.
namespace Quor::WeaponConst {

enum class AttackType {
    Shoot = 0,
    Laser = 1,
    Range = 2,
    Remote = 3,
    Melee = 4,
    Rush = 5,
    JumpTread = 6,
    RangeSpecialAttack = 7,
    AreaDamage = 8,
    SpreadShoot = 9,
    DirectSummon = 10,
};

enum class Orbit { Straight = 0, Parabola = 1 };

enum class AmmoMobility { None = 0, Wave = 1, Rotate = 2 };

enum class AmmoMobilityRotateDirection { Right = 0, Left = 1 };

// The first two codes agree with `AmmoMobilityRotateDirection`, but 2 exists only here, so the two
// enums are not interchangeable.
enum class AmmoMobilityWaveDirection { Right = 0, Left = 1, Random = 2 };

enum class ChainToWeaponCondition {
    OnGround = 0,
    OnDestroy = 1,
    OnCollisionObject = 2,
    OnCollisionTargetCharacter = 3,
};

enum class DamageType { Landing = 0, LandingRange = 1, LandingRangeSustainable = 2 };

enum class SummonPositionType {
    Random = 0,
    FourCorners = 1,
    RangeFromPlayer = 2,
    CircleRangeFromParent = 3,
    FrontHalfCircleRangeFromParent = 4,
    BackHalfCircleRangeFromParent = 5,
};

} // namespace Quor::WeaponConst
