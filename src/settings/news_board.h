#pragma once

#include "engine/engine.h"
#include "persistence/records/local_watched_news_data.h"

namespace Quor {

/// The news page and its badge, as the title and the home tab both offer them.
class NewsBoard final : public Object {
public:
    NewsBoard(std::string address, std::string titleKey);

    /// Fetches the page to see whether it links news that the player has not opened.
    Task<> SetUpWatchedNewsDataAsync();
    const ReadOnlyProperty<bool>& IsNewsBatch() const { return _isNewsBatch; }

    /// The news count as seen as soon as the page opens.
    Task<> ShowNewsDialog();

private:
    std::string GetNewsURL() const;

    std::string _address;
    std::string _titleKey;
    Property<bool> _isNewsBatch;
    LocalWatchedNewsData _localWatchedNewsData;
    /// Perhaps before it was known what news there is.
    bool _isOpened = false;
    bool _isCountLost = false;
};

} // namespace Quor
