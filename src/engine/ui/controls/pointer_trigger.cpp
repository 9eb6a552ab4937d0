/*
 * Registers the two trigger components, whose handlers stand in the header.
 */
#include "engine/ui/controls/pointer_trigger.h"

namespace Quor {

REGISTER_COMPONENT(PointerTrigger);
REGISTER_COMPONENT(DragTrigger);

} // namespace Quor
