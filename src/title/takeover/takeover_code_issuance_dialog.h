#pragma once

#include "app/dialogs/quor_dialog_view.h"

namespace Quor {

/// What another device needs to take the account over. After a failure both texts are empty.
struct TakeoverCode {
    int ResultCode = 0;
    std::string Id;
    std::string Password;
};

/// The opener lends the dialog its server calls.
struct TakeoverCodeIssuanceDialogParameter : DialogParameterBase {
    std::string TakeoverPass;
    std::function<Task<bool>(int authType, std::string idToken)> ConnectExtAccount;
    std::function<Task<bool>(int authType)> DisconnectExtAccount;
    std::function<Task<int>(std::string password)> TakeOverPasswordPost;
    std::function<Task<TakeoverCode>()> TakeOverCodePost;
};

/// Sets the take-over password and links outside accounts.
class TakeoverCodeIssuanceDialogView final : public QuorDialogViewBase<TakeoverCodeIssuanceDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/title/takeover_code_issuance_dialog";
};

} // namespace Quor
