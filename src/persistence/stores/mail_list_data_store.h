#pragma once

#include "persistence/stores/data_store.h"
#include "protocol/models/mail.h"

namespace Quor {

/// The lists that the mail dialog shows.
struct MailListDialogData {
    /// The tab that was fetched last, followed by the other.
    RecordList<Models::MailObject> MailList = EmptyList;
    RecordList<Models::MailObject> MailBoxList = EmptyList;
    RecordList<Models::MailObject> MailHistoryList = EmptyList;
};

/// The inbox, the history and the outcome of the latest receipt.
class MailListDataStore final : public DataStoreBase {
public:
    /// A reply is stored by calling both overloads, in this order.
    void Set(const Shared<Models::GetMailListResponse>& reply, bool isHistory);
    void Set(const RecordList<Models::MailObject>& mails, bool isHistory);

    /// Moves a mail of the inbox to the history and updates the home screen's badge.
    void SetAlreadyRead(Shared<Models::MailObject> mail);
    void SetUserDeliveryItemIds(SharedList<int> ids) { StackOverUserDeliveryItemIds = std::move(ids); }
    void ClearObtainedItemList() { ObtainedItemList.clear(); }

    const Shared<MailListDialogData> MailListData = MakeShared<MailListDialogData>();
    /// The mails that stayed in the inbox because their items did not fit.
    SharedList<int> StackOverUserDeliveryItemIds;
    RecordList<Models::ItemObject> ObtainedItemList = EmptyList;

private:
    RecordList<Models::MailObject>& Tab(bool isHistory) const;
};

} // namespace Quor
