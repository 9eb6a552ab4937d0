/*
 * Shows the settings dialog, signals the character off while it is up, and goes to the title once
 * it is disposed if the language changed.
 */
#include "outgame/home/home_model.h"

#include "app/dialogs/custom_dialog.h"
#include "settings/setting_dialog.h"

namespace Quor {

Task<> HomeModel::ShowSettings() {
    auto menu = co_await CustomDialog<SettingDialogView>::Open();
    IsShowCharaAction.Send(false);
    const bool isLanguageChanged = co_await menu->YesOrNo(menu->ChangeSelectLanguage());
    IsShowCharaAction.Send(true);
    co_await menu->Close();
    menu.Dispose();
    if (isLanguageChanged) {
        TransitionTitle(); // Which loads every text again.
    }
}

} // namespace Quor
