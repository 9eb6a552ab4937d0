/*
 * Shows one mail and waits until it is received or closed. `Show` builds the dialog and hands the
 * waiting to `Receive`, which asks the caller's `confirm` to do the request and then passes to
 * `ShowOutcome` for the dialogs that follow. Whether a mail did not fit is read from the mail
 * store, where the ids left behind are kept.
 */
#include "outgame/achievements/mail/mail_detail_dialog.h"

#include "app/dialogs/common_dialog.h"
#include "app/game_manager.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/controls/scroll_view.h"
#include "engine/ui/graphics/text.h"
#include "framework/utility/date_time_utility.h"
#include "persistence/stores/mail_list_data_store.h"
#include "rules/text/text_manager.h"
#include "widgets/dialogs/quor_dialog_utility.h"
#include "widgets/icons/reward_icons_view.h"
#include "widgets/reward_balloon.h"

namespace Quor {

REGISTER_COMPONENT(MailDetailDialogView);

namespace {

bool IsOverStackLimit() {
    return !GetDataStore<MailListDataStore>()->StackOverUserDeliveryItemIds.empty();
}

} // namespace

bool IsUnread(const Mail& mail) {
    return mail->State == Server::Models::MailObject::Unread;
}

Task<> OpenStackLimitOverDialog(MailDetailType type) {
    if (IsOverStackLimit()) {
        co_await CommonDialog::ShowNoticeDialog(TextManager::Get("mail_item_stack_limit_over_title"),
                                                type == MailDetailType::All
                                                    ? TextManager::Get("mail_all_take_item_stack_limit_over_text")
                                                    : TextManager::Get("mail_single_take_item_stack_limit_over_text"));
    }
}

Task<bool> MailDetailDialogView::Show(Mail mail, DateTime now, ConfirmMails confirm) {
    return CustomDialog<MailDetailDialogView>::Show(
        Share(MailDetailDialogParameter{.Mail = mail, .Now = now}),
        [confirm](MailDetailDialogView& view) { return view.Receive(confirm); });
}

void MailDetailDialogView::Initialize() {
    _itemContentArea->OpeningOf = [](int index, int count) {
        return RewardIconsView::Opening{RewardBalloon::TailFor(index, count)};
    };
}

void MailDetailDialogView::SetParameters(Shared<MailDetailDialogParameter> param) {
    RefreshUI();
    _rewardObject->SetActive(!param->Mail->Items.empty());
    _itemContentArea->SetRewards(param->Mail->Items);
    ResetScroll(_scrollRect);
    ResetScroll(_itemScroll);
}

void MailDetailDialogView::OnHide() {
    _itemContentArea->SetRewards({});
}

void MailDetailDialogView::RefreshUI() {
    const Mail& mail = _param->Mail;
    _titleText->SetText(mail->Title.Text());
    // The mail may have changed after the time the caller passed in. With `Now` at 12:00 and a
    // change at 12:05, the later time is used and the elapsed time is zero, not negative.
    _timeText->SetText(
        DateTimeUtility::GetElapsedTimeText(mail->StateChangedAt, std::max(_param->Now, mail->StateChangedAt)));
    _bodyText->SetText(mail->Body.Text());
    // A mail already read has no receive button, so closing is the one way out of its dialog.
    _getItemButton->GetNode()->SetActive(IsUnread(mail));
    _getItemText->SetKey(mail->Items.empty() ? "MailMarkRead" : "MailReceive");
}

// A failed confirmation after a press of the button returns to waiting, so the player can try
// again. A failed one after closing ends the dialog.
Task<bool> MailDetailDialogView::Receive(ConfirmMails confirm) {
    const Mail mail = _param->Mail;
    while (true) {
        const bool isDecision = co_await YesOrNo(_getItemButton->OnClick());
        // Closing ends here for a mail that is read or still holds items. An unread mail without
        // items goes on to be confirmed, as closing it marks it read.
        if (!IsUnread(mail) || (!isDecision && !mail->Items.empty())) {
            co_return false;
        }
        if (co_await confirm({mail})) {
            co_return co_await ShowOutcome();
        }
        if (!isDecision) {
            co_return false;
        }
    }
}

Task<bool> MailDetailDialogView::ShowOutcome() {
    if (IsOverStackLimit()) {
        co_await OpenStackLimitOverDialog(MailDetailType::Single);
        // False although the server accepted: the mail did not fit, and the caller must not take
        // it off its list.
        co_return false;
    }
    if (!_param->Mail->Items.empty()) {
        co_await QuorDialogUtility::ShowDetailGetDialog(_param->Mail);
        co_await GameManager::ShowUnlockEquipDialog();
    }
    co_return true;
}

} // namespace Quor
