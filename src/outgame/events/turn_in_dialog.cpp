#include "outgame/events/turn_in_dialog.h"

namespace Quor {

REGISTER_COMPONENT(TurnInDialogView);

} // namespace Quor
