#pragma once

#include "platform/services/store.h"
#include "protocol/local_app_const.h"

namespace Quor {

/// The kind of goods that a tier buys, which decides the server call that grants them.
enum class PurchaseType { Non, Veyra, SeasonPass, Gacha, DailyPack, ShopItem, VeyraPack, ADSkip };

/// What the master tables sell in the store.
namespace StoreGoods {

PurchaseType GetPurchaseType(int tierId);
PurchaseType GetPurchaseShopType(LocalAppConst::ShopType shopType);

/// One for each tier, named by the tier's id.
std::vector<StoreProduct> Products();

} // namespace StoreGoods
} // namespace Quor
