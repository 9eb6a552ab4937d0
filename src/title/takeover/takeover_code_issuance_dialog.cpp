/*
 * Shows which ways of moving the account are set up, and lets the player set up or undo them.
 * RunRoute sends the normal route to the code dialog, and links or unlinks an outside account
 * depending on the stored list. The server calls come from the parameter, whose TakeoverPass also
 * records whether a password exists. After a route has ended, the marks are drawn again from that
 * state.
 */
#include "title/takeover/takeover_code_issuance_dialog.h"

#include "app/dialogs/common_dialog.h"
#include "app/input_guard.h"
#include "persistence/stores/reply_stores.h"
#include "rules/text/text_manager.h"
#include "title/takeover/take_over_code_dialog.h"

namespace Quor {

REGISTER_COMPONENT(TakeoverCodeIssuanceDialogView);

void TakeoverCodeIssuanceDialogView::SetParameters(Shared<TakeoverCodeIssuanceDialogParameter>) {
    SetConnectExtAccount();
}

Task<> TakeoverCodeIssuanceDialogView::RunRoute(TakeoverAuthType type) {
    if (type == TakeoverAuthType::Normal) {
        co_await ShowTakeoverCodeDialog();
    } else if (IsLinked(type)) {
        co_await Disconnect(type);
    } else {
        co_await Connect(type);
    }
    // Runs after a refusal or a cancel as well, since the marks depend on the stored state and not
    // on how the route ended.
    SetConnectExtAccount();
}

bool TakeoverCodeIssuanceDialogView::IsLinked(TakeoverAuthType type) const {
    if (type == TakeoverAuthType::Normal) {
        // The code route has no entry of its own in the list below; having a password is what
        // counts as set up.
        return !_param->TakeoverPass.empty();
    }
    return GetDataStore<ExtAccountDataStore>()->AuthTypeList.Contains(static_cast<int>(type));
}

void TakeoverCodeIssuanceDialogView::SetConnectExtAccount() {
    ShowLinkMarks([this](TakeoverAuthType type) { return IsLinked(type); });
}

Task<> TakeoverCodeIssuanceDialogView::ShowTakeoverCodeDialog() {
    const TakeoverCode code = co_await _param->TakeOverCodePost();
    if (code.ResultCode != 0) {
        co_return;
    }
    // Type keeps its default, Issuance. If the account already has a password, the dialog's
    // positive button stays off and the player can only copy and close.
    const auto dialog = co_await CustomDialog<TakeOverCodeDialogView>::Open(
        Share(TakeOverCodeDialogParameter{.IssueCode = code.Id, .IssuePass = code.Password}));
    // The code came from the server, so only the password is left to check.
    const auto submit = [this](std::string, std::string password) { return CheckTakeoverPassword(password); };
    if (co_await dialog->AskUntilAccepted(submit)) {
        co_await Tell("success_issue_code");
    }
    // Needed on both outcomes, because AskUntilAccepted returns with the dialog still open.
    co_await dialog->Close();
}

Task<bool> TakeoverCodeIssuanceDialogView::CheckTakeoverPassword(std::string password) {
    // Too short a password is turned down without a server call, and false keeps the dialog open
    // for another try. The upper limit is set on the input field.
    if (std::ssize(password) < LocalAppConst::TakeOverPassCharacterMin) {
        co_await Tell("password_error");
        co_return false;
    }
    if (co_await _param->TakeOverPasswordPost(password) != 0) {
        co_return false;
    }
    // Stored only after the server has accepted it, so that IsLinked marks the code route from
    // then on.
    _param->TakeoverPass = password;
    co_return true;
}

Task<> TakeoverCodeIssuanceDialogView::Connect(TakeoverAuthType type) {
    Disposable pause = InputGuard::BlockBackKey();
    const std::string token = co_await SignIn(type);
    // An empty token skips the server call through the short circuit, and ends in the same message
    // as a refusal by the server.
    const bool isConnected = !token.empty() && co_await _param->ConnectExtAccount(static_cast<int>(type), token);
    // Released by hand, as the block would otherwise last until the player had answered the
    // message.
    pause.Dispose();
    co_await Tell(isConnected ? "success_connect_ext_account" : "failed_connect_ext_account");
}

Task<> TakeoverCodeIssuanceDialogView::Disconnect(TakeoverAuthType type) {
    if (!co_await CommonDialog::ShowConfirmDialog(TextManager::Get("check_disconnect_ext_account_title"),
                                                  TextManager::Get("check_disconnect_ext_account"))) {
        co_return;
    }
    // Taken after the question, so the block covers only the server call.
    Disposable pause = InputGuard::BlockBackKey();
    const bool isDisconnected = co_await _param->DisconnectExtAccount(static_cast<int>(type));
    pause.Dispose();
    co_await Tell(isDisconnected ? "success_disconnect_ext_account" : "failed_disconnect_ext_account", type);
}

Task<> TakeoverCodeIssuanceDialogView::Tell(const std::string& key, TakeoverAuthType type) {
    return OpenTakeOverCommonDialog(TextManager::Get(key + "_title"), TextAbout(key, type));
}

} // namespace Quor
