/*
 * Plays gachas for items, for an ad or for a store receipt, and opens the next box of a box gacha.
 * Without a receipt, the play is checked, paid and drawn here; with one, it goes to the purchase
 * rules under the gacha's store tier. PlayGacha then collects the awards waiting on the player as
 * the prizes and lists the gachas last, so that the list reflects the play.
 */
#include "protocol/gacha_price.h"
#include "server/endpoint.h"
#include "server/rules/shop/gachas.h"
#include "server/rules/shop/purchases.h"

namespace Quor::LocalServer {
namespace {

using namespace Models;

constexpr int MaxPlays = 1000;

void TakeFreePlay(Player& player, const MasterData::Gacha& gacha, const PlayGachaRequest& request) {
    // One ad pays for one play, so a larger count is refused rather than cut down.
    Require(request.Count == 1, Code::InvalidArgument);
    player.CheckAdSkip(request.IsSkipAd);
    // The table gives the interval in hours: 2 times with an interval of 4 makes a stock of 2
    // plays and 4 hours.
    const Stock freePlays{gacha.AdsenseTimes(), gacha.AdsenseInterval() * Hour};
    freePlays.TakeOne(player.Now, GachaRecord(player, gacha)->AdRecoveredAt, Code::ActionPointAdCountShorten);
}

/// All plays are paid with the item that the price of one play picks, as the client has shown.
void Charge(Player& player, const MasterData::Gacha& gacha, int plays) {
    const auto held = FindBy(player.Account.Items, &UserItem::ItemId, gacha.PayItemId1());
    // A player without a record of the item counts as holding 0.
    const GachaPrice price = GachaPrice::Of(*FromRow<Gacha>(gacha), held ? held->ItemCount : 0);
    // No price was found. If the gacha names a first payment item, the player holds too little; if
    // it names none, it is not sold for items.
    Require(price.ItemId > 0, gacha.PayItemId1() > 0 ? Code::UserItemCountShorten : Code::CantPurchaseItem);
    // Widened before multiplying, because a price of 3,000,000 for 1000 plays makes 3,000,000,000,
    // more than a 32-bit int can hold.
    player.Spend(price.ItemId, std::int64_t{price.Quantity} * plays);
}

PlayGachaResponse PlayForItems(Player& player, const PlayGachaRequest& request) {
    Require(request.Count >= 1 && request.Count <= MaxPlays, Code::InvalidArgument);
    const MasterData::Gacha gacha = PlayableGacha(player, request.GachaId, request.Count);
    // The ad flag counts only if the gacha offers ad plays. Otherwise the play is charged in
    // items.
    if (request.IsUseAd == LocalAppConst::On && gacha.AdsenseTimes() > 0) {
        TakeFreePlay(player, gacha, request);
    } else {
        Charge(player, gacha, request.Count);
    }
    DrawPrizes(player, gacha, request.Count);

    auto reply = player.Report<PlayGachaResponse>();
    reply.MonthlyPurchased = MonthlyPurchased(player);
    return reply;
}

PlayGachaResponse PlayForMoney(Player& player, const PlayGachaRequest& request) {
    const int tierId = player.Data.Get<MasterData::Gachas>().Find(request.GachaId).TierId();
    return RedeemReceipt<PlayGachaResponse>(player, request, tierId);
}

PlayGachaResponse PlayGacha(Player& player, const PlayGachaRequest& request) {
    PlayGachaResponse reply = request.Receipt.empty() ? PlayForItems(player, request) : PlayForMoney(player, request);
    reply.GachaItems = player.TakeAwards();
    ListGachas(player, reply);
    return reply;
}

UnlockNextBoxGachaResponse UnlockNextBoxGacha(Player& player, const UnlockNextBoxGachaRequest& request) {
    OpenNextBox(player, PlayableGacha(player, request.GachaId));
    UnlockNextBoxGachaResponse reply;
    ListGachas(player, reply);
    return reply;
}

const Endpoints GachaEndpoints{
    {"/gacha/play_gacha", PlayGacha},
    {"/gacha/unlock_next_box_gacha", UnlockNextBoxGacha},
};

} // namespace
} // namespace Quor::LocalServer
