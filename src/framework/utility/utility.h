#pragma once

#include "base/ordered_map.h"
#include "base/shared.h"

#include <functional>
#include <optional>
#include <string>

namespace Quor::Server::Models {
struct UserEquipment;
}

namespace Quor::Utility {

// Chance

/// True with a chance of `rate` percent.
bool Draw(int rate);
bool LotteryByThousandthRate(int thousandthRate);
bool LotteryBool();

/// The value, off by up to `randomRate` of itself either way.
float CalcRandomFluctuation(float value, float randomRate);

/// Draws an integer from `min` up to, but not including, `max`.
using RandomRange = std::function<int(int min, int max)>;

/// Draws up to `count` different ids by weight and appends them. Without `range` it uses the engine's chance.
void Lottery(OrderedMap<int, int> weights, std::vector<int>& drawnIds, int count, const RandomRange& range = {});

/// The same from a seeded source, such as the battle's lottery.
template <class Source>
    requires requires(Source source) { source.Range(0, 1); }
void Lottery(OrderedMap<int, int> weights, std::vector<int>& drawnIds, int count, Source& source) {
    Lottery(std::move(weights), drawnIds, count, [&](int min, int max) { return source.Range(min, max); });
}

// Currencies and prices

bool IsCurrencyGold(int itemId);
bool IsCurrencyCrystal(int itemId);
bool IsPaidCrystal(int itemId);
bool IsPaidGold(int itemId);

/// Against all gold for a gold id, and against all crystal for any other.
bool CanBuy(int currencyItemId, int price);
/// The same against the paid part alone.
bool CanOnlyPaidBuy(int currencyItemId, int price);
/// Against what the player holds of that very currency or item.
bool CanItemBuy(int itemId, int price);
int GetItemCount(int itemId);

/// A quantity, in red when the player cannot pay it. The first marks a price in paid currency as such.
std::string GetItemPriceText(int paymentItemId, int paymentItemQuantity);
std::string GetItemText(int paymentItemId, int paymentItemQuantity);

/// Item ids and quantities, with the cost of the equipment's levels given back. Nothing if it cannot be taken apart.
std::optional<OrderedMap<int, int>> GetDisassembleItem(const Server::Models::UserEquipment& userEquipment);

// The rest

/// Frames of authored animation, 30 to the second.
float ToSeconds(int frame);

/// 125 gives "12.5".
std::string GetPerMillePercentageText(int perMilleValue);

/// "RRGGBB".
std::string GetHtmlStringRGB(int red, int green, int blue);

constexpr int GetPlatformId() {
    return 2;
}

constexpr std::string_view GetPlatformName() {
    return "Android";
}

/// To be thrown for a value that a switch does not handle.
std::logic_error MakeCaseDefaultException(std::string_view value, const std::type_info& type);

template <class Enum>
std::logic_error MakeCaseDefaultException(Enum value) {
    return MakeCaseDefaultException(std::to_string(static_cast<long>(value)), typeid(Enum));
}

} // namespace Quor::Utility
