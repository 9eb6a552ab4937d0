/*
 * Copies four balances from the user store into their texts whenever the parameters are set; they
 * do not follow later changes.
 */
#include "settings/setting_veyr_crystal_detail_dialog.h"

#include "engine/ui/graphics/text.h"
#include "persistence/stores/user_data_store.h"

namespace Quor {

REGISTER_COMPONENT(SettingVeyrCrystalDetailDialogView);

void SettingVeyrCrystalDetailDialogView::SetParameters(Shared<Parameter> param) {
    const auto user = GetDataStore<UserDataStore>();
    _crystalNum->SetText(std::to_string(user->Crystal.Value()));
    _freeCrystalNum->SetText(std::to_string(user->FreeCrystal.Value()));
    // The plain names differ in meaning: Crystal is the paid balance, but Gold is the free one and
    // PremiumGold the paid.
    _goldNum->SetText(std::to_string(user->PremiumGold.Value()));
    _freeGoldNum->SetText(std::to_string(user->Gold.Value()));
}

} // namespace Quor
