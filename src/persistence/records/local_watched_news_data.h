#pragma once

#include "base/record.h"
#include "base/shared.h"
#include "engine/async/task.h"

#include <set>

namespace Quor {

/// Which news the player has seen, for the badge on the news button. Copies of one record share its sets.
class LocalWatchedNewsData {
public:
    static constexpr int UnexpectedNewsId = -1;

    static LocalWatchedNewsData LoadWatchedNewsData();
    /// Counts all current news as seen.
    void SaveWatchedNewsData();
    static void DeleteResumeData();

    /// Fetches the news page and notes the news that it links. A page that cannot be had brings nothing new, and gives
    /// false.
    Task<bool> CheckCurrentNewsId(std::string url) const;
    /// A link's id is its first number that follows a slash.
    void ReadNewsPage(std::string_view html);
    bool IsWatchedAllNews() const;

    static int TryParseOfNewsId(std::string_view text);

private:
    Shared<std::set<int>> _watchedNewsIds = MakeShared<std::set<int>>();
    Shared<std::set<int>> _currentNewsIds = MakeShared<std::set<int>>();

public:
    RECORD(_watchedNewsIds, _currentNewsIds)
};

} // namespace Quor
