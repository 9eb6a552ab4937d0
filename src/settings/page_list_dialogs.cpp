/*
 * Registers the two list dialogs, which add no behaviour to their base.
 */
#include "settings/page_list_dialogs.h"

namespace Quor {

REGISTER_COMPONENT(SettingTermsDialogView);
REGISTER_COMPONENT(SettingSupportDialogView);

} // namespace Quor
