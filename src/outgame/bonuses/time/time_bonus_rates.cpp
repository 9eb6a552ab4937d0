/*
 * Gathers what raises the time bonus from the stores and master tables, and works out for how many
 * minutes it may pile up. The constructor takes a snapshot, so a change in the stores needs a new
 * object, while the static methods look their data up at each call. TotalRate joins the two: it
 * adds the snapshot to a rate for the player's present level. The formulas for chapters and levels
 * belong to TimeBonusCount, which is handed the getters for the constants.
 */
#include "outgame/bonuses/time/time_bonus_rates.h"

#include "base/text.h"
#include "framework/extensions/number_extensions.h"
#include "masterdata/queries/agents.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/items.h"
#include "masterdata/queries/rates.h"
#include "masterdata/queries/stages.h"
#include "masterdata/queries/tables.h"
#include "persistence/stores/inventory_stores.h"
#include "persistence/stores/progress_stores.h"
#include "persistence/stores/reply_stores.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/schema/ability_specs.h"
#include "protocol/schema/chapters.h"
#include "protocol/schema/growths.h"
#include "protocol/schema/item_packs.h"
#include "protocol/schema/items.h"
#include "protocol/schema/specs.h"
#include "protocol/schema/veyras.h"
#include "protocol/time_bonus_count.h"
#include "rules/agents/character_utility.h"
#include "rules/queries/player_chapters.h"
#include "rules/queries/skills.h"
#include "rules/queries/texts.h"

namespace Quor {
namespace {

using LocalAppConst::ChapterMode;
using MasterUtility::GetConstFloat;
using MasterUtility::GetConstInt;

int AbilityLevel() {
    const auto ability = CharacterUtility::GetUserAbility(GetConstInt("time_bonus_ability_id"));
    // A player without the ability counts as level 0, which the dialog shows as not available.
    return ability ? static_cast<int>(ability->Level) : 0;
}

float AbilityRate(int level) {
    const auto step = MasterUtility::GetAbilitySpec(GetConstInt("time_bonus_ability_id"), level);
    // The spec keeps its value as text in thousandths, so "150" becomes 0.15. Text that isn't a
    // number adds nothing.
    return ToPerThousand(TryParseFloat(MasterUtility::GetSpec(step.SpecId()).ValueA()).value_or(0));
}

float AgentRate(int veyraId, int grade) {
    return ThousandthRateToFloat(MasterUtility::GetVeyraTimeBonus(veyraId, grade));
}

// Adds up the owned agents, each at its own grade: 20, 20 and 50 thousandths give 0.09. An empty
// roster gives 0.
float RosterRate() {
    float rate = 0;
    for (const auto& agent : GetDataStore<UserVeyrasDataStore>()->List) {
        rate += AgentRate(static_cast<int>(agent->VeyraId), static_cast<int>(agent->Grade));
    }
    return rate;
}

bool IsUnlocked(const MasterData::TimeBonus& row) {
    const int needed = row.UnlockChapterId();
    // The needed id alone tells the mode: from HardChapterId upwards it is a Hard chapter.
    const bool isHard = needed >= LocalAppConst::ChapterId::HardChapterId;
    const auto unlocks = [&](const MasterData::Chapter& chapter) {
        // A later chapter of the same mode unlocks the row too, so one that needs chapter 5 is
        // open once chapter 7 is cleared. The mode has to match, or a Hard chapter, with its
        // higher id, would open the Normal rows.
        return chapter.Id() >= needed && chapter.Mode() == (isHard ? ChapterMode::Hard : ChapterMode::Normal) &&
               ChapterExtensions::IsClear(chapter);
    };
    // Zero or less means that the row has no condition, and the table isn't searched.
    return needed <= 0 || MasterUtility::GetTable<MasterData::Chapters>().First(unlocks).IsValid();
}

} // namespace

// The sum of the counts is the level on display, so 12 Normal and 3 Hard give 15, but the formulas
// get the two apart through won. AbilityLv and IsBattlePass are set before the body, which derives
// rates from them.
TimeBonusRates::TimeBonusRates(int normalQuestClearLv, int hardQuestClearLv)
    : QuestClearLv(normalQuestClearLv + hardQuestClearLv), AbilityLv(AbilityLevel()),
      IsBattlePass(GetDataStore<UserSeasonDataStore>()->IsPurchaseBattlePass()) {
    const TimeBonusCount::ChaptersWon won{.Normal = normalQuestClearLv, .Hard = hardQuestClearLv};
    QuestClearBonusRate = TimeBonusCount::ChapterRate(won, GetConstFloat);
    AbilityLvBonusRate = AbilityRate(AbilityLv);
    VeyraCountBonusRate = RosterRate();
    // Zero without the pass, so TotalRate can add it with no further test.
    BattlePassBonusRate = IsBattlePass ? MasterUtility::GetConstRate("season_time_bonus_exp") : 0;
    AddLimitMinuteTime = TimeBonusCount::AddedMinutes(won, GetConstInt);
    _limitMinutes = TimeBonusCount::LimitMinutes(won, GetConstInt);
}

float TimeBonusRates::GetPlayerLvBounusRate(int itemId) {
    const int level = GetDataStore<UserDataStore>()->Level.Value();
    // The item names its growth table and the level picks the row, so two items can differ at the
    // same level.
    const int growth = MasterUtility::GetGrowth(MasterUtility::GetItem(itemId).QuantityGrowth(), level).Value();
    return TimeBonusCount::LevelRate(growth, GetConstFloat);
}

// The server adds them in the same order, so that both round alike.
float TimeBonusRates::TotalRate(int itemId) const {
    // The battle pass raises experience only. With 0.10 for the level, 0.20 for quests, 0.05 for
    // the ability, 0.09 for agents and 0.25 for the pass, experience gets 0.69; another item with
    // the same level rate gets 0.44.
    return GetPlayerLvBounusRate(itemId) + QuestClearBonusRate + AbilityLvBonusRate + VeyraCountBonusRate +
           (itemId == ExpItemId ? BattlePassBonusRate : 0);
}

std::vector<MasterData::TimeBonus> TimeBonusRates::UnlockedRows() {
    return MasterUtility::GetTable<MasterData::TimeBonuses>().Where(IsUnlocked);
}

int TimeBonusRates::ItemOf(const MasterData::TimeBonus& row) {
    // TargetValue has two meanings: an item's id when IsItem holds, otherwise the group id of a
    // pack.
    if (TimeBonusCount::IsItem(row)) {
        return row.TargetValue();
    }
    return MasterUtility::GetTable<MasterData::ItemPacks>()
        .First(&MasterData::ItemPack::GroupId, row.TargetValue())
        .ItemId();
}

std::string TimeBonusRates::LastWonChapterName(ChapterMode mode) {
    std::string name;
    for (const auto& record : GetDataStore<UserChaptersDataStore>()->List) {
        if (record->Mode == static_cast<int>(mode) && record->WinCount > 0) {
            // There is no early exit: each won record replaces the name, so the result is the last
            // one in the store's order, not the one with the highest id.
            name = ChapterExtensions::GetChapterName(MasterUtility::GetChapter(static_cast<int>(record->ChapterId)));
        }
    }
    return name;
}

std::vector<MasterData::Veyra> TimeBonusRates::Roster() {
    return CharacterUtility::SortVeyraList(MasterUtility::GetTable<MasterData::Veyras>().ToList(),
                                           GetDataStore<UserVeyrasDataStore>()->List);
}

float TimeBonusRates::AgentPercent(int veyraId, int grade) {
    return AsPercent(AgentRate(veyraId, grade));
}

} // namespace Quor
