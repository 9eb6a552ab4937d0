#pragma once

#include "protocol/wire/result_code.h"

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

/// Whether a battle's end that was refused may still be accepted later. Only a verdict on the battle itself is the last
/// word.
constexpr bool MayEndLater(int resultCode) {
    using Code = Server::AppResultCode;
    const bool isAboutBattle = resultCode >= Code::InvalidBattleTransactionId && resultCode <= Code::CantRebirth;
    return !isAboutBattle && resultCode != Code::UserTransactionNotFound && resultCode != Code::InvalidUserTransaction;
}

} // namespace Quor
