/*
 * Registers the AbilityPresenter component, whose methods are defined inline in its header.
 */
#include "outgame/characters/ability_presenter.h"

namespace Quor {

REGISTER_COMPONENT(AbilityPresenter);

} // namespace Quor
