#pragma once

#include "base/record.h"
#include "base/shared_list.h"
#include "engine/async/task.h"

namespace Quor {

/// Which news the player has seen, for the badge on the news button. Copies of one record share its lists.
class LocalWatchedNewsData {
public:
    static constexpr int UnexpectedNewsId = -1;

    static LocalWatchedNewsData LoadWatchedNewsData();
    /// Counts all current news as seen.
    void SaveWatchedNewsData();
    static void DeleteResumeData();

    /// Fetches the news page and notes the news that it links. A page that cannot be had brings nothing new.
    Task<> CheckCurrentNewsId(std::string url) const;
    /// A link's id is its first number that follows a slash.
    void ReadNewsPage(std::string_view html);
    bool IsWatchedAllNews() const;

    static int TryParseOfNewsId(std::string_view text);

private:
    SharedList<int> _watchedNewsIds = SharedList<int>::Empty();
    SharedList<int> _currentNewsIds = SharedList<int>::Empty();

public:
    RECORD(_watchedNewsIds, _currentNewsIds)
};

} // namespace Quor
