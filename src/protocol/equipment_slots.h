#pragma once

#include "protocol/local_app_const.h"

/// Where an agent can wear equipment. Slots are numbered from 1 within their type.
namespace Quor::EquipmentSlots {

using LocalAppConst::EquipmentType;

constexpr bool IsMultiSlotEquipmentType(EquipmentType type) {
    return type == EquipmentType::Ring || type == EquipmentType::Familiar;
}

constexpr int Count(EquipmentType type) {
    return IsMultiSlotEquipmentType(type) ? 2 : 1;
}

/// The player's level at which a slot opens. `constant` looks up a game constant by its key.
template <class Constant>
int UnlockLevel(EquipmentType type, int slotNumber, Constant constant) {
    switch (type) {
    case EquipmentType::Familiar:
        return constant(slotNumber == 2 ? "enable_equipment_familiar2_level" : "enable_equipment_familiar1_level");
    case EquipmentType::Bracelet:
        return constant("enable_equipment_bracelet_level");
    case EquipmentType::Necklace:
        return constant("enable_equipment_neck_level");
    case EquipmentType::Special:
        return constant("enable_equipment_special_level");
    default:
        return 0;
    }
}

} // namespace Quor::EquipmentSlots
