#include "outgame/equipment/equip_presenter.h"

#include "outgame/equipment/equip_model.h"

namespace Quor {

REGISTER_COMPONENT(EquipModel);
REGISTER_COMPONENT(EquipPresenter);

} // namespace Quor
