/*
 * Runs a battle from its plan to its reward. Starting one draws up the stages and drops and stores
 * them in the account, together with a transaction id that the later calls must name. Those calls
 * settle the battle, sell revivals, pay roulette wheels and sell a merchant's packs. What has been
 * paid is noted in the battle, so that a client that lost a reply can repeat its request without
 * paying or earning twice.
 */
#include "protocol/schema/chapters.h"
#include "protocol/schema/npcs.h"
#include "protocol/schema/roulettes.h"
#include "protocol/schema/shop_packs.h"
#include "server/endpoint.h"
#include "server/rules/battle/battle_plan.h"
#include "server/rules/battle/battle_result.h"
#include "server/rules/battle/chapters.h"
#include "server/rules/battle/party.h"

#include <algorithm>

namespace Quor::LocalServer {
namespace {

using namespace Models;
using LocalAppConst::RebirthCostType;

/// The first spin is free; the second is paid with an advertisement.
constexpr int AdSpin = 1;

bool IsRunning(const Battle& battle) {
    return battle.State == static_cast<int>(APIBattleState::Starting);
}

// An account holds one battle at a time. An id from an earlier one no longer matches and is
// refused, and past this check the account's battle is not null.
Battle& BattleOf(Player& player, std::string_view transactionId) {
    const auto& battle = player.Account.Battle;
    Require(battle && battle->TransactionId == transactionId, Code::InvalidBattleTransactionId);
    return *battle;
}

// Stage numbers in requests start at 1: with five stages, 3 becomes index 2, while 0 and 6 are
// refused.
std::size_t StageIndex(const Battle& battle, int stageNumber) {
    Require(stageNumber >= 1 && stageNumber <= battle.Stages.Count(), Code::InvalidBattleLog);
    return static_cast<std::size_t>(stageNumber - 1);
}

/// A battle that was never finished is simply given up.
StartBattleResponse StartBattle(Player& player, const StartBattleRequest& request) {
    const auto chapter = player.Data.Get<MasterData::Chapters>().Find(request.ChapterId);
    // The request's party is set before the battle is planned from the player.
    SetParty(player, request.UserParty);
    EnterChapter(player, chapter);
    // Replaces the former battle, whatever its state, and with it the transaction id, the ledgers
    // and the revivals left.
    const auto battle = player.Account.Battle = Share(PlanBattle(player, chapter));
    return {
        .TransactionId = battle->TransactionId,
        .User = player.Account.User,
        .StageWaves = battle->Stages,
        .StageDropItems = battle->Drops,
    };
}

/// A client that missed the reply asks again. It gets the same outcome and the whole inventory, and no second pay.
/// Until then its player may have resumed the battle, where revivals no longer cost anything and wheels no longer pay.
template <class Reply, class Request>
Reply EndBattle(Player& player, const Request& request, bool isRetreat) {
    Battle& battle = BattleOf(player, request.TransactionId);
    // Read before settling, because it also decides further down whether the whole inventory goes
    // out.
    const bool isRepeat = !IsRunning(battle);
    if (!isRepeat) {
        // A repeated request is answered from the stored outcome, so it is not held to a log or a
        // valid stage number.
        Require(request.BattleLog, Code::InvalidBattleLog);
        const int stageNumber = battle.Stages[StageIndex(battle, request.StageNumber)]->StageNumber;
        SettleBattle(player, battle, {stageNumber, *request.BattleLog, isRetreat});
    }
    auto reply = player.Report<Reply>();
    reply.BattleState = battle.State;
    reply.ReceiveItems = battle.Loot;
    if (isRepeat) {
        reply.UserItems = player.Account.Items;
        reply.UserEquipments = player.Account.Equipments;
    }
    return reply;
}

FinishBattleResponse FinishBattle(Player& player, const FinishBattleRequest& request) {
    auto reply = EndBattle<FinishBattleResponse>(player, request, false);
    // `EndBattle` has already refused a missing battle, so the pointer can be followed here.
    reply.ClearRank = player.Account.Battle->ClearRank;
    reply.ReceiveClearRankRewardItems = player.Account.Battle->RankRewards;
    return reply;
}

CancelBattleResponse CancelBattle(Player& player, const CancelBattleRequest& request) {
    return EndBattle<CancelBattleResponse>(player, request, true);
}

// The free and the advertised revivals are two stocks, each with its own size, interval and
// recovery time in the user. Crystals have no such limit and cost a set amount.
void PayForRevival(Player& player, const RebirthBattleRequest& request) {
    const GameData& data = player.Data;
    switch (static_cast<RebirthCostType>(request.CostType)) {
    case RebirthCostType::Free:
        return Stock{data.Int("free_resurrection"), data.Int("free_resurrection_interval") * Hour}.TakeOne(
            player.Now, player.User.FreeResurrectionRecoveredAt, Code::CantRebirth);
    case RebirthCostType::AD:
        // Checked first, so that a refused skip does not use up an advertised revival.
        player.CheckAdSkip(request.IsSkipAd);
        return Stock{data.Int("ad_resurrection"), data.Int("ad_resurrection_interval") * Hour}.TakeOne(
            player.Now, player.User.AdResurrectionRecoveredAt, Code::CantRebirth);
    case RebirthCostType::Crystal:
        return player.Spend(LocalAppConst::ItemId::FreeCrystal, data.Int("resurrection_gem"));
    default:
        throw Refusal{Code::InvalidArgument};
    }
}

/// A client that logs in anew and asks for a revival when none is left has missed the reply to the last one. It gets
/// what it has already paid for, once.
RebirthBattleResponse RebirthBattle(Player& player, const RebirthBattleRequest& request) {
    Battle& battle = BattleOf(player, request.TransactionId);
    const auto& paidIn = battle.RevivalLogin;
    if (!IsRunning(battle)) {
        return {.ResurrectionTimes = battle.RevivalsLeft, .User = player.Account.User};
    }
    // Say the last revival is paid in login A, which leaves 0 and notes A. Asking again in A is
    // refused. After login B the times differ, so the revival is granted without pay and the note
    // is cleared, and one more request is refused.
    if (battle.RevivalsLeft == 0 && paidIn && paidIn != player.User.LastLoginAt) {
        battle.RevivalLogin.reset();
    } else {
        // The count is tested before the payment and lowered after it, so a player with no
        // revivals left pays nothing and a failed payment costs no revival.
        Require(battle.RevivalsLeft > 0, Code::CantRebirth);
        PayForRevival(player, request);
        --battle.RevivalsLeft;
        battle.RevivalLogin = player.User.LastLoginAt;
    }
    return {.ResurrectionTimes = battle.RevivalsLeft, .User = player.Account.User};
}

/// The client repeats its last spin counts in later stages, so a count means something only where there is a wheel.
void PaySpins(Player& player, const SharedList<int>& prizes, int spins, int& spinsPaid) {
    const GameData& data = player.Data;
    const Stock ads{data.Int("npc_roulette_adsense_times"), data.Int("npc_roulette_adsense_interval") * Minute};
    // Goes on from the spins already paid. With three prizes and a count of 2, the first request
    // pays indexes 0 and 1, and the same request again pays nothing. A count of 5 stops at the
    // third prize.
    for (; spinsPaid < std::min(spins, prizes.Count()); ++spinsPaid) {
        // The index is zero-based, so this is the second spin. A refusal here ends the request
        // unsaved, and a first prize given in the same loop is dropped with it.
        if (spinsPaid == AdSpin) {
            ads.TakeOne(player.Now, player.User.RouletteAdRecoveredAt, Code::RouletteAdCountShorten);
        }
        const auto prize = data.Get<MasterData::Roulettes>().Find(prizes.at(spinsPaid));
        // A prize of another gift type gives nothing, but its spin still counts as paid.
        if (prize.GiftType() == LocalAppConst::GiftType::Item) {
            player.Give(prize.Gift(), prize.GiftValue());
        }
    }
}

ReceiveNpcItemResponse ReceiveNpcItem(Player& player, const ReceiveNpcItemRequest& request) {
    Battle& battle = BattleOf(player, request.TransactionId);
    const std::size_t index = StageIndex(battle, request.StageNumber);
    const StageWave& stage = *battle.Stages[index];
    // Each stage has its own ledger, with separate counts for the wave's wheel and the stage's.
    // `PaySpins` raises them in place.
    StageLedger& ledger = battle.Ledgers[index];
    // Once the battle is over the request still gets its report, but no wheel pays.
    if (IsRunning(battle)) {
        PaySpins(player, stage.WaveRouletteIds, request.WaveRouletteType, ledger.WaveSpinsPaid);
        PaySpins(player, stage.StageRouletteIds, request.StageRouletteType, ledger.StageSpinsPaid);
    }
    return player.Report<ReceiveNpcItemResponse>();
}

bool IsOnSale(const Player& player, const Battle& battle, const StageWave& stage, const MasterData::ShopPack& pack) {
    const auto sellsIt = [&](const MasterData::Npc& npc) {
        return npc.Type() == MasterConst::NPCType::Merchant && npc.ValueB() == pack.ShopId();
    };
    // Packs with a price tier or an advertisement count are not sold here, as the purchase below
    // takes payment in items alone.
    const bool costsAnItem = pack.TierId() <= 0 && pack.AdsenseTimes() <= 0;
    // The pack must belong to the shop of a merchant who visits this very stage, so a pack id from
    // another shop is refused.
    return pack.IsValid() && costsAnItem && player.IsOpen(pack) &&
           std::ranges::any_of(VisitorsOf(player.Data, battle.ChapterId, stage), sellsIt);
}

ReceiveNpcItemResponse PurchaseNpcItem(Player& player, const PurchaseNpcItemRequest& request) {
    Battle& battle = BattleOf(player, request.TransactionId);
    const std::size_t index = StageIndex(battle, request.StageNumber);
    const auto pack = player.Data.Get<MasterData::ShopPacks>().Find(request.ShopPackId);
    Require(IsOnSale(player, battle, *battle.Stages[index], pack), Code::CantPurchaseItem);

    SharedList<int>& bought = battle.Ledgers[index].PacksBought;
    // A pack sells once per stage. A repeated request skips payment and award and gets the report,
    // while the same pack in another stage is a new purchase.
    if (!bought.Contains(pack.Id())) {
        player.Spend(pack.PaymentItemId1(), pack.PaymentItemQuantity1());
        player.AwardShopItems(pack.ShopItemGroupKey());
        bought.push_back(pack.Id());
    }
    return player.Report<ReceiveNpcItemResponse>();
}

// Starting needs plain session access, since no battle is under way whose month could apply. The
// others keep to the tables under which the battle was planned.
const Endpoints BattleEndpoints{
    {"/battle/start_battle", StartBattle},
    {"/battle/finish_battle", FinishBattle, Access::Battle},
    {"/battle/cancel_battle", CancelBattle, Access::Battle},
    {"/battle/rebirth_battle", RebirthBattle, Access::Battle},
    {"/battle/receive_npc_item", ReceiveNpcItem, Access::Battle},
    {"/battle/purchase_npc_item", PurchaseNpcItem, Access::Battle},
};

} // namespace
} // namespace Quor::LocalServer
