/*
 * Pays the rewards that pile up with time, in a timed form and an ad form. The timed one takes the
 * minutes since the last receipt, up to a limit; the ad one grants a fixed number of hours and
 * then has to wait. Both hand their minutes to `AwardMinutes`, which turns them into a count for
 * each bonus row, at a rate summed from level, chapters, ability, agents and season pass. Neither
 * form is due until `StartTimeBonus` has set the first receipt time.
 */
#include "base/numeric.h"
#include "base/text.h"
#include "protocol/schema/ability_specs.h"
#include "protocol/schema/items.h"
#include "protocol/schema/specs.h"
#include "protocol/schema/time_bonuses.h"
#include "protocol/schema/veyra_growths.h"
#include "protocol/schema/veyras.h"
#include "protocol/time_bonus_count.h"
#include "server/rules/battle/chapters.h"
#include "server/rules/rewards/bonuses.h"
#include "server/rules/rewards/deeds.h"
#include "server/rules/rewards/season.h"

#include <algorithm>

// The sums follow the estimate of the client's dialog step by step, in single precision, so that both agree.
namespace Quor::LocalServer {
namespace {

using namespace MasterData;
using LocalAppConst::ChapterMode;

constexpr float Thousand = LocalAppConst::ThousandthRate;

// Hands the game data to `TimeBonusCount` as a lookup by key. The lambda holds the player by
// reference and must not outlive it.
auto IntsOf(const Player& player) {
    return [&](const char* key) { return player.Data.Int(key); };
}

auto FloatsOf(const Player& player) {
    return [&](const char* key) { return player.Data.Float(key); };
}

TimeBonusCount::ChaptersWon ChaptersWonBy(const Player& player) {
    const auto count = [&](ChapterMode mode) { return static_cast<int>(ClearedChapters(player, mode).size()); };
    return {.Normal = count(ChapterMode::Normal), .Hard = count(ChapterMode::Hard)};
}

/// Since the last receipt.
int PiledUpMinutes(const Player& player) {
    const int limit = TimeBonusCount::LimitMinutes(ChaptersWonBy(player), IntsOf(player));
    // Only full minutes count, and those beyond the limit are lost: 400 minutes with a limit of
    // 300 give 300. Saturating first keeps a very long absence from overflowing the int.
    return std::min(limit, SaturateToInt((player.Now - ToUnix(player.User.TimeBonusReceivedAt)) / Minute));
}

bool IsUnlocked(const Player& player, const TimeBonus& row) {
    const int needed = row.UnlockChapterId();
    // Hard chapters have the ids from `HardChapterId` up, so a hard id is compared only with
    // cleared hard chapters, and a normal one only with normal chapters.
    const bool isHard = needed >= LocalAppConst::ChapterId::HardChapterId;
    const auto cleared = ClearedChapters(player, isHard ? ChapterMode::Hard : ChapterMode::Normal);
    // A need of 0 or less is met from the start. Otherwise any cleared chapter with that id or a
    // higher one will do, not just the very one.
    return needed <= 0 || std::ranges::any_of(cleared, [&](int chapterId) { return chapterId >= needed; });
}

// The growth group belongs to the item, so one player level can give different rates for different
// items.
float LevelRate(const Player& player, int itemId) {
    const int groupId = player.Data.Get<Items>().Find(itemId).QuantityGrowth();
    const int growth = player.Data.GrowthValue(groupId, static_cast<int>(player.User.Level));
    return TimeBonusCount::LevelRate(growth, FloatsOf(player));
}

float AbilityRate(const Player& player) {
    const int abilityId = player.Data.Int("time_bonus_ability_id");
    const auto ability = FindBy(player.Account.Abilities, &Models::UserAbility::AbilityId, abilityId);
    if (!ability) {
        return 0;
    }
    const auto step = player.Data.Get<AbilitySpecs>().First(
        [&](const auto& row) { return row.AbilityId() == abilityId && row.Level() == ability->Level; });
    // A value that cannot be read as a number adds nothing to the rate, just like an ability that
    // the player lacks.
    return TryParseFloat(player.Data.Get<Specs>().Find(step.SpecId()).ValueA()).value_or(0) / Thousand;
}

// Every agent owned adds the value for its grade: two agents with values of 20 and 30 add 50 /
// `Thousand`.
float AgentRate(const Player& player) {
    float rate = 0;
    for (const auto& veyra : player.Account.Veyras) {
        const int groupId = player.Data.Get<Veyras>().Find(static_cast<int>(veyra->VeyraId)).TimeBonusGradeGrowth();
        const auto step = player.Data.Get<VeyraGrowths>().First(
            [&](const auto& row) { return row.GroupId() == groupId && row.Level() == veyra->Grade; });
        rate += static_cast<float>(step.Value()) / Thousand;
    }
    return rate;
}

// The pass raises only the experience. The player is not const here because `SeasonRecord` may add
// the season's record.
float PassRate(Player& player, int itemId) {
    const auto season = SeasonRecord(player);
    const bool applies = itemId == LocalAppConst::ItemId::Exp && season && season->BattlePassId != 0;
    return applies ? player.Data.Float("season_time_bonus_exp") / Thousand : 0;
}

int EarnedCount(Player& player, const TimeBonus& row, int minutes) {
    const int itemId = row.TargetValue();
    // The parts are added together, not multiplied. Their order matters too, since
    // single-precision sums can differ in the last digits when terms are swapped.
    const float rate = LevelRate(player, itemId) +
                       TimeBonusCount::ChapterRate(ChaptersWonBy(player), FloatsOf(player)) + AbilityRate(player) +
                       AgentRate(player) + PassRate(player, itemId);
    return TimeBonusCount::Earned(row, minutes, rate);
}

void AwardMinutes(Player& player, int minutes) {
    CountDeed(player, Deed::TakeTimeBonus);
    // Everything is counted before anything is given, since the experience may raise the level and so the rates.
    std::vector<std::pair<TimeBonus, int>> earned;
    for (const TimeBonus& row : player.Data.Get<TimeBonuses>()) {
        // A locked row stays in the list with a count of 0.
        earned.emplace_back(row, IsUnlocked(player, row) ? EarnedCount(player, row, minutes) : 0);
    }
    for (const auto& [row, count] : earned) {
        // An item is awarded in one sum, but a pack is opened once for each count, so a count of 3
        // makes three separate awards.
        if (TimeBonusCount::IsItem(row)) {
            player.Award(row.TargetValue(), count);
            continue;
        }
        for (int pack = 0; pack < count; ++pack) {
            player.AwardPack(row.TargetValue());
        }
    }
}

} // namespace

void StartTimeBonus(Player& player) {
    // Sets the time only once. A later call must not reset it, or the minutes piled up since would
    // be lost.
    if (!player.User.TimeBonusReceivedAt && IsCleared(player, player.Data.Int("time_bonus_unlock_chapter_id"))) {
        player.User.TimeBonusReceivedAt = ToDate(player.Now);
    }
}

bool IsTimeBonusDue(const Player& player) {
    // The time is tested first, as there is nothing to count from before the bonus has started.
    return player.User.TimeBonusReceivedAt && PiledUpMinutes(player) >= player.Data.Int("time_bonus_require_interval");
}

bool IsAdTimeBonusDue(const Player& player) {
    // Here the receipt time only shows that the bonus has started; the wait itself is kept in
    // `TimeBonusAdRecoveredAt`.
    return player.User.TimeBonusReceivedAt && player.Now >= ToUnix(player.User.TimeBonusAdRecoveredAt);
}

void AwardTimeBonus(Player& player) {
    Require(IsTimeBonusDue(player), Code::CantReceiveTimeBonus);
    // The minutes must be read before the receipt time moves to now, which sets them back to 0.
    AwardMinutes(player, PiledUpMinutes(player));
    player.User.TimeBonusReceivedAt = ToDate(player.Now);
}

void AwardAdTimeBonus(Player& player) {
    Require(IsAdTimeBonusDue(player), Code::TimeBonusAdCountShorten);
    // The hours are fixed and the receipt time is left alone, so the ad takes nothing from the
    // minutes piled up for the timed bonus.
    AwardMinutes(player, player.Data.Int("time_bonus_ad_hours") * TimeBonusCount::MinutesInHour);
    player.User.TimeBonusAdRecoveredAt = ToDate(player.Now + player.Data.Int("time_bonus_ad_interval") * Hour);
}

} // namespace Quor::LocalServer
