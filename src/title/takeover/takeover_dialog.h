#pragma once

#include "protocol/models/account.h"
#include "title/takeover/takeover_view.h"

namespace Quor {

/// The account that a take-over would bring; none after a failure.
struct TakeoverCheck {
    int ResultCode = 0;
    Shared<Server::Models::User> User;
};

/// The opener lends the dialog its server calls.
struct TakeoverDialogParameter : DialogParameterBase {
    std::function<Task<TakeoverCheck>(Server::Models::CheckTakeOverDataRequest)> RequestCheckTakeoverDataFunc;
    std::function<Task<int>(Server::Models::TakeOverDataRequest)> RequestTakeoverFunc;
    int PlatformId = 0;
};

/// Moves an account from another device onto this one.
class TakeoverDialogView final : public TakeoverViewBase<TakeoverDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/title/takeover_dialog";

    /// The account has been taken over.
    Subject<> TakeoverObservable;

private:
    using Credentials = Server::Models::CheckTakeOverDataRequest;

    Task<> RunRoute(TakeoverAuthType type) override;
    Task<> OpenTakeOverCodeDialog();
    Task<bool> TakeoverToPassCode(std::string code, std::string password);
    Task<> TakeoverToPlatform(TakeoverAuthType type);
    /// Checks whose account it is, and then takes it over.
    Task<bool> TakeOver(Credentials credentials);
    static Task<bool> OpenCheckPlatformDialog(TakeoverAuthType type);
    static Task<> ShowFailure(TakeoverAuthType type);
};

} // namespace Quor
