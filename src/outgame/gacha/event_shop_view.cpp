/*
 * Registers EventShopView as a component; its methods are defined in the header.
 */
#include "outgame/gacha/event_shop_view.h"

namespace Quor {

REGISTER_COMPONENT(EventShopView);

} // namespace Quor
