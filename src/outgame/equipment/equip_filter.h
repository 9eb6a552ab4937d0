#pragma once

#include "protocol/local_app_const.h"

#include <utility>
#include <vector>

namespace Quor {

/// The orders of the owned equipment. The choice is saved.
enum class EquipSortType { Kind, Rarity, Level };

constexpr const char* StoredAs(EquipSortType) {
    return "EquipModel+EquipSortType";
}

/// Which pieces the grid shows: those that match one value of every list that is not empty.
struct EquipFilter {
    /// The category matters only for weapons.
    using Kind = std::pair<LocalAppConst::EquipmentType, LocalAppConst::WeaponCategory>;

    bool IsEmpty() const { return FilterAttributes.empty() && FilterRarities.empty() && FilterEquips.empty(); }
    bool HasAttribute(LocalAppConst::AttributeType attribute) const;
    bool HasRarity(int rarity) const;
    bool HasKind(Kind kind) const;

    std::vector<LocalAppConst::AttributeType> FilterAttributes;
    std::vector<int> FilterRarities;
    std::vector<Kind> FilterEquips;
};

} // namespace Quor
