#pragma once

#include "base/ordered_map.h"
#include "base/shared_list.h"
#include "protocol/local_app_const.h"
#include "protocol/models/inventory.h"
#include "protocol/schema/fwd.h"

#include <vector>

/// What the workshop makes of gear and items. The client shows it and the server pays it.
namespace Quor::WorkshopRules {

using Piece = Shared<Server::Models::UserEquipment>;

constexpr int PiecesPerSynthesis = 3;

/// What it cost to raise a piece to its level, without campaigns.
struct LevelCosts {
    int Gold = 0;
    int ItemId = 0;
    int ItemQuantity = 0;
};

LevelCosts SumLevelCosts(const MasterData::EquipmentLevels& levels, int groupId, int reachedLevel);

/// Quantities by item. The costs come back only in the items that the row lists.
OrderedMap<int, int> DisassemblyYield(const MasterData::Disassembly& row, const LevelCosts& costs);

/// The one whose level a synthesis keeps: the last of those with the highest.
Piece UsedPiece(const SharedList<Piece>& pieces);

std::vector<Server::Models::ItemObject> MaterialsOf(const MasterData::Recipe& recipe);

/// The elements that a stone can give; none for any other item.
std::vector<LocalAppConst::AttributeType> AttributesOfStone(int itemId);

} // namespace Quor::WorkshopRules
