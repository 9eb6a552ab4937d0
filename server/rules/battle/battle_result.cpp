/*
 * Turns the client's report of a finished battle into an outcome and pays for it. `SettleBattle`
 * refuses negative counts and times, then derives the state, the rank and the cleared stages, on
 * which the payments rest. Awards gather in the player until `TakeAwards` moves them into the
 * battle, once as loot and once as rank rewards, so the order of the steps decides in which list a
 * reward appears. Experience, season points and deeds follow when both lists are closed.
 */
#include "server/rules/battle/battle_result.h"

#include "protocol/battle_rewards.h"
#include "protocol/schema/chapter_clear_rewards.h"
#include "protocol/schema/chapters.h"
#include "protocol/schema/clear_rank_infos.h"
#include "protocol/schema/roulettes.h"
#include "protocol/schema/stages.h"
#include "server/rules/battle/battle_plan.h"
#include "server/rules/battle/chapters.h"
#include "server/rules/rewards/deeds.h"
#include "server/rules/rewards/season.h"

#include <algorithm>

namespace Quor::LocalServer {
namespace {

using namespace MasterData;
using LocalAppConst::ItemId;
using LocalAppConst::ThousandthRate;

int PlannedEnemies(const Battle& battle, int throughStage) {
    int count = 0;
    for (const auto& stage : battle.Stages) {
        count += stage->StageNumber <= throughStage ? stage->StageEnemyCount : 0;
    }
    return count;
}

/// The client counts a stage's gold when its last enemy falls, which may be before a retreat or a fall.
int StagesCleared(const Battle& battle, const BattleEnd& end, bool isWin) {
    // The stage reached counts as cleared once all enemies planned up to it have fallen. With 5
    // and 7 planned and an end in stage 2, 12 kills clear two stages and 11 clear one. A win needs
    // no such count.
    const bool isRoomClear = end.Log.DefeatEnemyCount >= PlannedEnemies(battle, end.StageNumber);
    return isWin || isRoomClear ? end.StageNumber : end.StageNumber - 1;
}

int RankOf(const ClearRankInfo& limits, int clearTime) {
    // Without a row of limits, or with a time from `ResumeTime` on, the rank is D. Otherwise a
    // time equal to a limit still earns its rank: with limits of 60, 90 and 120, a time of 60
    // gives S, 61 gives A and 121 gives C.
    if (!limits.IsValid() || clearTime >= LocalAppConst::ResumeTime) {
        return ClearRank::RankD;
    }
    if (clearTime <= limits.ConditionsS()) {
        return ClearRank::RankS;
    }
    if (clearTime <= limits.ConditionsA()) {
        return ClearRank::RankA;
    }
    return clearTime <= limits.ConditionsB() ? ClearRank::RankB : ClearRank::RankC;
}

void AwardDrops(Player& player, const Battle& battle, const Chapter& chapter, int stagesCleared) {
    const bool grows = chapter.IsQuantityGrowth() == LocalAppConst::On;
    const int level = static_cast<int>(player.User.Level);
    for (const auto& [itemId, dropped] : BattleRewards::DropsOfStages(battle.Drops, stagesCleared)) {
        // Growth applies to the total, as on the client's gold counter; and that counter knows no bonus.
        const int count = grows ? player.Data.Grown(itemId, dropped, level) : dropped;
        const bool isGold = itemId == ItemId::FreeGold;
        // The division drops fractions: at a bonus of 150 per mille, 7 pieces become 8, while 3
        // stay 3.
        player.Award(itemId, isGold ? count : count + count * battle.DropBonus / ThousandthRate);
    }
}

/// The client takes the crystals that are listed for all there were, but adds gold and coins itself.
void ListVisitorsPrizes(Player& player, const Battle& battle) {
    const auto list = [&](const SharedList<int>& prizes, int spins) {
        // Prizes that were drawn but whose spin was not paid stay off the list. More paid spins
        // than drawn prizes make `at` throw.
        for (int spin = 0; spin < spins; ++spin) {
            const Roulette prize = player.Data.Get<Roulettes>().Find(prizes.at(spin));
            const int gift = prize.Gift();
            if (prize.GiftType() != LocalAppConst::GiftType::Item) {
                continue;
            }
            if (gift == ItemId::Crystal || gift == ItemId::FreeCrystal) {
                player.ListAward(gift, prize.GiftValue());
            } else if (gift == ItemId::RouletteItemId) {
                player.ListAward(gift, 0);
            }
        }
    };
    for (std::size_t index = 0; index < battle.Ledgers.size(); ++index) {
        list(battle.Stages[index]->WaveRouletteIds, battle.Ledgers[index].WaveSpinsPaid);
        list(battle.Stages[index]->StageRouletteIds, battle.Ledgers[index].StageSpinsPaid);
    }
}

void AwardFirstClear(Player& player, int chapterId) {
    for (const auto& reward : player.Data.Get<ChapterClearRewards>().Where(&ChapterClearReward::ChapterId, chapterId)) {
        // A row that is not open now is lost to the player, since only the first win leads here.
        if (player.IsOpen(reward)) {
            player.Award(reward.RewardItemId1(), reward.RewardItemQuantity1());
            player.Award(reward.RewardItemId2(), reward.RewardItemQuantity2());
            player.Award(reward.RewardItemId3(), reward.RewardItemQuantity3());
            player.AwardPack(reward.ItemPackGroupId());
        }
    }
}

// Paid for each win with rank S, not just the first. The row that sets the time limits also holds
// these rewards.
void AwardTopRank(Player& player, const ClearRankInfo& rewards) {
    player.Award(rewards.RewardItemId1(), rewards.RewardItemQuantity1());
    player.Award(rewards.RewardItemId2(), rewards.RewardItemQuantity2());
    player.Award(rewards.RewardItemId3(), rewards.RewardItemQuantity3());
    player.Award(rewards.RewardItemId4(), rewards.RewardItemQuantity4());
}

void GiveExperience(Player& player, int chapterId, int stagesCleared) {
    for (const Stage& stage : StagesOf(player.Data, chapterId)) {
        // No win is needed: a fall in stage 3 with enemies left still earns the experience of
        // stages 1 and 2.
        if (stage.StageNumber() <= stagesCleared) {
            player.Give(ItemId::Exp, stage.Exp());
        }
    }
}

APIBattleState Judge(const Battle& battle, const BattleEnd& end) {
    // Asked first, so leaving the last stage with health left is still no win.
    if (end.IsRetreat) {
        return APIBattleState::Retreat;
    }
    return end.StageNumber == battle.Stages.Count() && end.Log.Hp > 0 ? APIBattleState::Win : APIBattleState::Lose;
}

void CountDeeds(Player& player, int chapterId, APIBattleState state, int monsters) {
    const int eventId = EventOf(player.Data, chapterId);
    // A win counts as all three deeds, a defeat as the first two, and a retreat only for its
    // kills.
    CountDeed(player, Deed::DefeatMonster, monsters, eventId);
    if (state != APIBattleState::Retreat) {
        CountDeed(player, Deed::FinishBattle, 1, eventId);
    }
    if (state == APIBattleState::Win) {
        CountDeed(player, Deed::WinBattle, 1, eventId);
    }
}

} // namespace

void SettleBattle(Player& player, Battle& battle, const BattleEnd& end) {
    const Models::BattleLog& log = end.Log;
    Require(log.DefeatEnemyCount >= 0 && log.ClearTime >= 0 && log.EnemyHitCount >= 0, Code::InvalidBattleLog);

    const Chapter chapter = player.Data.Get<Chapters>().Find(battle.ChapterId);
    const ClearRankInfo rankInfo = player.Data.Get<ClearRankInfos>().Find(chapter.ClearRankInfoId());
    const APIBattleState state = Judge(battle, end);
    const bool isWin = state == APIBattleState::Win;
    const int rank = isWin ? RankOf(rankInfo, log.ClearTime) : ClearRank::RankD;
    const int stagesCleared = StagesCleared(battle, end, isWin);
    battle.State = static_cast<int>(state);
    battle.ClearRank = rank;

    // The rarest first, since the result shows only so many rows at once.
    ListVisitorsPrizes(player, battle);
    if (!isWin) {
        // A player can fall although the last stage's enemies are all defeated. With 3 stages,
        // drops and experience are then paid for 3, but the record gets 2, so that it does not
        // show a full run.
        RecordDefeat(player, battle.ChapterId, std::min(stagesCleared, battle.Stages.Count() - 1));
    } else if (RecordWin(player, battle.ChapterId, stagesCleared, log, rank)) {
        AwardFirstClear(player, battle.ChapterId);
    }
    AwardDrops(player, battle, chapter, stagesCleared);
    battle.Loot = player.TakeAwards();

    if (rank == ClearRank::RankS) {
        AwardTopRank(player, rankInfo);
    }
    battle.RankRewards = player.TakeAwards();

    // Last, because the client scaled its gold by the level that the player had during the battle.
    GiveExperience(player, battle.ChapterId, stagesCleared);
    // Kills beyond the plan do not count: 40 reported against 25 planned up to the stage reached
    // give 25.
    const int monsters = std::min(log.DefeatEnemyCount, PlannedEnemies(battle, end.StageNumber));
    AddSeasonPoints(player, monsters);
    CountDeeds(player, battle.ChapterId, state, monsters);
}

} // namespace Quor::LocalServer
