#pragma once

#include "protocol/local_app_const.h"
#include "protocol/schema/fwd.h"

#include <string>
#include <vector>

namespace Quor {

/// What raises the time bonus, as of the moment of construction. Rates are fractions: 0.25 is a quarter more.
struct TimeBonusRates {
    static constexpr int ExpItemId = LocalAppConst::ItemId::Exp;
    static constexpr int CoinItemId = LocalAppConst::ItemId::FreeGold;
    static constexpr int CharacterPowerUpItemId = 98001;
    static constexpr int WeaponPowerUpItemId = 90004;

    TimeBonusRates() = default;
    TimeBonusRates(int normalQuestClearLv, int hardQuestClearLv);

    /// For how long the bonus piles up.
    int LimitMinutes() const { return _limitMinutes; }
    /// This one follows the player's present level.
    static float GetPlayerLvBounusRate(int itemId);
    float TotalRate(int itemId) const;

    /// The rows that the player's chapters have unlocked.
    static std::vector<MasterData::TimeBonus> UnlockedRows();
    /// The item that stands for a row: its own, or the first of its pack.
    static int ItemOf(const MasterData::TimeBonus& row);
    /// Empty when none has been won.
    static std::string LastWonChapterName(LocalAppConst::ChapterMode mode);
    /// All agents, the owned ones first.
    static std::vector<MasterData::Veyra> Roster();
    static float AgentPercent(int veyraId, int grade);

    int QuestClearLv = 0;
    int AbilityLv = 0;
    bool IsBattlePass = false;
    float QuestClearBonusRate = 0;
    float AbilityLvBonusRate = 0;
    float VeyraCountBonusRate = 0;
    float BattlePassBonusRate = 0;
    int AddLimitMinuteTime = 0;

private:
    int _limitMinutes = 0;
};

constexpr float AsPercent(float rate) {
    return rate * LocalAppConst::HundredRate;
}

} // namespace Quor
