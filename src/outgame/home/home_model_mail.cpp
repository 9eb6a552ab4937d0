/*
 * Fetches and confirms mail, shows the mail dialog, and opens new news and mail pages by
 * themselves. Lists from the server go into the mail store, and the dialogs take them from there
 * through StoredMails. Both the mail list and a single mail's page confirm through ConfirmMail,
 * which also books the received items. OfferWallEvent keeps a local record of what was shown and
 * when, so that pages are not offered twice or too often.
 */
#include "outgame/home/home_model.h"

#include "app/dialogs/custom_dialog.h"
#include "app/fade/fade_manager.h"
#include "masterdata/queries/constants.h"
#include "network/endpoints/mail.h"
#include "network/web_address.h"
#include "outgame/achievements/mail/mail_list_dialog.h"
#include "persistence/records/small_records.h"
#include "persistence/stores/api_access_data_store.h"
#include "persistence/stores/home_data_store.h"
#include "persistence/stores/mail_list_data_store.h"
#include "rules/text/text_manager.h"
#include "settings/web_view_dialog.h"
#include "widgets/dialogs/quor_dialog_utility.h"

#include <algorithm>

namespace Quor {
namespace {

Shared<MailListDialogData> StoredMails() {
    return GetDataStore<MailListDataStore>()->MailListData;
}

TimeSpan ConstMilliseconds(std::string_view key) {
    return TimeSpan::FromMilliseconds(MasterUtility::GetConstInt(key));
}

std::vector<int> NotYetShown(const SharedList<int>& offered, const std::vector<int>& shown) {
    // Keeps the offered order. With 3, 5 and 8 offered and 5 already shown, it gives 3 and 8.
    return offered.Where([&](int id) { return std::ranges::count(shown, id) == 0; }).View();
}

Task<> NewsOfferWall(int newsId) {
    return CustomDialog<NewsWebViewDialogView>::Show(Share(NewsWebViewDialogParameter{
        .Title = TextManager::Get("news_dialog_title_text"),
        .Url = WebAddress::Resolve(Format(MasterUtility::GetConstString("offerwall_news_url"), newsId)),
    }));
}

} // namespace

Task<bool> HomeModel::GetMailList(bool isHistory) {
    const auto [response, ok] =
        co_await CallApi(Server::Mail::MailGetMailListPost, {.IsHistory = static_cast<int>(isHistory)});
    if (ok) {
        SetMailList(response.Data, isHistory);
        UpdateMailList(response.Data->MailList, isHistory);
    }
    co_return ok;
}

Task<bool> HomeModel::ConfirmMail(SharedList<Mail> mails) {
    Models::ConfirmMailRequest request;
    for (const Mail& mail : mails) {
        request.UserDeliveryItemIds.push_back(mail->UserDeliveryItemId);
    }
    const auto [response, ok] = co_await CallApi(Server::Mail::MailConfirmMailPost, request);
    // The stores change only after the server has accepted the confirmation: possessions, the
    // items over the stack limit, and the items received.
    if (ok) {
        UpdatePossessions(*response.Data);
        UpdateStackOverUserDeliveryItemIds(response.Data->StackLimitOverIds);
        UpdateSomeUserReceiveItems(response.Data->ReceiveItems);
    }
    co_return ok;
}

Task<> HomeModel::ShowMailDialog() {
    // Current mails are fetched before the history, and if either request fails the dialog does
    // not open.
    if (!co_await GetMailList(/*isHistory=*/false) || !co_await GetMailList(/*isHistory=*/true)) {
        co_return;
    }
    const auto parameter = Share(MailListDialogParameter{
        .MailListData = StoredMails(),
        .Now = ServerClock().Now(),
        .OnConfirmMails = [this](SharedList<Mail> mails) { return ConfirmMail(mails); },
    });
    co_await CustomDialog<MailListDialogView>::Show(parameter, &MailListDialogView::OnFinished);
    // The store is read again here, as mails may have been confirmed while the dialog was open.
    GetDataStore<HomeDataStore>()->SetIsBadgeMail(StoredMails()->MailList.Any(IsUnread));
    CheckPossibleEquipSynthesis.Send();
}

Task<> HomeModel::OfferWallEvent(SharedList<int> newsIds, SharedList<int> mailIds) {
    // Before the delay, since the next refresh of the home information empties the lists.
    const auto record = LocalOfferData::LoadResumeData();
    const std::vector<int> newNewsIds = NotYetShown(newsIds, record->NewsOffewallIdList);
    const std::vector<int> newMailIds = NotYetShown(mailIds, record->MailOffewallIdList);

    // The constant is in milliseconds but the delay takes seconds, so 1500 becomes 1.5.
    co_await Delay(ConstMilliseconds("offerwall_open_delay").TotalSeconds());
    // Nothing is to cover what the player has opened in that time, or is about to open.
    co_await WaitWhile([] { return QuorDialogUtility::IsOpen() || FadeManager::Instance()->IsConnecting(); });
    const DateTime passTime = ServerClock().Now();
    // Checked only after the waiting, with a fresh time. Returning here leaves the record
    // untouched, so the same ids still count as new on a later call. A gap exactly as long as the
    // interval is enough.
    if (passTime - record->OffewallTime < ConstMilliseconds("offerwall_interval")) {
        co_return;
    }
    // Each page is awaited, so they appear one after another, news before mails.
    for (const int id : newNewsIds) {
        co_await NewsOfferWall(id);
    }
    for (const int id : newMailIds) {
        co_await MailOfferWall(id);
    }
    // Recorded after the last page has been dealt with, using the time taken before the first one
    // opened.
    record->SetOfferData(newNewsIds, newMailIds, passTime);
    record->SaveResumeData();
}

Task<> HomeModel::MailOfferWall(int mailId) {
    // The offer holds only an id, so the list is fetched to get the mail itself. A mail no longer
    // in it is passed over silently.
    if (!co_await GetMailList(/*isHistory=*/false)) {
        co_return;
    }
    if (const Mail mail = StoredMails()->MailList.Find([=](const Mail& each) { return each->MailId == mailId; })) {
        co_await MailDetailDialogView::Show(mail, ServerClock().Now(),
                                            [this](SharedList<Mail> mails) { return ConfirmMail(mails); });
    }
}

} // namespace Quor
