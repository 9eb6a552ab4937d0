/*
 * Gives names to the effect numbers of buffs, so that rules can compare the column with a plain
 * `int` constant. The constants are grouped by theme and not by number, so neighbouring values may
 * sit in different groups and a range check can't stand in for a group. The numbers are matched
 * against data, so changing one here without the data breaks the match. The alias at the end lets
 * code in `Quor` write `BuffEffectId` without the `BuffUtility` prefix.
 */
#pragma once

/// What a buff does: the numbers in its effect column. `docs/buffs.md` lists the values that each one reads.
namespace Quor::BuffUtility::BuffEffectId {

// Stats
constexpr int AttackIncrease = 1001;
constexpr int AttackSpeedIncrease = 1002;
constexpr int CriticalIncrease = 1003;
constexpr int HpIncrease = 1004;
constexpr int HealIncrease = 1005;
constexpr int ExpIncrease = 1006;
// `Rage` and `RageModeAttack` are separate effects with their own numbers, so handling one does
// not cover the other.
constexpr int Rage = 1026;
constexpr int AmmoSpeedDecrease = 1030;
constexpr int LevelUpHealIncrease = 1033;
constexpr int Dodge = 1043;
constexpr int RageModeAttack = 1064;
constexpr int DropHealIncrease = 1067;

// Damage dealt and taken
constexpr int StandingDamageReduce = 1031;
constexpr int CrashDamageReduce = 1032;
constexpr int DebuffImmunity = 1037;
constexpr int KnockBackResist = 1038;
constexpr int DamageIncrease = 1062;
constexpr int DamageReduce = 1063;

// Bullets
constexpr int Ricochet = 1007;
constexpr int Pierce = 1009;
constexpr int WallBounce = 1010;
// Not to be confused with `BuffOnHit`, 1079, which is listed with the triggers.
constexpr int DebuffOnHit = 1015;
constexpr int VoltChain = 1019;
constexpr int Spread = 1020;
constexpr int Boomerang = 1035;
constexpr int Homing = 1036;
constexpr int PierceObstacle = 1040;
constexpr int Split = 1042;

// Volleys
constexpr int MultiAttack = 1008;
constexpr int FrontShot = 1011;
constexpr int DiagonalShot = 1012;
constexpr int SideShot = 1013;
constexpr int RearShot = 1014;
constexpr int MultiDirectionShot = 1034;
constexpr int Barrage = 1039;
constexpr int LandingShot = 1041;

// Conditions
constexpr int Burned = 1016;
constexpr int Frozen = 1017;
constexpr int Poisoned = 1018;
// Debuff and volt variants have separate numbers, here 1021 and 1022, and again for the circles
// and the automatic meteors. A change meant for both has to name both.
constexpr int DebuffStrike = 1021;
constexpr int VoltStrike = 1022;
constexpr int RandomIntervalAddBuff = 1027;
constexpr int Barrier = 1028;
constexpr int WaterWalker = 1051;
constexpr int WallWalker = 1052;
constexpr int ExtraLife = 1053;
constexpr int Wingman = 1057;
constexpr int AutoMeteor = 1065;
constexpr int DebuffAutoMeteor = 1073;
constexpr int VoltAutoMeteor = 1074;
constexpr int Electrify = 1075;

// Circles
constexpr int DebuffCircle = 1023;
constexpr int VoltCircle = 1024;
constexpr int ShieldCircle = 1025;

// Triggers
constexpr int TargetPopupBuff = 1029;
constexpr int RecoveryOnDefeat = 1044;
constexpr int HeadShot = 1045;
constexpr int DeathNova = 1046;
constexpr int DeathBomb = 1047;
constexpr int DebuffBlast = 1048;
constexpr int MultipleBuffs = 1076;
constexpr int RecoveryHp = 1078;
// The numbers here run up to 1080, but not without gaps: 1066 and 1069 to 1072 have no name.
// Because of the grouping, a new number has to be checked against the whole list; the compiler
// accepts two constants with the same value.
constexpr int BuffOnHit = 1079;
constexpr int BuffOnRecovery = 1080;

// Summons
constexpr int SummonOnDefeat = 1049;
constexpr int SecondSummonOnDefeat = 1050;
constexpr int SummonOnAttack = 1061;
constexpr int SummonSquad = 1077;

// Familiars
constexpr int FamiliarAttackIncrease = 1054;
// These mirror effects such as `AttackSpeedIncrease`, 1002, under numbers of their own, so a check
// for the plain effect does not match the familiar's.
constexpr int FamiliarAttackSpeedIncrease = 1055;
constexpr int FamiliarCriticalIncrease = 1056;
constexpr int FamiliarMultiAttack = 1058;
constexpr int FamiliarFrontShot = 1059;
constexpr int FamiliarDiagonalShot = 1060;
constexpr int AttackHandOver = 1068;

} // namespace Quor::BuffUtility::BuffEffectId

namespace Quor {
namespace BuffEffectId = BuffUtility::BuffEffectId;
}
