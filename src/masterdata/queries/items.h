#pragma once

#include "protocol/schema/fwd.h"

#include <optional>
#include <vector>

namespace Quor::MasterUtility {

MasterData::Item GetItem(int id);
MasterData::Item GetItemEquipment(int valueId);
MasterData::Item GetItemComic(int comicId);
MasterData::Rarity GetRarity(int id);
/// Recipes are found by their materials.
MasterData::Recipe GetRecipe(int itemId);
std::vector<MasterData::Recipe> GetRecipes(int itemId);
/// The recipes that use all of the items; nothing at all when no item is given.
std::optional<std::vector<MasterData::Recipe>> GetRecipe(const std::vector<int>& itemIds);
MasterData::Disassembly GetDisassembly(int equipmentId);

} // namespace Quor::MasterUtility
