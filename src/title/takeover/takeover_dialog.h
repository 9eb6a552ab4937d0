#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "network/models/account.h"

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
class TakeoverDialogView final : public QuorDialogViewBase<TakeoverDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/title/takeover_dialog";

    /// The account has been taken over.
    Subject<> TakeoverObservable;
};

} // namespace Quor
