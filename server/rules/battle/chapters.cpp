/*
 * Decides which chapters a player may enter, charges for entry and records how each went. A
 * chapter is open when it has a record: `OpenChapters` creates records on the strength of earlier
 * wins, `EnterChapter` refuses a chapter that still has none, and `RecordWin` raises the win count
 * and then opens what follows. Ordinary and event chapters are kept in two lists of the account,
 * which `VisitRecord` searches as one. Event quests also count challenges, and `EventQuestRecord`
 * renews those counts when a new day begins.
 */
#include "server/rules/battle/chapters.h"

#include "protocol/event_challenges.h"
#include "protocol/schema/chapters.h"
#include "protocol/schema/event_quest_levels.h"
#include "protocol/schema/event_quests.h"
#include "server/rules/player/new_account.h"
#include "server/rules/rewards/bonuses.h"
#include "server/rules/rewards/deeds.h"
#include "server/rules/tables/campaigns.h"

#include <algorithm>

namespace Quor::LocalServer {
namespace {

using LocalAppConst::ChapterMode;
using LocalAppConst::On;
using Models::UserChapter;
using Models::UserEventChapter;

/// The `Cycle` of a quest whose challenges last for its whole term instead of coming back daily.
constexpr int OncePerTerm = 1;

/// Ordinary and event chapters have records of different types with the same members. False when there is none.
template <class Visit>
bool VisitRecord(const Player& player, int chapterId, Visit visit) {
    // The visitor may change the record, and its answer is passed on, so false can also come from
    // the visitor.
    if (const auto record = FindBy(player.Account.Chapters, &UserChapter::ChapterId, chapterId)) {
        return visit(*record);
    }
    const auto record = FindBy(player.Account.EventChapters, &UserEventChapter::ChapterId, chapterId);
    return record && visit(*record);
}

bool IsTutorial(const Player& player, std::int64_t chapterId) {
    return chapterId == player.Data.Int("tutorial_chapter_id");
}

bool IsUnlocked(const Player& player, const MasterData::Chapter& chapter) {
    const bool needsHiddenBoss = chapter.UnlockKillHiddenBoss() == On;
    const auto isDone = [&](const auto& record) {
        return record.WinCount > 0 && (!needsHiddenBoss || record.IsKillHiddenBoss == On);
    };
    // Each listed chapter must be won, with its hidden boss beaten if that is asked for. A chapter
    // that lists none is open from the start, as `all_of` holds for an empty list.
    return std::ranges::all_of(ParseIds(chapter.UnlockChapterId()),
                               [&](int earlierId) { return VisitRecord(player, earlierId, isDone); });
}

/// The empty row for a chapter that belongs to no event quest.
MasterData::EventQuest QuestOf(const GameData& data, int chapterId) {
    const auto level =
        data.Get<MasterData::EventQuestLevels>().First(&MasterData::EventQuestLevel::ChapterId, chapterId);
    return data.Get<MasterData::EventQuests>().Find(level.EventQuestId());
}

// A chapter of another mode that has no quest gets no record, so `EnterChapter` refuses it.
void Open(Player& player, const MasterData::Chapter& chapter) {
    const auto mode = chapter.Mode();
    if (mode == ChapterMode::Normal || mode == ChapterMode::Hard) {
        player.FindOrAdd(player.Account.Chapters, &UserChapter::ChapterId, chapter.Id())->Mode = static_cast<int>(mode);
    } else if (const auto quest = QuestOf(player.Data, chapter.Id()); quest.IsValid()) {
        player.FindOrAdd(player.Account.EventChapters, &UserEventChapter::ChapterId, chapter.Id())->EventQuestId =
            quest.Id();
    }
}

void UseChallenge(Player& player, const MasterData::EventQuest& quest) {
    Require(player.IsOpen(quest), Code::EventNotOpen);
    // Fetched before the check because this resets the counts of an earlier day; otherwise
    // yesterday's challenges could block today's.
    const auto record = EventQuestRecord(player, quest);
    Require(EventChallenges(*FromRow<Models::EventQuest>(quest), record).CanPlay(), Code::ChapterCannotPlay);
    ++record->ChallengeCount;
    ++record->TotalChallengeCount;
    CountDeed(player, Deed::EnterEventQuest, 1, quest.EventManagementId());
}

int ActionPointPrice(const Player& player, const MasterData::Chapter& chapter, const MasterData::EventQuest& quest) {
    auto target = chapter.Mode() == ChapterMode::Normal ? TargetQuestType::NQ : TargetQuestType::HQ;
    // A quest overrides the mode, and an event id of 0 marks it as daily. Without a quest, any
    // mode but Normal is priced as HQ.
    if (quest.IsValid()) {
        target = quest.EventManagementId() == 0 ? TargetQuestType::DailyEvent : TargetQuestType::LimitedEvent;
    }
    return Discounted(player, chapter.RequireAp(), CampaignType::AP, target, quest.EventManagementId());
}

// A better rank brings its own time and hits, even if the hits are more. At an equal rank each
// keeps its lowest: 80 with 5 hits, then 90 with 2, leave 80 and 2, a pair that no single battle
// had. A lower rank changes neither, yet it can still set the marks for a perfect run and the
// hidden boss, which are never cleared here.
template <class ChapterRecord>
void KeepBest(ChapterRecord& record, const Models::BattleLog& log, int rank) {
    if (rank > record.BestRank) {
        record.BestRank = rank;
        record.BestTime = log.ClearTime;
        record.BestEnemyHitCount = log.EnemyHitCount;
    } else if (rank == record.BestRank) {
        record.BestTime = std::min(record.BestTime, log.ClearTime);
        record.BestEnemyHitCount = std::min(record.BestEnemyHitCount, log.EnemyHitCount);
    }
    record.SRankCount += rank == ClearRank::RankS;
    record.IsPerfect |= log.EnemyHitCount == 0;
    record.IsKillHiddenBoss |= log.IsKillHiddenBoss == On;
}

} // namespace

void OpenChapters(Player& player) {
    for (const auto& chapter : player.Data.Get<MasterData::Chapters>()) {
        // One pass is enough: unlocking asks for wins, and a record made here has none yet. The
        // tutorial is left to `EnterChapter`.
        if (IsUnlocked(player, chapter) && !IsTutorial(player, chapter.Id())) {
            Open(player, chapter);
        }
    }
}

Shared<UserChapter> CurrentChapter(const Player& player, ChapterMode mode) {
    const auto order = [&](const Shared<UserChapter>& record) {
        // The tutorial sorts below the others whatever its id, so it is chosen only when nothing
        // else of the mode is open. Among the rest the highest id wins.
        return IsTutorial(player, record->ChapterId) ? 0 : record->ChapterId;
    };
    const auto open =
        player.Account.Chapters.Where([&](const auto& record) { return record->Mode == static_cast<int>(mode); });
    return open.empty() ? nullptr : std::ranges::max(open.View(), {}, order);
}

int EventOf(const GameData& data, int chapterId) {
    // Also 0 for a daily quest, so 0 does not prove that the chapter has no quest.
    return QuestOf(data, chapterId).EventManagementId();
}

bool IsCleared(const Player& player, int chapterId) {
    return VisitRecord(player, chapterId, [](const auto& record) { return record.WinCount > 0; });
}

bool WasTried(const Player& player, int chapterId) {
    return VisitRecord(player, chapterId, [](const auto& record) { return record.ChallengeCount > 0; });
}

std::vector<int> ClearedChapters(const Player& player, ChapterMode mode) {
    std::vector<int> ids;
    for (const auto& record : player.Account.Chapters) {
        if (record->Mode == static_cast<int>(mode) && record->WinCount > 0 && !IsTutorial(player, record->ChapterId)) {
            ids.push_back(static_cast<int>(record->ChapterId));
        }
    }
    return ids;
}

void EnterChapter(Player& player, const MasterData::Chapter& chapter) {
    OpenChapters(player);
    if (IsTutorial(player, chapter.Id())) {
        Require(player.User.TutorialState != TutorialEnd, Code::ChapterCannotPlay);
        Open(player, chapter);
    }
    // The visitor returns true, so false means that there is no record. The attempt is counted
    // before the challenge and the points are taken, and a refusal further down undoes it.
    const bool isOpen = VisitRecord(player, chapter.Id(), [&](auto& record) {
        ++record.ChallengeCount;
        record.LastChallengeAt = ToDate(player.Now);
        return true;
    });
    Require(isOpen, Code::ChapterCannotPlay);

    const auto quest = QuestOf(player.Data, chapter.Id());
    if (quest.IsValid()) {
        UseChallenge(player, quest);
    }
    player.SpendActionPoints(ActionPointPrice(player, chapter, quest));
}

void RecordDefeat(Player& player, int chapterId, int stagesCleared) {
    VisitRecord(player, chapterId, [&](auto& record) {
        record.BestStageNumber = std::max<std::int64_t>(record.BestStageNumber, stagesCleared);
        return true;
    });
}

bool RecordWin(Player& player, int chapterId, int stagesCleared, const Models::BattleLog& log, int clearRank) {
    const bool isFirst = VisitRecord(player, chapterId, [&](auto& record) {
        record.BestStageNumber = stagesCleared;
        KeepBest(record, log, clearRank);
        // `OpenChapters` has to run after this, as it looks for a win count above 0.
        return ++record.WinCount == 1;
    });
    OpenChapters(player);
    StartTimeBonus(player);
    return isFirst;
}

Shared<Models::UserEventQuest> EventQuestRecord(Player& player, const MasterData::EventQuest& quest) {
    const auto record = player.FindOrAdd(player.Account.EventQuests, &Models::UserEventQuest::EventQuestId, quest.Id());
    if (record->Round >= player.Account.DayStart) { // Of the day to which the counts belong.
        return record;
    }
    record->Round = player.Account.DayStart;
    record->TodayChallengeCountAdRecovery = 0;
    // A quest of this cycle keeps its counts overnight: 3 challenges used yesterday are still used
    // today, while for other quests they return to 0. `TotalChallengeCount` is left alone in both
    // cases.
    if (quest.Cycle() != OncePerTerm) {
        record->ChallengeCount = 0;
        record->ChallengeCountRecovery = 0;
        record->ChallengeCountAdRecovery = 0;
    }
    return record;
}

} // namespace Quor::LocalServer
