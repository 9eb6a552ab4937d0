#pragma once

#include <cstdint>

namespace Quor::LocalServer {

class Player;

/// The values of a mission's `TargetType` that are counted as they happen. A mission with a `TargetValueB` counts only
/// the deeds of that subject.
enum class Deed {
    LogIn = 10,
    TakeLoginBonus = 11,
    TakeTimeBonus = 12,
    RefillEnergy = 13,
    EarnSeasonPoints = 14,

    // The subject of these is the quest's event, if it has one.
    FinishBattle = 20,
    WinBattle = 21,
    DefeatMonster = 22,
    EnterEventQuest = 23,

    // The item.
    CollectItem = 30,
    SpendItem = 31,
    // The type of the shop.
    TakePack = 32,
    OpenTreasureBox = 33,

    WearGear = 40,
    LevelUpGear = 41,
    Synthesize = 42,
    GradeUpAgent = 43,
    RaiseAbility = 44,
};

/// Advances every running mission that asks for it.
void CountDeed(Player& player, Deed deed, std::int64_t times = 1, int subject = 0);

} // namespace Quor::LocalServer
