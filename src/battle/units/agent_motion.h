#pragma once

#include <string_view>

/// The names that every animator controller of an agent has.
namespace Quor::AgentMotion {

// States
constexpr std::string_view Idle = "Idle";
constexpr std::string_view Attack = "Attack";
constexpr std::string_view Melee = "Melee";
constexpr std::string_view Dead = "Dead";

// Parameters
constexpr std::string_view IsMove = "IsMove";
constexpr std::string_view AttackTrigger = "Attack";
constexpr std::string_view DeathTrigger = "Death";
constexpr std::string_view AttackSpeed = "AttackSpeed";
constexpr std::string_view MeleeSpeed = "MeleeSpeed";

// Events
constexpr std::string_view EventFootStep = "FootStep";
constexpr std::string_view EventPlayEffect = "PlayEffect";
constexpr std::string_view EventAttack = "Attack";

} // namespace Quor::AgentMotion
