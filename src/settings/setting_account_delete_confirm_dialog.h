#pragma once

#include "engine/engine.h"

namespace Quor {

/// What the server wants to hear back before it deletes an account. Empty after a failure.
struct AccountDeleteCode {
    int ResultCode = 0;
    std::string Code;
};

struct SettingAccountDeleteConfirmDialogParameter {
    std::function<Task<AccountDeleteCode>()> GetAccountDeleteCode;
    std::function<Task<bool>(std::string code)> DeleteAccount;
};

/// The last question before an account is deleted.
// TODO(settings): the dialog, and the entry in the settings that leads to it.
class SettingAccountDeleteConfirmDialogView {
public:
    static Task<> Show(SettingAccountDeleteConfirmDialogParameter parameter) { return {}; }
};

} // namespace Quor
