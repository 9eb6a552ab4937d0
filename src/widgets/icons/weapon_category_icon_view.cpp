/*
 * Looks up a weapon category's row and loads the icon it names into the one image; the id is not
 * kept, so a new call simply replaces the picture.
 */
#include "widgets/icons/weapon_category_icon_view.h"

#include "app/assets/icon_loader.h"
#include "app/game_manager.h"
#include "engine/ui/graphics/image.h"
#include "masterdata/queries/weapons.h"
#include "protocol/schema/weapon_categories.h"

namespace Quor {

REGISTER_COMPONENT(WeaponCategoryIconView);

void WeaponCategoryIconView::SetWeaponCategory(int weaponCategoryId) {
    const std::string icon = MasterUtility::GetWeaponCategory(weaponCategoryId).Icon();
    GameManager::IconLoader().LoadWeaponCategoryIcon(_target, icon);
}

} // namespace Quor
