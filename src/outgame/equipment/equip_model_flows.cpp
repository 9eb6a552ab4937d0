#include "outgame/equipment/equip_model.h"

namespace Quor {

// TODO(outgame/equipment): the detail dialog, the choice of a slot, auto-equip and the sort dialog.
Task<> EquipModel::OnClickEquipIcon(int userEquipmentId) {
    return {};
}

} // namespace Quor
