/*
 * Shows the home menu with its badges and reports what the player taps as one stream of menu
 * types. Choosing starts nothing here: the opener listens to the stream and acts on the value, for
 * which the static methods open the support pages and the crystal details.
 */
#include "outgame/home/dialogs/menu_dialog.h"

#include "app/dialogs/custom_dialog.h"
#include "engine/ui/controls/button.h"
#include "framework/utility/utils.h"
#include "masterdata/queries/constants.h"
#include "network/web_address.h"
#include "persistence/stores/user_data_store.h"
#include "settings/page_list_dialogs.h"
#include "settings/setting_veyr_crystal_detail_dialog.h"

namespace Quor {

REGISTER_COMPONENT(MenuDialogView);

void MenuDialogView::SetParameters(Shared<Parameter> param) {
    _loginBonusNoticeObject->SetActive(param->IsBadgeLoginBonus);
    _comicNoticeObject->SetActive(param->IsBadgeManga);
}

Stream<MenuType> MenuDialogView::OnChoice() const {
    Stream<MenuType> choices = OnClickClose().MapTo(MenuType::None);
    // Each pass wraps the stream so far, so a tap on any entry or on close arrives through the one
    // result.
    for (const Entry& entry : _entryList) {
        choices = choices.Merge(entry.Button->OnClick().MapTo(entry.Type));
    }
    return choices;
}

Task<> MenuDialogView::OnClickSettingSupport() {
    return CustomDialog<SettingSupportDialogView>::Show();
}

Task<> MenuDialogView::OnClickSettingVeyrCrystal() {
    return CustomDialog<SettingVeyrCrystalDetailDialogView>::Show();
}

void MenuDialogView::OnClickSupportInquiry() {
    // The player's `ViewId` is read at the moment of the call.
    Utils::OpenURL(WebAddress::WithViewId(MasterUtility::GetConstString("url_support"),
                                          GetDataStore<UserDataStore>()->ViewId.Value()));
}

} // namespace Quor
