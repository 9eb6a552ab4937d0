#pragma once

#include "framework/core/view_base.h"
#include "outgame/achievements/mail/mail_detail_dialog.h"

namespace Quor {

class RecyclingList;
class Toggle;
struct MailListDialogData;

struct MailListDialogParameter : DialogParameterBase {
    /// The store's own lists.
    Shared<MailListDialogData> MailListData;
    DateTime Now;
    ConfirmMails OnConfirmMails;
};

/// One mail of the inbox or the history.
class MailListContentView final : public Kestrel::ViewBase<> {
public:
    /// `onClick` is told the delivery's id.
    void Refresh(const Mail& mail, DateTime now, Owner owner, std::function<void(int)> onClick);

private:
    Ref<Text> _titleText;
    Ref<Text> _timeText;
    Ref<Text> _bodyText;
    Ref<Button> _mailDetailButton;
    Ref<Text> _receieveTitleText;
    Ref<Text> _receieveDateTimeText;
    Ref<Node> _unreadIcon;
    Ref<Node> _readIcon;
    Ref<Node> _giftMark;
    FIELDS(_titleText, _timeText, _bodyText, _mailDetailButton, _receieveTitleText, _receieveDateTimeText, _unreadIcon,
           _readIcon, _giftMark)

    Subscription _clicks;
};

/// The inbox and the history, on two tabs.
class MailListDialogView final : public QuorDialogViewBase<MailListDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/mail/mail_list_dialog";

    /// The close button, unless all mails are being received.
    Stream<> OnFinished() const;

private:
    void Initialize() override;
    void SetParameters(Shared<MailListDialogParameter> param) override;
    Task<> OnOpen() override;
    bool ValidateAndroidBack() const override;

    bool IsHistory() const;
    /// Shows the tab that is on, and fetches its list if that may have changed.
    Task<> UpdateMailList();
    void ShowRows();
    void RemoveMail(int userDeliveryItemId);
    SharedList<Mail> MailsWithItems() const;

    Task<> OnClickAllReceiveButton();
    Task<> OnClickMailDetail(int userDeliveryItemId);

    Ref<Toggle> _mailBoxToggle;
    Ref<Toggle> _mailHistoryToggle;
    Ref<Button> _mailAllReceiveButton;
    Ref<Node> _noMailText;
    Ref<Node> _noMailHistoryText;
    Ref<Node> _mailContentOrigin;
    Ref<RecyclingList> _scroll;
    FIELDS(_mailBoxToggle, _mailHistoryToggle, _mailAllReceiveButton, _noMailText, _noMailHistoryText,
           _mailContentOrigin, _scroll)

    SharedList<Mail> _shownMails;
    bool _isReceivingMail = false;
    bool _canUpdateMailBox = false;
    bool _canUpdateMailHistory = false;
};

} // namespace Quor
