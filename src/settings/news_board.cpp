/*
 * Keeps the badge of a news page in step with what the player has opened. The check compares the
 * page with the stored record and sets the badge from it, while opening the page marks the record
 * as watched and clears the badge. Either may happen first, so two flags tell each what the other
 * has done.
 */
#include "settings/news_board.h"

#include "app/dialogs/common_dialog.h"
#include "app/network/network_model_base.h"
#include "network/web_address.h"
#include "platform/services/reachability.h"
#include "rules/text/text_manager.h"
#include "settings/web_view_dialog.h"
#include "widgets/dialogs/quor_dialog_utility.h"

namespace Quor {

NewsBoard::NewsBoard(std::string address, std::string titleKey)
    : _address(std::move(address)), _titleKey(std::move(titleKey)),
      _localWatchedNewsData(LocalWatchedNewsData::LoadWatchedNewsData()) {}

std::string NewsBoard::GetNewsURL() const {
    return WebAddress::Resolve(_address);
}

Task<> NewsBoard::SetUpWatchedNewsDataAsync() {
    _isCountLost = !co_await _localWatchedNewsData.CheckCurrentNewsId(GetNewsURL());
    // If the page was opened while the check was still running, its result counts as seen. Without
    // this save the badge would come back on.
    if (_isOpened) {
        _localWatchedNewsData.SaveWatchedNewsData();
    }
    _isNewsBatch.Set(!_localWatchedNewsData.IsWatchedAllNews());
}

Task<> NewsBoard::ShowNewsDialog() {
    if (!Reachability::IsReachable) {
        return NetworkModelBase::IsServesEnd()
                   ? CommonDialog::ShowErrorDialog(TextManager::Get("service_end_news_title_text"),
                                                   TextManager::Get("service_end_news_message_text"))
                   : QuorDialogUtility::ShowErrorDialog();
    }
    _isOpened = true;
    _localWatchedNewsData.SaveWatchedNewsData();
    _isNewsBatch.Set(false);
    // When the last check returned false, it is repeated without holding up the dialog. Since
    // _isOpened is already true, the repeat saves what it finds as watched.
    if (_isCountLost) {
        SetUpWatchedNewsDataAsync();
    }
    return CustomDialog<NewsWebViewDialogView>::Show(
        Share(NewsWebViewDialogParameter{.Title = TextManager::Get(_titleKey), .Url = GetNewsURL()}));
}

} // namespace Quor
