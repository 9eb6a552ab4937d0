/*
 * Lets the player link outside accounts and obtain a take-over code, through one dialog and the
 * server calls behind it. Opening the dialog first fetches the linked accounts and then a code,
 * and the dialog's callbacks lead back to the same request methods. Replies about linked accounts
 * are passed on to UpdateExtAccount, while the password and code requests only hand their result
 * to the caller.
 */
#include "outgame/home/home_model.h"

#include "app/dialogs/custom_dialog.h"
#include "network/endpoints/account.h"
#include "title/takeover/takeover_code_issuance_dialog.h"

namespace Quor {

using namespace Server::Account;

Task<> HomeModel::ShowAccountDialog() {
    if (!co_await RequestConnectExtAccountList()) {
        co_return;
    }
    const TakeoverCode code = co_await RequestTakeoverCode();
    if (code.ResultCode != 0) {
        co_return;
    }
    // The callbacks hold a Ref to the model rather than a raw this, since the dialog calls them
    // later, while this coroutine is suspended.
    const Ref<HomeModel> self = this;
    co_await CustomDialog<TakeoverCodeIssuanceDialogView>::Show(Share(TakeoverCodeIssuanceDialogParameter{
        .TakeoverPass = code.Password,
        .ConnectExtAccount = [self](int authType,
                                    std::string token) { return self->ConnectExtAccount(authType, token); },
        .DisconnectExtAccount = [self](int authType) { return self->RequestDisconnectExtAccount(authType); },
        .TakeOverPasswordPost = [self](std::string password) { return self->RequestTakeoverPassword(password); },
        .TakeOverCodePost = [self] { return self->RequestTakeoverCode(); },
    }));
}

Task<bool> HomeModel::ConnectExtAccount(int authType, std::string idTocken) {
    const auto [response, ok] =
        co_await CallApi(AccountConnectExtAccountPost, {.AuthType = authType, .IdToken = idTocken});
    if (ok) {
        UpdateExtAccount(response.Data->ConnectAuthTypeList);
    }
    co_return ok;
}

Task<bool> HomeModel::RequestDisconnectExtAccount(int authType) {
    const auto [response, ok] = co_await CallApi(AccountDisconnectExtAccountPost, {.AuthType = authType});
    if (ok) {
        UpdateExtAccount(response.Data->ConnectAuthTypeList);
    }
    co_return ok;
}

Task<bool> HomeModel::RequestConnectExtAccountList() {
    const auto [response, ok] = co_await CallApi(AccountGetConnectExtAccountListPost);
    if (ok) {
        UpdateExtAccount(response.Data->ConnectAuthTypeList);
    }
    co_return ok;
}

Task<int> HomeModel::RequestTakeoverPassword(std::string password) {
    const auto [response, ok] = co_await CallApi(AccountSetTakeOverPasswordPost, {.TakeOverPass = password});
    // Success is reported as 0, so the caller gets the outcome and the server's code in one int.
    co_return ok ? 0 : response.ResultCode;
}

Task<TakeoverCode> HomeModel::RequestTakeoverCode() {
    const auto [response, ok] = co_await CallApi(AccountGetTakeOverCodePost);
    // On failure only the first field is given, the server's code. ShowAccountDialog tests it
    // before it touches the password.
    if (!ok) {
        co_return {response.ResultCode};
    }
    co_return {0, response.Data->TakeOverId, response.Data->TakeOverPass};
}

} // namespace Quor
