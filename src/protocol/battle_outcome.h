#pragma once

// How the server judges a battle.

namespace Quor {

/// The values of "battle_state".
enum class APIBattleState { Any = 0, Starting = 1, Win = 2, Lose = 3, Retreat = 4, Error = 99 };

/// The values of "clear_rank" and "best_rank". Higher is better.
namespace ClearRank {
constexpr int NoRank = 0;
constexpr int RankD = 4;
constexpr int RankC = 5;
constexpr int RankB = 6;
constexpr int RankA = 7;
constexpr int RankS = 8;
} // namespace ClearRank

} // namespace Quor
