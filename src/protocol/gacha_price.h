#pragma once

#include "protocol/local_app_const.h"
#include "protocol/models/gacha.h"

namespace Quor {

/// What one play of a gacha costs.
struct GachaPrice {
    int ItemId = 0;
    int Quantity = 0;

    /// The first pay item if it is crystals or the player holds enough of it for one play, and otherwise the second.
    static GachaPrice Of(const Server::Models::Gacha& gacha, std::int64_t firstItemsHeld) {
        const int first = gacha.PayItemId1;
        const bool isCrystal = first == LocalAppConst::ItemId::Crystal || first == LocalAppConst::ItemId::FreeCrystal;
        if (isCrystal || firstItemsHeld >= gacha.PayItemNum1) {
            return {gacha.PayItemId1, gacha.PayItemNum1};
        }
        return {gacha.PayItemId2, gacha.PayItemNum2};
    }
};

} // namespace Quor
