#pragma once

#include <string_view>

/// The codes by which character rows steer the AI, and the names that its animators must use.
namespace Quor::AIUnitConst {

enum class MoveType { Path = 0, Jump = 1, Warp = 2, Stay = 3, Dive = 4, Reflect = 5 };

enum class MovePattern { Approach = 0, Leave = 1, Random = 2, Beside = 3, FamiliarBeside = 4 };

enum class Motion {
    Idle,
    MoveStart,
    MoveEnd,
    Attack,
    Charge,
    HideStart,
    HideEnd,
    ShowStart,
    ShowEnd,
    Damage,
    Dead,
    AfterAttack,
};

/// The variants of a shielded unit's damage motion: it keeps the shield, or loses it.
enum class AnimatorShieldType { Equip = 0, Lose = 1 };

/// How many variants the attack, charge and after-attack motions have.
constexpr int AttackAnimationMaxPattern = 5;

// States. Those of a unit that still has its shield carry the prefix, except for hiding and showing.
constexpr std::string_view ShieldPrefix = "Shield";
constexpr std::string_view StayState = "StayState";
constexpr std::string_view MoveState = "MoveState";
constexpr std::string_view AttackStateFormat = "AttackState{0}";
constexpr std::string_view AfterAttackStateFormat = "AttackState{0}_1";
constexpr std::string_view ChargeStateFormat = "ChargeState{0}";
constexpr std::string_view HideState = "HideState";
constexpr std::string_view ShowState = "ShowState";
constexpr std::string_view DamageState = "DamageState";
constexpr std::string_view DeadState = "DeadState";

// Flags.
constexpr std::string_view IsMove = "IsMove";
constexpr std::string_view IsHide = "IsHide";
constexpr std::string_view IsShield = "IsShield";
constexpr std::string_view IsShow = "IsShow";
constexpr std::string_view IsDead = "Dead";
constexpr std::string_view IsEndAttack = "IsEndAttack";

// The triggers of an agent's controller, which clones use.
constexpr std::string_view DeathTrigger = "Death";
constexpr std::string_view AttackTrigger = "Attack";

} // namespace Quor::AIUnitConst
