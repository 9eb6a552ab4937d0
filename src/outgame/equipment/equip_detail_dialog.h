#pragma once

#include "base/ordered_map.h"
#include "engine/engine.h"
#include "protocol/local_app_const.h"
#include "protocol/schema/equipments.h"

namespace Quor {

class Text;

/// Describes a piece of equipment.
// TODO(outgame/equipment): the dialog.
class EquipDetailDialogView final {
public:
    /// The piece's values at that level, each with the next level's gain unless `isLevelLimit`.
    static void SetStatusText(const MasterData::Equipment& equipment, int level, bool isLevelLimit,
                              LocalAppConst::EquipmentType equipmentType, Ref<Text> longWeaponAttackCountText,
                              Ref<Text> shortWeaponAttackCountText, Ref<Text> equipDetailStatusText);

    /// Adds every skill along the piece's line of upgrades, each with the rarity that first has it.
    static void AddEquipmentSkillIdRecursively(const MasterData::Equipment& equipment,
                                               OrderedMap<int, int>& skillIdDict, int recursiveCount);
};

} // namespace Quor
