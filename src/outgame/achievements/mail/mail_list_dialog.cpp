/*
 * Lists the mail box and the history on two toggles, and receives mails singly or all at once.
 * `UpdateMailList` shows what is stored, fetches the list if it is marked stale, and shows it
 * again. The rows are drawn from `_shownMails`, a snapshot that `ShowRows` makes. Receiving marks
 * mails as read through `RemoveMail`, which also marks both lists stale, and `_isReceivingMail`
 * blocks closing and further receiving while all are being received.
 */
#include "outgame/achievements/mail/mail_list_dialog.h"

#include "app/game_manager.h"
#include "base/scope_guard.h"
#include "engine/scene/lookup.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/controls/recycling_list.h"
#include "engine/ui/controls/toggle.h"
#include "engine/ui/graphics/text.h"
#include "framework/utility/date_time_utility.h"
#include "masterdata/system_voice.h"
#include "outgame/home/home_presenter.h"
#include "persistence/stores/mail_list_data_store.h"
#include "rules/text/text_manager.h"
#include "sound/sound_manager.h"
#include "widgets/dialogs/quor_dialog_utility.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(MailListContentView);
REGISTER_COMPONENT(MailListDialogView);

namespace {

Mail FindMail(const SharedList<Mail>& mails, int userDeliveryItemId) {
    return mails.Find([=](const Mail& mail) { return mail->UserDeliveryItemId == userDeliveryItemId; });
}

SharedList<Mail> NewestFirst(const SharedList<Mail>& mails) {
    // Sorted on a copy, because the list passed in belongs to the stored data and would otherwise
    // be reordered there.
    SharedList<Mail> sorted = mails.Copy();
    std::ranges::stable_sort(sorted.Items(), std::greater(), [](const Mail& mail) { return mail->StateChangedAt; });
    return sorted;
}

/// Each item once, in the order of first appearance.
QuorDialogUtility::Items SumOfItems(const SharedList<Mail>& mails) {
    QuorDialogUtility::Items sums;
    for (const Mail& mail : mails) {
        for (const auto& item : mail->Items) {
            // Mails with 3 and 2 of item 7 and 1 of item 9 give 5 of item 7 and 1 of item 9.
            if (const auto sum = sums.Find([&](const auto& each) { return each->ItemId == item->ItemId; })) {
                sum->ItemCount += item->ItemCount;
            } else {
                // A new object, so that adding to the sum does not change the counts in the mails
                // themselves.
                sums.push_back(Share(Models::ItemObject{.ItemId = item->ItemId, .ItemCount = item->ItemCount}));
            }
        }
    }
    return sums;
}

/// A row has room for the body's first line.
std::string FirstLine(const std::string& text) {
    // Without a line break `find` gives `npos`, and `substr` then returns the whole text.
    return text.substr(0, text.find('\n'));
}

} // namespace

void MailListContentView::Refresh(const Mail& mail, DateTime now, Owner owner, std::function<void(int)> onClick) {
    GetNode()->Name = Format("mail{0}", mail->UserDeliveryItemId);
    // Rows are reused for other mails. The old subscription must go first, or a click would also
    // open the mail that the row showed before.
    _clicks.Dispose();
    _clicks = _mailDetailButton->OnClick().MapTo(mail->UserDeliveryItemId).Subscribe(owner, std::move(onClick));

    const bool isUnread = IsUnread(mail);
    _titleText->SetText(mail->Title.Text());
    _timeText->SetText(isUnread ? DateTimeUtility::GetElapsedTimeText(mail->StateChangedAt, now) : "");
    _bodyText->SetText(FirstLine(mail->Body.Text()));
    _receieveTitleText->SetText(isUnread ? TextManager::Get("mail_receive_title_text")
                                         : TextManager::Get("mail_acquire_title_text"));
    _receieveDateTimeText->SetText(DateTimeUtility::GetDateTimeText(mail->StateChangedAt));
    _unreadIcon->SetActive(isUnread);
    _readIcon->SetActive(!isUnread);
    _giftMark->SetActive(isUnread && !mail->Items.empty());
}

Stream<> MailListDialogView::OnFinished() const {
    // A close is dropped while mails are being received, and is not made up for later. The back
    // key follows the same rule.
    return OnClickClose().Filter([this](auto) { return !_isReceivingMail; });
}

void MailListDialogView::Initialize() {
    _mailHistoryToggle->OnValueChanged().Subscribe(this, [this](bool) { UpdateMailList(); });
    _mailAllReceiveButton->OnClick().Subscribe(this, [this] { OnClickAllReceiveButton(); });
    // The index refers to `_shownMails`, so the list and the scroll's `TotalCount` have to be
    // changed together, as `ShowRows` does.
    _scroll->SetSource(this, _mailContentOrigin, [this](Ref<Node> row, int index) {
        row->GetComponent<MailListContentView>()->Refresh(_shownMails[index], _param->Now, this,
                                                          [this](int id) { OnClickMailDetail(id); });
    });
}

