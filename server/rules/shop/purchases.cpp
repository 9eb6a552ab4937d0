/*
 * Turns a signed store receipt into goods, once for each order. SettleOrder reads the order, finds
 * its tier by product and compares that with the tier asked for; a mismatch there is thrown as a
 * refusal. Settle then grants the goods, pays the running bonuses and records the order, or
 * answers with a state that says why it did not. The recorded orders serve both to recognise
 * repeats and to add up the month's spending.
 */
#include "server/rules/shop/purchases.h"

#include "protocol/reward_columns.h"
#include "protocol/schema/purchase_bonus_campaigns.h"
#include "protocol/schema/tiers.h"
#include "protocol/wire/formatter.h"
#include "server/rules/shop/store_goods.h"

namespace Quor::LocalServer {
namespace {

using Models::UserPurchaseBonusCampaign;

constexpr int MonthsInYear = 12;

struct AgeBand {
    int YoungerThan;
    int MonthlyYen;
};
// Must run from the youngest band up, as the first match wins: a player of 15 gets 5,000, one of
// 18 gets 20,000, and from 20 on no band matches.
constexpr AgeBand AgeBands[] = {{16, 5'000}, {20, 20'000}};

StorePurchaseData ReadOrder(const std::string& receipt, const std::string& signature) {
    Require(signature == StoreSignatureOf(receipt), Code::SignatureVerificationFailed);
    try {
        auto order = Json::Deserialize<StorePurchaseData>(receipt);
        // The order id is what marks an order as used, so a receipt without one cannot be settled.
        Require(!order.OrderId.empty(), Code::SignatureVerificationFailed);
        return order;
    } catch (const Json::ParseError&) {
        throw Refusal{Code::SignatureVerificationFailed};
    }
}

MasterData::Tier TierOf(const Player& player, const StorePurchaseData& order) {
    const auto tier = player.Data.Get<MasterData::Tiers>().First(&MasterData::Tier::AndProductId, order.ProductId);
    Require(tier.IsValid(), Code::CantPurchaseItem);
    return tier;
}

/// The rewards are not listed as received, since the client shows them in a dialog of their own.
void PayPurchaseBonuses(Player& player) {
    for (const auto& record : RunningPurchaseBonuses(player)) {
        // Sets the mark and reads the old one in a single step, so each campaign pays once. The
        // record is shared with the account, where the mark stays.
        if (std::exchange(record->IsGetBonus, LocalAppConst::On) == LocalAppConst::On) {
            continue;
        }
        const auto row = player.Data.Get<MasterData::PurchaseBonusCampaigns>().Find(record->PurchaseBonusCampaignId);
        for (const auto& item : RewardColumns(row)) {
            player.Give(item->ItemId, item->ItemCount, item->ItemAttribute);
        }
    }
}

PurchaseResponceState Settle(Player& player, const StorePurchaseData& order, const MasterData::Tier& tier) {
    const auto buyer = player.Accounts.FindByOrder(order.OrderId);
    // The order must have been made for this account and must not be recorded for another. Having
    // no buyer yet is the normal case of a new order.
    if (order.ObfuscatedAccountId != ObfuscatedAccountIdOf(player.User.Id) || (buyer && buyer != player.User.Id)) {
        return PurchaseResponceState::Failed;
    }
    if (buyer) {
        // The client may never have seen the first reply.
        player.ReportAllPossessions();
        return PurchaseResponceState::Allready;
    }
    // The month's limit is the client's to keep: here the money has been taken.
    Require(player.Account.BirthDate, Code::UserBirthDateNotSet);
    // The order is not recorded on this path, so the same receipt can be settled later, for
    // example once the next season's pass is on sale.
    if (!GrantStoreGoods(player, tier.Id())) {
        return PurchaseResponceState::OldReceipt;
    }
    PayPurchaseBonuses(player);
    // Comes after the grant, so an order whose goods were refused is not marked as used.
    player.Accounts.AddOrder(player.User.Id, order.OrderId, tier.Japanese(), player.Now);
    return PurchaseResponceState::Succese;
}

} // namespace

int AgePurchaseLimit(const Player& player) {
    if (const auto& birthDate = player.Account.BirthDate) {
        for (const AgeBand& band : AgeBands) {
            // For the first band this is 192 months after birth. The comparison is strict, so on
            // the 16th birthday itself the next band applies.
            if (ToDate(player.Now) < birthDate->AddMonths(band.YoungerThan * MonthsInYear)) {
                return band.MonthlyYen;
            }
        }
    }
    // Also the answer when no birth date is set; Settle refuses a new order in that case.
    return 0;
}

int MonthlyPurchased(const Player& player) {
    return static_cast<int>(player.Accounts.YenSpentSince(player.User.Id, StartOfMonth(player.Now)));
}

// Adds a record for each open campaign that lacks one, so that campaigns not yet taken are listed
// too.
Records<UserPurchaseBonusCampaign> RunningPurchaseBonuses(Player& player) {
    Records<UserPurchaseBonusCampaign> running;
    for (const auto& row : player.Data.Get<MasterData::PurchaseBonusCampaigns>()) {
        if (!player.IsOpen(row)) {
            continue;
        }
        auto& records = player.Account.PurchaseBonuses;
        auto record = FindBy(records, &UserPurchaseBonusCampaign::PurchaseBonusCampaignId, row.Id());
        if (!record) {
            record = player.Add(records);
            record->PurchaseBonusCampaignId = row.Id();
        }
        running.push_back(record);
    }
    return running;
}

int TierOfReceipt(const Player& player, const std::string& receipt, const std::string& signature) {
    return TierOf(player, ReadOrder(receipt, signature)).Id();
}

Shared<Models::PurchaseState> SettleOrder(Player& player, const std::string& receipt, const std::string& signature,
                                          int tierId) {
    const StorePurchaseData order = ReadOrder(receipt, signature);
    const MasterData::Tier tier = TierOf(player, order);
    // Keeps a receipt for one product from being redeemed for another.
    Require(tier.Id() == tierId, Code::CantPurchaseItem);
    return Share(Models::PurchaseState{.Id = order.OrderId, .State = static_cast<int>(Settle(player, order, tier))});
}

} // namespace Quor::LocalServer
