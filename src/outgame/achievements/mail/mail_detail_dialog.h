#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "base/date_time.h"
#include "base/shared_list.h"
#include "protocol/models/fwd.h"

namespace Quor {

class Button;
class RewardIconsView;
class Text;

using Mail = Shared<Server::Models::MailObject>;
/// Receives the mails on the server. True when it accepted, though it may have left some that did not fit.
using ConfirmMails = std::function<Task<bool>(SharedList<Mail>)>;

enum class MailDetailType { All, Single };

bool IsUnread(const Mail& mail);
/// Says so if the latest confirmation left mails behind.
Task<> OpenStackLimitOverDialog(MailDetailType type);

struct MailDetailDialogParameter : DialogParameterBase {
    Quor::Mail Mail;
    DateTime Now;
};

/// One mail with what it holds.
class MailDetailDialogView final : public QuorDialogViewBase<MailDetailDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/mail/mail_detail_dialog";

    /// Shows it until it is received, which gives true, or closed. Closing a mail without items receives it.
    static Task<bool> Show(Mail mail, DateTime now, ConfirmMails confirm);

private:
    void Initialize() override;
    void SetParameters(Shared<MailDetailDialogParameter> param) override;
    void OnHide() override;
    void RefreshUI();

    Task<bool> Receive(ConfirmMails confirm);
    Task<bool> ShowOutcome();

    Ref<Text> _titleText;
    Ref<Text> _timeText;
    Ref<Text> _bodyText;
    Ref<ScrollView> _scrollRect;
    Ref<ScrollView> _itemScroll;
    Ref<Node> _rewardObject;
    Ref<RewardIconsView> _itemContentArea;
    Ref<Button> _getItemButton;
    Ref<Text> _getItemText;
    FIELDS(_titleText, _timeText, _bodyText, _scrollRect, _itemScroll, _rewardObject, _itemContentArea, _getItemButton,
           _getItemText)
};

} // namespace Quor
