/*
 * Answers the client's requests about agents and the party: reading both, saving a party, raising
 * an agent's grade and buying an agent. The table at the end ties each handler to its path. The
 * handlers that change an agent check their conditions first, then take payment, then change the
 * account, and build the reply last from the changed account. Buying splits in two by the row's
 * price type: a store receipt or the player's items.
 */
#include "protocol/schema/veyra_grades.h"
#include "protocol/schema/veyras.h"
#include "server/endpoint.h"
#include "server/rules/battle/party.h"
#include "server/rules/rewards/deeds.h"
#include "server/rules/shop/purchases.h"
#include "server/rules/tables/campaigns.h"

namespace Quor::LocalServer {
namespace {

using namespace Models;

GetUserPartyResponse GetUserParty(Player& player) {
    return {.UserParty = player.Account.Party};
}

GetUserVeyraListResponse GetUserVeyraList(Player& player) {
    return {.UserVeyras = player.Account.Veyras, .UserEquipments = player.Account.Equipments};
}

void SetUserParty(Player& player, const SetUserPartyRequest& request) {
    SetParty(player, request.UserParty);
}

ReinforceVeyraResponse ReinforceVeyra(Player& player, const ReinforceVeyraRequest& request) {
    const auto veyra = FindBy(player.Account.Veyras, &UserVeyra::Id, request.UserVeyraId);
    Require(veyra && veyra->Grade < player.User.Level && veyra->Grade < player.Data.Int("veyra_grade_limit"),
            Code::VeyraCannotReinforce);
    // The row is looked up by the grade to be reached, not the present one: an agent at grade 3
    // pays the price listed for grade 4.
    const auto price = player.Data.Get<MasterData::VeyraGrades>().First(&MasterData::VeyraGrade::Grade,
                                                                        static_cast<int>(veyra->Grade) + 1);
    // The table may have no row for the next grade even below the limit. This has to come before
    // the first Spend, which reads its amounts from that row.
    Require(price.IsValid(), Code::VeyraCannotReinforce);

    constexpr auto Target = TargetQuestType::CharacterEnhancement;
    player.Spend(LocalAppConst::ItemId::FreeGold, Discounted(player, price.Gold(), CampaignType::Gold, Target));
    player.Spend(price.RequireItem(), Discounted(player, price.RequireItemQuantity(), CampaignType::Material, Target));
    ++veyra->Grade;
    CountDeed(player, Deed::GradeUpAgent);

    auto reply = player.Report<ReinforceVeyraResponse>();
    reply.UserVeyra = veyra;
    reply.UserItem = FindBy(player.Account.Items, &UserItem::ItemId, price.RequireItem());
    return reply;
}

// An agent already owned is not on sale, so repeating a purchase for items fails here, before
// BuyForItems spends anything.
bool IsOnSale(const Player& player, const MasterData::Veyra& row) {
    return row.SaleType() != LocalAppConst::VeyraSaleType::Gacha && player.IsOpen(row) &&
           !FindBy(player.Account.Veyras, &UserVeyra::VeyraId, row.Id());
}

PurchaseVeyraResponse BuyForItems(Player& player, const MasterData::Veyra& row) {
    Require(IsOnSale(player, row), Code::CantPurchaseVeyra);
    player.Spend(row.RequirePriceType(), row.RequirePriceValue());
    player.GiveVeyra(row.Id());

    auto reply = player.Report<PurchaseVeyraResponse>();
    reply.UserItem = FindBy(player.Account.Items, &UserItem::ItemId, row.RequirePriceType());
    reply.MonthlyPurchased = MonthlyPurchased(player);
    return reply;
}

PurchaseVeyraResponse PurchaseVeyra(Player& player, const PurchaseVeyraRequest& request) {
    const auto row = player.Data.Get<MasterData::Veyras>().Find(request.VeyraId);
    const bool hasStorePrice = row.RequirePriceType() == 0;
    // A receipt must be present exactly when the price type is 0. Price type 0 without a receipt
    // is refused, and so is any other price type with one.
    Require(row.IsValid() && hasStorePrice == !request.Receipt.empty(), Code::CantPurchaseVeyra);

    // The price value has two meanings: the store tier when a receipt pays, and the number of
    // items otherwise.
    auto reply = hasStorePrice ? RedeemReceipt<PurchaseVeyraResponse>(player, request, row.RequirePriceValue())
                               : BuyForItems(player, row);
    // Looked up only now because the account gains the record during the purchase.
    reply.UserVeyra = FindBy(player.Account.Veyras, &UserVeyra::VeyraId, row.Id());
    // BuyForItems has already filled in the item that paid, so only the receipt path needs one
    // here.
    if (hasStorePrice) {
        reply.UserItem = FindBy(player.Account.Items, &UserItem::ItemId, player.WorthOfAgent().ItemId);
    }
    if (reply.UserVeyra) {
        reply.UserEquipment = FindBy(player.Account.Equipments, &UserEquipment::EquipUserVeyraId, reply.UserVeyra->Id);
    }
    return reply;
}

const Endpoints CharacterEndpoints{
    {"/character/get_user_party", GetUserParty},  {"/character/get_user_veyra_list", GetUserVeyraList},
    {"/character/set_user_party", SetUserParty},  {"/character/reinforce_veyra", ReinforceVeyra},
    {"/character/purchase_veyra", PurchaseVeyra},
};

} // namespace
} // namespace Quor::LocalServer
