/*
 * Finds items, rarities, recipes and disassemblies in the loaded tables. Recipes are searched from
 * the material side through one shared test, so the three recipe lookups agree on what using an
 * item means. Nothing is cached; each call goes to the table anew.
 */
#include "masterdata/queries/items.h"

#include "masterdata/queries/tables.h"
#include "protocol/local_app_const.h"
#include "protocol/schema/disassemblies.h"
#include "protocol/schema/items.h"
#include "protocol/schema/rarities.h"
#include "protocol/schema/recipes.h"

#include <algorithm>

namespace Quor::MasterUtility {

using namespace MasterData;

namespace {

Item FindItemStandingFor(int category, int valueId) {
    // `Value1` alone would not do, since its meaning depends on the category.
    return GetTable<Items>().First(
        [&](const Item& item) { return item.Category() == category && item.Value1() == valueId; });
}

bool UsesMaterial(const Recipe& recipe, int itemId) {
    return std::ranges::count(recipe.MaterialItemList(), itemId) > 0;
}

} // namespace

Item GetItem(int id) {
    return GetTable<Items>().Find(id);
}

Item GetItemEquipment(int valueId) {
    return FindItemStandingFor(LocalAppConst::ItemCategory::EquipmentId, valueId);
}

Item GetItemComic(int comicId) {
    return FindItemStandingFor(LocalAppConst::ItemCategory::ComicId, comicId);
}

Recipe GetRecipe(int itemId) {
    return GetTable<Recipes>().First([&](const Recipe& recipe) { return UsesMaterial(recipe, itemId); });
}

std::vector<Recipe> GetRecipes(int itemId) {
    return GetTable<Recipes>().Where([&](const Recipe& recipe) { return UsesMaterial(recipe, itemId); });
}

std::optional<std::vector<Recipe>> GetRecipe(const std::vector<int>& itemIds) {
    // An empty request would fit every recipe, so it is answered with `nullopt`, apart from the
    // empty vector that means no recipe fits.
    if (itemIds.empty()) {
        return std::nullopt;
    }
    return GetTable<Recipes>().Where([&](const Recipe& recipe) {
        // Asking for {5, 5} is the same as asking for {5}, as amounts are not compared.
        return std::ranges::all_of(itemIds, [&](int itemId) { return UsesMaterial(recipe, itemId); });
    });
}

Disassembly GetDisassembly(int equipmentId) {
    return GetTable<Disassemblies>().First(&Disassembly::BaseItemId, equipmentId);
}

Rarity GetRarity(int id) {
    return GetTable<Rarities>().Find(id);
}

} // namespace Quor::MasterUtility
