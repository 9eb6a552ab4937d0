#pragma once

#include "protocol/models/fwd.h"
#include "protocol/schema/box_gacha_item_sets.h"

#include <vector>

namespace Quor {

/// The boxes of a box gacha, and what the player has left in them according to the store.
class BoxStock {
public:
    using Prize = MasterData::BoxGachaItemSet;

    explicit BoxStock(const Models::Gacha& gacha);

    /// Boxes count from 1.
    int CurrentBox() const;
    int BoxCount() const;
    bool HasBox(int box) const { return !Prizes(box).empty(); }

    /// In the order of their rows.
    std::vector<Prize> Prizes(int box) const;
    std::vector<Prize> FeaturedPrizes(int box) const;

    /// These count draws.
    static int Left(const Prize& prize);
    int Left(int box) const;
    int Total(int box) const;

    /// Whether there is a box after this one, and every featured prize of this one is drawn.
    bool CanOpenNext(int box) const;

private:
    int _gachaId;
    std::vector<Prize> _prizes;
};

} // namespace Quor
