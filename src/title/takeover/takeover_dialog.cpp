/*
 * Brings an existing account onto this device, by code and password or by signing in with an
 * outside provider. Both routes ask whether to go ahead and then meet in TakeOver, which checks
 * the credentials, asks again if the account is already here, and makes the final request. The
 * auth type travels with the credentials and picks the text for a failure. A success is announced
 * through TakeoverObservable, by the route and not by TakeOver itself.
 */
#include "title/takeover/takeover_dialog.h"

#include "app/dialogs/common_dialog.h"
#include "app/input_guard.h"
#include "protocol/models/user.h"
#include "rules/text/text_manager.h"
#include "title/takeover/take_over_code_dialog.h"
#include "title/title_model.h"

namespace Quor {
namespace {

/// Asks only when the account is the one that the device already has.
Task<bool> ConfirmAccount(Shared<Server::Models::User> user) {
    // With user 7 on the device, a check that finds user 7 leads to the question, while user 9 or
    // an empty device goes on without it. The user must not be null, so call this only after a
    // check that succeeded.
    const auto account = TitleModel::Account();
    if (!account || account->UserID() != user->Id) {
        co_return true;
    }
    co_return co_await CommonDialog::ShowConfirmDialog(TextManager::Get("same_user_title"),
                                                       TextManager::Get("same_user_text"), {}, Size::Small);
}

} // namespace

REGISTER_COMPONENT(TakeoverDialogView);

Task<> TakeoverDialogView::RunRoute(TakeoverAuthType type) {
    return type == TakeoverAuthType::Normal ? OpenTakeOverCodeDialog() : TakeoverToPlatform(type);
}

Task<> TakeoverDialogView::OpenTakeOverCodeDialog() {
    const auto dialog = co_await CustomDialog<TakeOverCodeDialogView>::Open(
        Share(TakeOverCodeDialogParameter{.Type = TakeOverCodeDialogParameter::TakeoverInputType::Takeover}));
    // Each entry runs the whole of TakeoverToPassCode. Its false sends the player back to the code
    // dialog, with what was typed still there.
    if (co_await dialog->AskUntilAccepted(std::bind_front(&TakeoverDialogView::TakeoverToPassCode, this))) {
        // Subscribers are told while the code dialog is still open; it closes afterwards.
        TakeoverObservable.Send();
    }
    co_await dialog->Close();
}

Task<bool> TakeoverDialogView::TakeoverToPassCode(std::string code, std::string password) {
    // The short circuit means that nothing is sent if the player declines, and declining counts as
    // an entry not accepted.
    co_return co_await OpenCheckPlatformDialog(TakeoverAuthType::Normal) &&
        co_await TakeOver({.TakeOverId = code, .TakeOverPass = password, .IdToken = ""});
}

Task<> TakeoverDialogView::TakeoverToPlatform(TakeoverAuthType type) {
    if (!co_await OpenCheckPlatformDialog(type)) {
        co_return;
    }
    // Held to the end of the method, so it also covers the questions and failure messages that
    // TakeOver shows.
    const Disposable pause = InputGuard::BlockBackKey();
    const std::string token = co_await SignIn(type);
    // Without a token there is nothing to check, so the server is not asked.
    if (token.empty()) {
        co_return co_await ShowFailure(type);
    }
    // Unlike the code route, this one has no loop: after a failure the player has to choose a
    // route again.
    if (co_await TakeOver(
            {.AuthType = static_cast<int>(type), .TakeOverId = "", .TakeOverPass = "", .IdToken = token})) {
        TakeoverObservable.Send();
    }
}

Task<bool> TakeoverDialogView::TakeOver(Credentials credentials) {
    const auto type = static_cast<TakeoverAuthType>(credentials.AuthType);
    // Comes before the take-over because it supplies the user that ConfirmAccount compares with
    // the device's own.
    const TakeoverCheck check = co_await _param->RequestCheckTakeoverDataFunc(credentials);
    if (check.ResultCode != 0) {
        co_await ShowFailure(type);
        co_return false;
    }
    // The player's own refusal ends the attempt without a failure message.
    if (!co_await ConfirmAccount(check.User)) {
        co_return false;
    }
    const int resultCode = co_await _param->RequestTakeoverFunc({.PlatformId = _param->PlatformId,
                                                                 .AuthType = credentials.AuthType,
                                                                 .TakeOverId = credentials.TakeOverId,
                                                                 .TakeOverPass = credentials.TakeOverPass,
                                                                 .IdToken = credentials.IdToken});
    // Shown before the result goes back, so the code dialog does not accept another entry until
    // the message has been dealt with.
    if (resultCode != 0) {
        co_await ShowFailure(type);
    }
    co_return resultCode == 0;
}

Task<bool> TakeoverDialogView::OpenCheckPlatformDialog(TakeoverAuthType type) {
    // The code route has no provider to name, and Sign in with Apple gets the plain question too.
    // For the others, a line about the provider is put in front.
    const bool namesProvider = type != TakeoverAuthType::Normal && type != TakeoverAuthType::SignInWithApple;
    const std::string leadLine = namesProvider ? TextAbout("use_platform_sns_takeover", type) : "";
    const auto question =
        Share(CommonDialogParameter{.Message = leadLine + TextManager::Get("check_takeover"), .IsCloseButton = true});
    // The neutral button stands for yes here, and the close button for no.
    question->SetNeutralButton(TextManager::Get("execution_takeover"), SoundDefine::SEType::Ok);
    return CustomDialog<CommonDialogView>::Show(question, [](CommonDialogView& view) {
        return view.YesOrNo(view.OnClickNeutralButton(), view.OnClickCloseButton());
    });
}

Task<> TakeoverDialogView::ShowFailure(TakeoverAuthType type) {
    const bool isByCode = type == TakeoverAuthType::Normal;
    return OpenTakeOverCommonDialog(
        {}, TextAbout(isByCode ? "failed_code_takeover" : "failed_platform_sns_takeover", type));
}

} // namespace Quor
