#pragma once

#include "protocol/character_const.h"

#include <string_view>

/// The motions of the AI's units, and the names that their animators must use.
namespace Quor::AIUnitConst {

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
