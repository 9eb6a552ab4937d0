/*
 * Holds the workshop's arithmetic and choices as functions without state of their own.
 * SumLevelCosts adds up what the levels of a piece cost, and its result feeds DisassemblyYield,
 * which returns those costs on top of the row's fixed items. The other functions pick the
 * surviving piece, list a recipe's materials and map a stone to its elements.
 */
#include "protocol/workshop_rules.h"

#include "base/numeric.h"
#include "protocol/schema/disassemblies.h"
#include "protocol/schema/equipment_levels.h"
#include "protocol/schema/recipes.h"

namespace Quor::WorkshopRules {
namespace {

using LocalAppConst::ItemId;

// Changes an existing entry only; an item that is not in the map is dropped.
void AddIfListed(OrderedMap<int, int>& items, int itemId, int quantity) {
    if (const auto entry = items.find(itemId); entry != items.end()) {
        entry->second = WrappingAdd(entry->second, quantity);
    }
}

} // namespace

LevelCosts SumLevelCosts(const MasterData::EquipmentLevels& levels, int groupId, int reachedLevel) {
    LevelCosts costs;
    // A row holds the cost of reaching its level, so level 1 costs nothing and level 3 sums rows 2
    // and 3. The first missing row ends the sum.
    for (int level = 2; level <= reachedLevel; ++level) {
        const MasterData::EquipmentLevel row =
            levels.First([&](const auto& step) { return step.GroupId() == groupId && step.Level() == level; });
        if (!row.IsValid()) {
            break;
        }
        costs.Gold = WrappingAdd(costs.Gold, row.RequireGold());
        costs.ItemQuantity = WrappingAdd(costs.ItemQuantity, row.RequireItemQuantity());
        // The last row read decides the item under which the quantities of all levels are counted.
        costs.ItemId = row.RequireItem();
    }
    return costs;
}

OrderedMap<int, int> DisassemblyYield(const MasterData::Disassembly& row, const LevelCosts& costs) {
    OrderedMap<int, int> items;
    const auto list = [&](int itemId, int quantity) {
        // An id of 0 or less marks an empty slot.
        if (itemId > 0) {
            items.emplace(itemId, quantity);
        }
    };
    list(row.CreateItemId1(), row.CreateItemQuantity1());
    list(row.CreateItemId2(), row.CreateItemQuantity2());
    list(row.CreateItemId3(), row.CreateItemQuantity3());
    // The row's items must be in the map by now. With 100 FreeGold listed and a gold cost of 50,
    // the yield is 150; with no FreeGold listed, the 50 is lost.
    AddIfListed(items, ItemId::FreeGold, costs.Gold);
    AddIfListed(items, costs.ItemId, costs.ItemQuantity);
    return items;
}

Piece UsedPiece(const SharedList<Piece>& pieces) {
    Piece used;
    for (const Piece& piece : pieces.View()) {
        // With >= a later piece wins a tie: levels 3, 5, 5 give the third. An empty list gives an
        // empty Piece.
        if (!used || piece->Level >= used->Level) {
            used = piece;
        }
    }
    return used;
}

std::vector<Server::Models::ItemObject> MaterialsOf(const MasterData::Recipe& recipe) {
    // The result has three entries in slot order, with unused slots not filtered out.
    return {{.ItemId = recipe.MaterialItem1(), .ItemCount = recipe.RequireQuantity1()},
            {.ItemId = recipe.MaterialItem2(), .ItemCount = recipe.RequireQuantity2()},
            {.ItemId = recipe.MaterialItem3(), .ItemCount = recipe.RequireQuantity3()}};
}

std::vector<LocalAppConst::AttributeType> AttributesOfStone(int itemId) {
    using enum LocalAppConst::AttributeType;
    switch (itemId) {
    case ItemId::GoldChangeAttribute:
        return {Gold};
    case ItemId::SoilChangeAttribute:
        return {Soil};
    case ItemId::TreeChangeAttribute:
        return {Tree};
    case ItemId::WaterChangeAttribute:
        return {Water};
    case ItemId::FireChangeAttribute:
        return {Fire};
    case ItemId::RandomChangeAttribute:
        // The random stone covers three elements, without Soil and Gold; the specified one covers
        // all five.
        return {Tree, Fire, Water};
    case ItemId::SpecifiedChangeAttribute:
        return {Tree, Fire, Soil, Gold, Water};
    default:
        return {};
    }
}

} // namespace Quor::WorkshopRules