void MailListDialogView::SetParameters(Shared<MailListDialogParameter> param) {
    // Set silently, so that the toggle's handler does not start an update of its own beside the
    // one below.
    _mailHistoryToggle->SetOnSilently(false);
    _mailBoxToggle->SetOnSilently(true);
    // Each list is fetched once after this, at the time it is first shown.
    _canUpdateMailBox = _canUpdateMailHistory = true;
    UpdateMailList();
}

Task<> MailListDialogView::OnOpen() {
    co_await QuorDialogViewBase::OnOpen();
    SoundManager::Instance()->PlaySystemVoice(SystemVoiceConstants::SystemVoiceType::MailVoice);
}

bool MailListDialogView::ValidateAndroidBack() const {
    return !_isReceivingMail && QuorDialogViewBase::ValidateAndroidBack();
}

bool MailListDialogView::IsHistory() const {
    return _mailHistoryToggle->IsOn();
}

Task<> MailListDialogView::UpdateMailList() {
    ShowRows();
    // The flag is cleared before the wait, so switching back and forth during a fetch does not
    // start the same one again. The two lists have a flag each.
    const bool isStale = std::exchange(IsHistory() ? _canUpdateMailHistory : _canUpdateMailBox, false);
    if (const Ref<HomePresenter> home = FindComponent<HomePresenter>(); home && isStale) {
        co_await home->GetMailList(IsHistory());
        // The toggle is read anew here. If the player switched during the fetch, the rows are
        // those of the tab now open.
        ShowRows();
    }
}

void MailListDialogView::ShowRows() {
    const MailListDialogData& lists = *_param->MailListData;
    // Copied, so that the indices of the rows stay valid while the stored box changes.
    _shownMails = IsHistory() ? NewestFirst(lists.MailHistoryList) : lists.MailBoxList.Copy();
    _scroll->TotalCount = _shownMails.Count();
    _scroll->Refill();
    _noMailText->SetActive(_shownMails.empty() && !IsHistory());
    _noMailHistoryText->SetActive(_shownMails.empty() && IsHistory());
    // Bulk receiving covers mails with items. A box that holds nothing but plain messages leaves
    // the button off.
    _mailAllReceiveButton->Interactable = !IsHistory() && !MailsWithItems().empty();
}

// The mail is looked up in the stored box, not in the shown rows, so it must still be there. It
// moves from the box to the history, which makes both lists out of date.
void MailListDialogView::RemoveMail(int userDeliveryItemId) {
    GetDataStore<MailListDataStore>()->SetAlreadyRead(FindMail(_param->MailListData->MailBoxList, userDeliveryItemId));
    _canUpdateMailBox = _canUpdateMailHistory = true;
}

SharedList<Mail> MailListDialogView::MailsWithItems() const {
    return _param->MailListData->MailBoxList.Where([](const Mail& mail) { return !mail->Items.empty(); });
}

Task<> MailListDialogView::OnClickAllReceiveButton() {
    // Tests and sets the lock in one step. The guard comes after the return, so a second press
    // cannot release the lock of the first.
    if (std::exchange(_isReceivingMail, true)) {
        co_return;
    }
    const ScopeGuard finish([this] { _isReceivingMail = false; });
    const SharedList<Mail> mails = MailsWithItems();
    if (mails.empty() || !co_await _param->OnConfirmMails(mails)) {
        co_return;
    }
    co_await OpenStackLimitOverDialog(MailDetailType::All);

    const SharedList<int> leftBehind = GetDataStore<MailListDataStore>()->StackOverUserDeliveryItemIds;
    // The server may accept the request and still leave mails that do not fit. Of 5 mails with 2
    // left behind, 3 are marked read and summed up for the dialog.
    const auto received = mails.Where([&](const Mail& mail) { return !leftBehind.Contains(mail->UserDeliveryItemId); });
    for (const Mail& mail : received) {
        RemoveMail(mail->UserDeliveryItemId);
    }
    // `RemoveMail` has marked the lists stale, so this fetches again. If all mails were left
    // behind, no flag was set by it and there is no reward to show.
    co_await UpdateMailList();
    if (!received.empty()) {
        co_await QuorDialogUtility::ShowDetailGetDialog(SumOfItems(received), /*isEquipmentCountText=*/false,
                                                        /*isShowVeyraOugi=*/true);
        co_await GameManager::ShowUnlockEquipDialog();
    }
}

Task<> MailListDialogView::OnClickMailDetail(int userDeliveryItemId) {
    const Mail mail = FindMail(_shownMails, userDeliveryItemId);
    // False covers a mail that was closed and one that did not fit; both stay in the list.
    if (!_isReceivingMail && co_await MailDetailDialogView::Show(mail, _param->Now, _param->OnConfirmMails)) {
        RemoveMail(userDeliveryItemId);
        // Draws from the stored data without a fetch. The flags set by `RemoveMail` make the next
        // `UpdateMailList` fetch, for example when the player switches tabs.
        ShowRows();
    }
}

} // namespace Quor
