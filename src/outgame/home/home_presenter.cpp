#include "outgame/home/home_presenter.h"

namespace Quor {

REGISTER_COMPONENT(HomePresenter);

} // namespace Quor
