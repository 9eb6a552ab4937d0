#pragma once

#include "protocol/store_receipt.h"
#include "server/rules/player/player.h"

namespace Quor::LocalServer {

/// What the player may spend in the store each month, in yen; 0 when there is no limit.
int AgePurchaseLimit(const Player& player);
/// What the player has spent there in this calendar month.
int MonthlyPurchased(const Player& player);

/// The player's records of the purchase bonuses that are running, taken or not.
Records<Models::UserPurchaseBonusCampaign> RunningPurchaseBonuses(Player& player);

/// The tier that a receipt has paid for. Refuses a receipt that is damaged or names no product.
int TierOfReceipt(const Player& player, const std::string& receipt, const std::string& signature);

/// `RedeemReceipt` without the reply.
Shared<Models::PurchaseState> SettleOrder(Player& player, const std::string& receipt, const std::string& signature,
                                          int tierId);

/// The one rule for every endpoint that takes money. `tierId` is the tier of the thing asked for.
///
///     if (!request.Receipt.empty()) {
///         auto reply = RedeemReceipt<PurchaseDailyPackResponse>(player, request, pack.TierId());
///         ...                                          // whatever else this reply lists
///     }
///
/// It grants one unit of the tier's goods (`store_goods.cpp`) and pays a running purchase bonus. The caller grants
/// nothing and checks no term, limit or ownership, since a repeated receipt has to be answered too. Neither a repeat
/// nor another account's order is a refusal: they grant nothing, and the reply's "purchase_states" says so.
template <class Reply, class Request>
Reply RedeemReceipt(Player& player, const Request& request, int tierId) {
    const auto state = SettleOrder(player, request.Receipt, request.Signature, tierId);
    auto reply = player.Report<Reply>();
    reply.PurchaseStates = {state};
    reply.MonthlyPurchased = MonthlyPurchased(player);
    reply.UserPurchaseBonusCampaigns = RunningPurchaseBonuses(player);
    return reply;
}

} // namespace Quor::LocalServer
