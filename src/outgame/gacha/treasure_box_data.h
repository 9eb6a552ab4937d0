#pragma once

#include "protocol/models/fwd.h"
#include "protocol/models/gacha.h"

namespace Quor {

/// One gacha offer as the screens see it.
// TODO(outgame/gacha): the player's record, the choice of the pay item and the free plays.
class TreasureBoxData {
public:
    explicit TreasureBoxData(Shared<Models::Gacha> gacha) : Data(std::move(gacha)) {}

    Shared<Models::Gacha> Data;
    int PayItemId = 0;
};

} // namespace Quor
