/*
 * Keeps both mail tabs and the joined list that the dialog shows in step. Storing a reply swaps a
 * copy into one tab and empties the joined list, then refills that tab and joins both.
 */
#include "persistence/stores/mail_list_data_store.h"

#include "persistence/stores/home_data_store.h"
#include "persistence/stores/record_lists.h"

namespace Quor {

void MailListDataStore::Set(const Shared<Models::GetMailListResponse>& reply, bool isHistory) {
    Tab(isHistory) = Required(reply)->MailList.Copy();
    // The other overload only appends, so without this the mails of the former fetch would stay in
    // the list.
    MailListData->MailList = EmptyList;
}

void MailListDataStore::Set(const RecordList<Models::MailObject>& mails, bool isHistory) {
    RecordLists::Refill(Tab(isHistory), Required(mails));
    MailListData->MailList.Append(Tab(isHistory));
    MailListData->MailList.Append(Tab(!isHistory));
}

// Taken by value, since a reference into `MailBoxList` would not survive the erase below.
void MailListDataStore::SetAlreadyRead(Shared<Models::MailObject> mail) {
    MailListDialogData& lists = *MailListData;
    if (!lists.MailBoxList.Contains(mail) || !lists.MailList.Contains(mail)) {
        return;
    }
    std::erase(lists.MailBoxList.Items(), mail);
    lists.MailHistoryList.push_back(mail);
    mail->State = Models::MailObject::Read;

    // Runs after the state change, so the mail just read no longer counts.
    const bool anyUnread =
        lists.MailList.Any([](const auto& other) { return other->State == Models::MailObject::Unread; });
    GetDataStore<HomeDataStore>()->SetIsBadgeMail(anyUnread);
}

RecordList<Models::MailObject>& MailListDataStore::Tab(bool isHistory) const {
    return isHistory ? MailListData->MailHistoryList : MailListData->MailBoxList;
}

} // namespace Quor
