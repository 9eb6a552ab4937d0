#pragma once

#include "app/dialogs/common_dialog_view.h"
#include "app/dialogs/custom_dialog.h"

#include <string>

namespace Quor {

/// Notices and questions that need no dialog of their own. Texts are passed as they are shown, not by key.
class CommonDialog {
public:
    using Holder = DialogViewHolder<CommonDialogView>;

    // These finish when the dialog has closed.

    static Task<> ShowNoticeDialog(std::string title, std::string message, std::string alertMessage = {},
                                   Size size = Size::Small, bool isError = false, std::string buttonIcon = {});
    static Task<> ShowNoticeDialog(std::string title, std::string message, Size size);
    /// A notice that also shows the player's crystals.
    static Task<> ShowHasCrystalNoticeDialog(std::string title, std::string message, std::string alertMessage = {},
                                             Size size = Size::Small, bool isError = false,
                                             std::string buttonIcon = {});
    static Task<> ShowErrorDialog(std::string title, std::string message, Size dialogSize = Size::Small);
    static Task<> ShowSystemNoticeDialog(std::string title, std::string message, std::string alertMessage = {});
    /// Only its OK button closes it.
    static Task<> ShowCommonDialog(std::string title, std::string message, Size dialogSize = Size::Medium);
    static Task<bool> ShowConfirmDialog(std::string title, std::string message, std::string alertMessage = {},
                                        Size dialogSize = Size::Medium);
    /// True when the player agrees and the server says that purchases are open.
    static Task<bool> ShowHasCrystalDialog(std::string title, std::string message, bool isUseCrystal,
                                           std::string alertMessage = {}, bool isModalClickable = true,
                                           Size dialogSize = Size::Medium);
    /// Any stock dialog, until the first click: true for the positive button, false for the neutral, icon or negative.
    static Task<bool> Ask(Shared<CommonDialogParameter> parameter);

    // These finish when it has opened. Await the view's `OnClickDismiss` or `OnAnswer`, and then its `Close`.

    static Task<Holder> OpenNoticeDialog(std::string title, std::string message, std::string alertMessage = {},
                                         Size size = Size::Medium, bool isSystem = false, bool isError = false,
                                         std::string buttonIcon = {}, bool isShowCrystal = false);
    static Task<Holder> OpenErrorDialog(std::string title, std::string message, Size dialogSize = Size::Small);
    static Task<Holder> OpenSystemNoticeDialog(std::string title, std::string message, std::string alertMessage = {});
    /// A button text that is left out is the standard one.
    static Task<Holder> OpenConfirmDialog(std::string title, std::string message, std::string alertMessage = {},
                                          std::string positiveText = {}, std::string negativeText = {},
                                          Size dialogSize = Size::Medium, bool isShowCrystal = false);
    /// With a single button and a close button.
    static Task<Holder> OpenCofirmCommonDialog(std::string title, std::string message, Size size = Size::Small,
                                               std::string buttonIcon = {}, std::string neutralButtonText = {},
                                               bool isShowCrystal = false);

private:
    static Task<> CloseWhenDismissed(Task<Holder> opening);
    static Task<bool> CloseWhenAnswered(Task<Holder> opening, bool isModalClickable);
};

} // namespace Quor
