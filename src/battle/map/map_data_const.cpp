/*
 * Chooses between an asset's two addresses by the tutorial's state at each call.
 */
#include "battle/map/map_data_const.h"

#include "app/tutorial_manager.h"

namespace Quor::MapDataConst {

std::string_view VariantAddress::Current() const {
    return TutorialManager::Instance()->IsPlayTutorial() ? Tutorial : Normal;
}

} // namespace Quor::MapDataConst
