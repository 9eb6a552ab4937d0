/*
 * Tells whether a value is in a filter's lists. An empty list gives false here, so a caller has to
 * test for emptiness first to treat it as no restriction.
 */
#include "outgame/equipment/equip_filter.h"

#include <algorithm>

namespace Quor {

bool EquipFilter::HasAttribute(LocalAppConst::AttributeType attribute) const {
    return std::ranges::count(FilterAttributes, attribute) > 0;
}

bool EquipFilter::HasRarity(int rarity) const {
    return std::ranges::count(FilterRarities, rarity) > 0;
}

bool EquipFilter::HasKind(Kind kind) const {
    return std::ranges::any_of(FilterEquips, [&](const Kind& listed) {
        return kind.first == LocalAppConst::EquipmentType::Weapon ? listed == kind : listed.first == kind.first;
    });
}

} // namespace Quor
