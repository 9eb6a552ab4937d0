#include "outgame/events/event_presenter.h"

namespace Quor {

REGISTER_COMPONENT(EventPresenter);

} // namespace Quor
