/*
 * Builds the dialog's parameter from a mail, a list of names or a list of pages, and sets the
 * flags by which the view chooses between icons and text.
 */
#include "widgets/dialogs/mail_detail_get_dialog_parameter.h"

#include "masterdata/queries/items.h"
#include "protocol/models/mail.h"
#include "protocol/schema/items.h"
#include "rules/text/text_manager.h"

namespace Quor {

using Server::Models::MailObject;

MailDetailGetDialogParameter::MailDetailGetDialogParameter(Shared<MailObject> mail, bool isEquipmentCountText)
    : IsEquipmentCountText(isEquipmentCountText) {
    Content.Mail = std::move(mail);
}

MailDetailGetDialogParameter::MailDetailGetDialogParameter(std::vector<std::string> getItemNameList,
                                                           DialogTextType type)
    : Content{.Type = type}, GetItemNameList(std::move(getItemNameList)), IsTextOnly(true) {}

MailDetailGetDialogParameter::MailDetailGetDialogParameter(Shared<MailObject> mail, DialogTextType type,
                                                           std::string topMessage, std::string bottomMessage)
    : Content{mail, type, std::move(topMessage), std::move(bottomMessage)}, IsTextOnly(true) {
    // The names are gathered for each type, though a vote page shows its bottom message instead.
    // The mail must not be null, and it is copied into `Content` above because this loop still
    // reads it.
    for (const auto& entry : mail->Items) {
        GetItemNameList.push_back(TextManager::Get(MasterUtility::GetItem(entry->ItemId).Name()));
    }
}

MailDetailGetDialogParameter::MailDetailGetDialogParameter(std::vector<ShowMailDialogContent> contents)
    : Pages(std::move(contents)), IsTextOnly(true) {
    // The view reads `Content` when there are fewer than two pages. An empty list leaves the
    // default one, with no mail, which gives a page without text or icons.
    if (!Pages.empty()) {
        Content = Pages.front();
    }
}

} // namespace Quor
