/*
 * Works out whether the news page links anything that the player has not seen. CheckCurrentNewsId
 * fetches the page, ReadNewsPage collects the ids from its anchor tags into the current set, and
 * IsWatchedAllNews compares that set with the watched one. SaveWatchedNewsData merges whatever the
 * current set holds into the watched set and stores both, so it belongs after a finished check.
 */
#include "persistence/records/local_watched_news_data.h"

#include "base/text.h"
#include "persistence/quor_save_utility.h"
#include "platform/http/http.h"

#include <algorithm>
#include <cctype>

namespace Quor {
namespace {

constexpr std::string_view AnchorStart = "<a";
constexpr std::string_view Digits = "0123456789";
constexpr auto None = std::string_view::npos;

// Takes unsigned char because std::isalnum is undefined for negative values, which a plain char
// outside ASCII may have.
bool IsWordCharacter(unsigned char letter) {
    return std::isalnum(letter) != 0 || letter == '_';
}

// Scanned by hand: the standard regular expressions recurse per character, and a long tag would overflow the stack.
std::vector<std::string_view> AnchorTags(std::string_view html) {
    std::vector<std::string_view> tags;
    for (auto start = html.find(AnchorStart); start != None; start = html.find(AnchorStart)) {
        html.remove_prefix(start + AnchorStart.size());
        // Passes over longer tag names such as abbr, and an opening cut off at the end of the
        // text.
        if (html.empty() || IsWordCharacter(html.front())) {
            continue;
        }
        const auto end = html.find('>');
        if (end == None) {
            break;
        }
        tags.push_back(html.substr(0, end));
        html.remove_prefix(end);
    }
    return tags;
}

std::string_view FirstNumberAfterSlash(std::string_view tag) {
    // In /news/42 the first slash is followed by a letter and gives no digits; the second gives
    // 42.
    for (auto slash = tag.find('/'); slash != None; slash = tag.find('/')) {
        tag.remove_prefix(slash + 1);
        if (const auto number = tag.substr(0, tag.find_first_not_of(Digits)); !number.empty()) {
            return number;
        }
    }
    return {};
}

// The record comes by value so that it outlives the wait. Its sets are shared, so the caller's
// record still receives the ids.
Task<bool> FillFromPage(LocalWatchedNewsData record, std::string url) {
    const Http::Response page = co_await Http::Get(url);
    record.ReadNewsPage(page.Failed() ? std::string_view() : page.Body);
    co_return !page.Failed();
}

} // namespace

LocalWatchedNewsData LocalWatchedNewsData::LoadWatchedNewsData() {
    return QuorSaveUtility::LoadOrDefault<LocalWatchedNewsData>(SaveKeys::WatchedNews);
}

void LocalWatchedNewsData::SaveWatchedNewsData() {
    _watchedNewsIds->insert(_currentNewsIds->begin(), _currentNewsIds->end());
    QuorSaveUtility::Save(SaveKeys::WatchedNews, *this);
}

void LocalWatchedNewsData::DeleteResumeData() {
    QuorSaveUtility::Delete(SaveKeys::WatchedNews);
}

Task<bool> LocalWatchedNewsData::CheckCurrentNewsId(std::string url) const {
    return FillFromPage(*this, std::move(url));
}

void LocalWatchedNewsData::ReadNewsPage(std::string_view html) {
    _currentNewsIds->clear();
    const auto tags = AnchorTags(html);
    // Without tags, as after a failed fetch, current becomes equal to watched, so IsWatchedAllNews
    // holds.
    if (tags.empty()) {
        *_currentNewsIds = *_watchedNewsIds;
    }
    for (const std::string_view tag : tags) {
        if (const int id = TryParseOfNewsId(FirstNumberAfterSlash(tag)); id != UnexpectedNewsId) {
            _currentNewsIds->insert(id);
        }
    }
}

bool LocalWatchedNewsData::IsWatchedAllNews() const {
    // The algorithm needs both ranges sorted, which std::set ensures. An empty current set counts
    // as all watched.
    return std::ranges::includes(*_watchedNewsIds, *_currentNewsIds);
}

int LocalWatchedNewsData::TryParseOfNewsId(std::string_view text) {
    return TryParseInt(text).value_or(UnexpectedNewsId);
}

} // namespace Quor
