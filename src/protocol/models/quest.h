#pragma once

#include "protocol/models/api_model.h"

namespace Quor::Server::Models {

/// The player's wins and records in one chapter.
struct UserChapter : ApiModel {
    std::int64_t Id = 0;
    std::int64_t UserId = 0;
    std::int64_t ChapterId = 0;
    int Mode = 0; ///< 0 normal, 1 hard.
    std::int64_t BestStageNumber = 0;
    std::int64_t WinCount = 0;
    std::int64_t ChallengeCount = 0;
    std::optional<DateTime> LastChallengeAt;
    int IsPerfect = 0;
    int IsKillHiddenBoss = 0;
    int BestTime = 0; ///< Milliseconds.
    int BestRank = 0;
    int SRankCount = 0;
    int BestEnemyHitCount = 0;
    RECORD(Id, UserId, ChapterId, Mode, BestStageNumber, WinCount, ChallengeCount, LastChallengeAt, IsPerfect,
           IsKillHiddenBoss, BestTime, BestRank, SRankCount, BestEnemyHitCount)
};

/// The reply of /quest/get_chapter_list.
struct GetChapterListResponse : ApiModel {
    SharedList<Shared<UserChapter>> UserChapters;
    RECORD(UserChapters)
};

} // namespace Quor::Server::Models
