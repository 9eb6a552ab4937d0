/*
 * Registers GachaPanelView as a component; its methods are defined in the header.
 */
#include "outgame/gacha/gacha_panel_view.h"

namespace Quor {

REGISTER_COMPONENT(GachaPanelView);

} // namespace Quor
