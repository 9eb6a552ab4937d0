#pragma once

#include "protocol/schema/gacha_item_sets.h"
#include "protocol/schema/gachas.h"
#include "server/rules/player/player.h"

// Which gachas a player may play, and the draws themselves. Paying is the endpoint's business.
namespace Quor::LocalServer {

/// How likely one rarity is, against the others of its draw.
struct RarityWeight {
    int Rarity = 0;
    int Share = 0;

    int Weight() const { return Share; }
};

/// The rarities that can come up: of an ordinary prize, or of one of the last few of a play.
std::vector<RarityWeight> RarityWeights(const MasterData::Gacha& gacha, bool isBonus);
std::vector<MasterData::GachaItemSet> PrizesOf(const GameData& data, const MasterData::Gacha& gacha, int rarity);

bool IsBox(const MasterData::Gacha& gacha);
Shared<Models::UserGacha> GachaRecord(Player& player, const MasterData::Gacha& gacha);

/// Those that are open, unlocked and within their limit.
std::vector<MasterData::Gacha> PlayableGachas(Player& player);
/// Refuses any other, and more plays than its limit allows.
MasterData::Gacha PlayableGacha(Player& player, int gachaId, int plays = 1);

/// Counts the plays and awards each prize apart. Refuses more plays than a box holds.
void DrawPrizes(Player& player, const MasterData::Gacha& gacha, int plays);
/// Refuses unless there is a next box and every featured prize is drawn.
void OpenNextBox(Player& player, const MasterData::Gacha& gacha);

/// The draws of every prize of a box gacha, even of those never drawn: the client keeps old counts over an empty list.
Records<Models::UserBoxGachaItem> BoxRecords(Player& player, const MasterData::Gacha& gacha);

/// Fills a reply's lists, which replace the client's.
template <class Reply>
void ListGachas(Player& player, Reply& reply) {
    for (const MasterData::Gacha& gacha : PlayableGachas(player)) {
        reply.Gachas.push_back(FromRow<Models::Gacha>(gacha));
        reply.UserGachas.push_back(GachaRecord(player, gacha));
        if constexpr (requires { reply.UserBoxGachaItems; }) {
            reply.UserBoxGachaItems.Append(BoxRecords(player, gacha));
        }
    }
}

} // namespace Quor::LocalServer
