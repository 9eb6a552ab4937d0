#include "outgame/equipment/equip_model.h"

#include "outgame/shell/not_available.h"

namespace Quor {

// TODO(outgame/characters): the agent detail dialog and the grade-up dialog.
Task<> EquipModel::OnClickChangeChara(int selectId) {
    return ShowNotAvailable();
}

Task<> EquipModel::ShowGradeUpDialog(std::function<void(int)> gradeUpIconAction) {
    return ShowNotAvailable();
}

} // namespace Quor
