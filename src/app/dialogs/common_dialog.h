#pragma once

#include "base/log.h"
#include "base/shared.h"
#include "engine/async/task.h"

#include <string>

namespace Quor {

enum class Size { Small, Medium, Large };

/// What the stock dialog shows. A button without a text is hidden.
// TODO(app): the remaining members, and the base class of dialog parameters.
struct CommonDialogParameter {
    Size DialogSize = Size::Small;
    bool IsError = false;
    bool IsSystemDialog = false;
    bool IsModal = false;
    std::string Title;
    std::string Message;
    std::string PositiveButtonText;
    std::string NegativeButtonText;
};

/// Notices and questions that need no dialog of their own.
class CommonDialog {
public:
    // TODO(app): show it.
    static Task<> ShowErrorDialog(std::string title, std::string message, Size dialogSize = Size::Small) {
        Log::Warning(title + ": " + message);
        co_return;
    }

    /// Opens the stock dialog and closes it at the first click: true for the positive button, false for the neutral,
    /// icon or negative one.
    // TODO(app): show it. Until then the last button answers.
    static Task<bool> Ask(Shared<CommonDialogParameter> parameter) {
        Log::Warning(parameter->Title + ": " + parameter->Message);
        co_return parameter->NegativeButtonText.empty();
    }
};

} // namespace Quor
