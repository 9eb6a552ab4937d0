#pragma once

#include "title/takeover/takeover_view.h"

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
class TakeoverCodeIssuanceDialogView final : public TakeoverViewBase<TakeoverCodeIssuanceDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/title/takeover_code_issuance_dialog";

private:
    void SetParameters(Shared<TakeoverCodeIssuanceDialogParameter> param) override;
    Task<> RunRoute(TakeoverAuthType type) override;
    bool IsLinked(TakeoverAuthType type) const;
    void SetConnectExtAccount();
    Task<> ShowTakeoverCodeDialog();
    Task<bool> CheckTakeoverPassword(std::string password);
    Task<> Connect(TakeoverAuthType type);
    Task<> Disconnect(TakeoverAuthType type);
    /// The message under the key, titled with the text of the key followed by "_title".
    static Task<> Tell(const std::string& key, TakeoverAuthType type = TakeoverAuthType::Normal);
};

} // namespace Quor
