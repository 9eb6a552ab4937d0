/*
 * Builds a parameter for the stock dialog, opens the dialog with it and, in most cases, waits for
 * a click and closes it. The `Open` methods choose the buttons and flags and return a holder once
 * the dialog is open. Most `Show` methods pass such an opening, still a task, to
 * `CloseWhenDismissed` or `CloseWhenAnswered`, which await the holder, the click and the closing
 * in that order. `ShowCommonDialog` and `Ask` leave the same sequence to `StockDialog::Show`.
 * Whoever calls an `Open` method must keep the holder, since dropping it hides the dialog at once.
 */
#include "app/dialogs/common_dialog.h"

#include "rules/text/text_manager.h"

namespace Quor {

namespace {

using StockDialog = CustomDialog<CommonDialogView>;

Shared<CommonDialogParameter> MakeParameter(Size size, std::string title, std::string message,
                                            std::string alertMessage = {}) {
    return Share(CommonDialogParameter{.DialogSize = size,
                                       .Title = std::move(title),
                                       .Message = std::move(message),
                                       .AlertMessage = std::move(alertMessage)});
}

// The view hides a button whose text is empty, so an empty text is replaced by the standard one
// for the key.
std::string TextOr(std::string text, std::string_view standardKey) {
    return text.empty() ? TextManager::Get(standardKey) : std::move(text);
}

// Merges every button of the view, shown or not, so it fits any mix of them. The backdrop is left
// out, and the close button counts as false.
Stream<bool> OnAnyButton(const CommonDialogView& view) {
    const Stream<> others =
        view.OnClickNeutralButton().Merge(view.OnClickIconButton()).Merge(view.OnClickCloseButton());
    return view.OnAnswer(false).Merge(others.MapTo(false));
}

} // namespace

Task<CommonDialog::Holder> CommonDialog::OpenNoticeDialog(std::string title, std::string message,
                                                          std::string alertMessage, Size size, bool isSystem,
                                                          bool isError, std::string buttonIcon, bool isShowCrystal) {
    const auto parameter = MakeParameter(size, std::move(title), std::move(message), std::move(alertMessage));
    parameter->IsModal = true;
    parameter->IsSystemDialog = isSystem;
    parameter->IsError = isError;
    parameter->IsShowCrystal = isShowCrystal;
    // Without an icon the text goes to the neutral button, and with one to the icon button; the
    // other stays hidden. The view plays `Ok` for `None`.
    parameter->SetNeutralButton(TextManager::Get("dialog_common_close"), SoundDefine::SEType::None,
                                std::move(buttonIcon));
    return StockDialog::Open(parameter);
}

Task<CommonDialog::Holder> CommonDialog::OpenErrorDialog(std::string title, std::string message, Size dialogSize) {
    return OpenNoticeDialog(std::move(title), std::move(message), {}, dialogSize, /*isSystem=*/true, /*isError=*/true);
}

Task<CommonDialog::Holder> CommonDialog::OpenSystemNoticeDialog(std::string title, std::string message,
                                                                std::string alertMessage) {
    return OpenNoticeDialog(std::move(title), std::move(message), std::move(alertMessage), Size::Medium,
                            /*isSystem=*/true);
}

// Wait for this one with `OnAnswer`. It shows none of the buttons that `OnClickDismiss` listens
// to, so that stream would fire for the backdrop alone.
Task<CommonDialog::Holder> CommonDialog::OpenConfirmDialog(std::string title, std::string message,
                                                           std::string alertMessage, std::string positiveText,
                                                           std::string negativeText, Size dialogSize,
                                                           bool isShowCrystal) {
    const auto parameter = MakeParameter(dialogSize, std::move(title), std::move(message), std::move(alertMessage));
    parameter->PositiveButtonText = TextOr(std::move(positiveText), "common_dialog_positive_button_text");
    parameter->NegativeButtonText = TextOr(std::move(negativeText), "common_dialog_negative_button_text");
    parameter->IsModal = true;
    parameter->IsShowCrystal = isShowCrystal;
    return StockDialog::Open(parameter);
}

Task<CommonDialog::Holder> CommonDialog::OpenCofirmCommonDialog(std::string title, std::string message, Size size,
                                                                std::string buttonIcon, std::string neutralButtonText,
                                                                bool isShowCrystal) {
    const auto parameter = MakeParameter(size, std::move(title), std::move(message));
    parameter->IsCloseButton = true;
    parameter->IsShowCrystal = isShowCrystal;
    // An empty text hides the button, even when an icon is named, and leaves the close button as
    // the only one.
    parameter->SetNeutralButton(std::move(neutralButtonText), SoundDefine::SEType::None, std::move(buttonIcon));
    return StockDialog::Open(parameter);
}

Task<> CommonDialog::ShowNoticeDialog(std::string title, std::string message, std::string alertMessage, Size size,
                                      bool isError, std::string buttonIcon) {
    return CloseWhenDismissed(OpenNoticeDialog(std::move(title), std::move(message), std::move(alertMessage), size,
                                               /*isSystem=*/false, isError, std::move(buttonIcon)));
}

Task<> CommonDialog::ShowNoticeDialog(std::string title, std::string message, Size size) {
    // Four arguments fit only the longer overload, so this does not call itself.
    return ShowNoticeDialog(std::move(title), std::move(message), {}, size);
}

Task<> CommonDialog::ShowHasCrystalNoticeDialog(std::string title, std::string message, std::string alertMessage,
                                                Size size, bool isError, std::string buttonIcon) {
    // Differs from `ShowNoticeDialog` only in the last flag, which makes the view show the crystal
    // rows and gives a small dialog more height.
    return CloseWhenDismissed(OpenNoticeDialog(std::move(title), std::move(message), std::move(alertMessage), size,
                                               /*isSystem=*/false, isError, std::move(buttonIcon),
                                               /*isShowCrystal=*/true));
}

Task<> CommonDialog::ShowErrorDialog(std::string title, std::string message, Size dialogSize) {
    return CloseWhenDismissed(OpenErrorDialog(std::move(title), std::move(message), dialogSize));
}

Task<> CommonDialog::ShowSystemNoticeDialog(std::string title, std::string message, std::string alertMessage) {
    return CloseWhenDismissed(OpenSystemNoticeDialog(std::move(title), std::move(message), std::move(alertMessage)));
}

Task<> CommonDialog::ShowCommonDialog(std::string title, std::string message, Size dialogSize) {
    const auto parameter = MakeParameter(dialogSize, std::move(title), std::move(message));
    parameter->SetNeutralButton(TextManager::GetUiText("OKButtonText"), SoundDefine::SEType::Ok);
    // The stream waited for does not include `OnClickModal`, so a click on the backdrop ends
    // nothing.
    return StockDialog::Show(parameter, &CommonDialogView::OnClickNeutralButton);
}

Task<bool> CommonDialog::ShowConfirmDialog(std::string title, std::string message, std::string alertMessage,
                                           Size dialogSize) {
    // The two empty texts select the standard button texts. A click on the backdrop counts as a
    // no.
    return CloseWhenAnswered(
        OpenConfirmDialog(std::move(title), std::move(message), std::move(alertMessage), {}, {}, dialogSize),
        /*isModalClickable=*/true);
}

// The parameter must show at least one button that can be clicked, by a text or by
// `IsCloseButton`. The backdrop gives no answer here, so without a button the wait would not end.
Task<bool> CommonDialog::Ask(Shared<CommonDialogParameter> parameter) {
    return StockDialog::Show(std::move(parameter), OnAnyButton);
}

Task<> CommonDialog::CloseWhenDismissed(Task<Holder> opening) {
    // The holder lives in this coroutine until its end, which keeps the view on loan while it
    // closes. If an await throws, the holder still gives the view back.
    const Holder dialog = co_await opening;
    co_await dialog->OnClickDismiss();
    co_await dialog->Close();
}

Task<bool> CommonDialog::CloseWhenAnswered(Task<Holder> opening, bool isModalClickable) {
    const Holder dialog = co_await opening;
    const bool agreed = co_await dialog->OnAnswer(isModalClickable);
    co_await dialog->Close();
    // The answer is returned only after the closing, so the caller goes on with the dialog already
    // gone.
    co_return agreed;
}

} // namespace Quor
