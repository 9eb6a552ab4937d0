/*
 * Decides which gachas a player may play and draws their prizes. An ordinary play picks a rarity
 * by weight and then a prize of that rarity, while a box gacha draws without putting back from a
 * numbered box. DrawPrizes counts the plays and chooses between the two ways; it checks no play
 * limit, so a caller that wants one goes through PlayableGacha first. The play counts and the
 * current box number are kept in the player's gacha record, and the copies drawn of each box prize
 * in a record of its own.
 */
#include "server/rules/shop/gachas.h"

#include "protocol/schema/box_gacha_item_sets.h"
#include "protocol/schema/equipments.h"
#include "protocol/schema/items.h"
#include "server/rules/battle/chapters.h"
#include "server/rules/rewards/deeds.h"

#include <algorithm>

namespace Quor::LocalServer {
namespace {

using BoxPrize = MasterData::BoxGachaItemSet;

// A limit of 0 means none. The plays asked for are counted in: with a limit of 10 and 8 already
// played, 2 more pass and 3 do not.
bool IsWithinLimit(Player& player, const MasterData::Gacha& gacha, int plays) {
    return gacha.PlayLimit() == 0 || GachaRecord(player, gacha)->ResetPlayCount + plays <= gacha.PlayLimit();
}

bool IsPlayable(Player& player, const MasterData::Gacha& gacha, int plays = 1) {
    const bool isUnlocked = gacha.ConditionChapterId() == 0 || IsCleared(player, gacha.ConditionChapterId());
    return player.IsOpen(gacha) && isUnlocked && IsWithinLimit(player, gacha, plays);
}

int DrawAttribute(Player& player, const MasterData::Gacha& gacha, const MasterData::Item& item) {
    using LocalAppConst::AttributeType;
    // Value1 is read as an equipment id, which holds for equipment alone, so the category is
    // tested first and the lookup skipped for other items.
    const bool isWeapon =
        item.Category() == LocalAppConst::ItemCategory::EquipmentId &&
        player.Data.Get<MasterData::Equipments>().Find(item.Value1()).Type() == LocalAppConst::EquipmentType::Weapon;
    if (!isWeapon || gacha.IsAddAttribute() == 0) {
        return static_cast<int>(AttributeType::Normal);
    }
    // The draw takes in the whole range from Tree to Water, so the attributes that may come up
    // have to stay in one unbroken run of enum values.
    return player.Dice.Between(static_cast<int>(AttributeType::Tree), static_cast<int>(AttributeType::Water));
}

// Serves the prizes of ordinary and box gachas alike, which share these column names. An agent
// that the player already owns is replaced by the prize's exchange item.
template <class Prize>
void AwardPrize(Player& player, const MasterData::Gacha& gacha, const Prize& prize) {
    const auto item = player.Data.Get<MasterData::Items>().Find(prize.ItemId());
    if (player.OwnsAgentOf(item.Id())) {
        player.AwardApart(prize.ExchangeItemId(), prize.ExchangeItemQuantity());
    } else {
        player.AwardApart(item.Id(), prize.ItemQuantity(), DrawAttribute(player, gacha, item));
    }
}

void PlayOnce(Player& player, const MasterData::Gacha& gacha) {
    for (int toDraw = gacha.DischargeQuantity(); toDraw > 0; --toDraw) {
        // toDraw counts down, so the bonus weights fall to the last prizes of a play. With 10
        // prizes of which 1 is a bonus, toDraw runs from 10 to 1 and the test holds just for the
        // tenth.
        const bool isBonus = toDraw <= gacha.BonusDischargeQuantity();
        // The rarity is settled before the prize, so adding prizes to a rarity does not make that
        // rarity come up more often.
        const int rarity = player.Dice.Pick(RarityWeights(gacha, isBonus)).Rarity;
        AwardPrize(player, gacha, player.Dice.Pick(PrizesOf(player.Data, gacha, rarity)));
    }
}

/// Those of all its boxes.
std::vector<BoxPrize> BoxPrizesOf(const Player& player, const MasterData::Gacha& gacha) {
    return player.Data.Get<MasterData::BoxGachaItemSets>().Where(&BoxPrize::GroupId, gacha.ItemSetsGroupId());
}

// The result is empty when the gacha has no such box, which is how HasNextBox finds the end.
std::vector<BoxPrize> PrizesInBox(const Player& player, const MasterData::Gacha& gacha, std::int64_t box) {
    std::vector<BoxPrize> prizes = BoxPrizesOf(player, gacha);
    std::erase_if(prizes, [box](const BoxPrize& prize) { return prize.BoxNumber() != box; });
    return prizes;
}

// Adds the record if there is none yet, so even reading a count through here can grow the
// account's list. FindOrAdd is given just the prize's id, hence the gacha's id is filled in
// afterwards.
Shared<Models::UserBoxGachaItem> BoxRecord(Player& player, const MasterData::Gacha& gacha, const BoxPrize& prize) {
    const auto record =
        player.FindOrAdd(player.Account.BoxGachaItems, &Models::UserBoxGachaItem::BoxGachaItemSetId, prize.Id());
    record->GachaId = gacha.Id();
    return record;
}

/// One entry for every draw that the player's box still holds.
std::vector<BoxPrize> LeftInBox(Player& player, const MasterData::Gacha& gacha) {
    std::vector<BoxPrize> left;
    for (const BoxPrize& prize : PrizesInBox(player, gacha, GachaRecord(player, gacha)->Number)) {
        // A prize with a DrawQuantity of 5 and a Count of 3 goes in twice, so an even pick over
        // the list favours prizes with more copies left. One that is used up adds nothing.
        for (auto drawn = BoxRecord(player, gacha, prize)->Count; drawn < prize.DrawQuantity(); ++drawn) {
            left.push_back(prize);
        }
    }
    return left;
}

// Looks just one number ahead, so boxes must be numbered without gaps: a gacha with boxes 1, 2 and
// 4 ends at box 2.
bool HasNextBox(Player& player, const MasterData::Gacha& gacha) {
    return !PrizesInBox(player, gacha, GachaRecord(player, gacha)->Number + 1).empty();
}

void DrawFromBox(Player& player, const MasterData::Gacha& gacha, int draws) {
    std::vector<BoxPrize> left = LeftInBox(player, gacha);
    // All draws come from the current box. With 4 entries left, 10 draws are refused and not
    // carried on into the next box.
    Require(draws <= std::ssize(left), Code::CantPurchaseItem);
    for (; draws > 0; --draws) {
        const auto drawn = left.begin() + player.Dice.Between(0, static_cast<int>(left.size()) - 1);
        // The iterator is used for the record and the award before the erase, which invalidates
        // it. The count and the erase together keep the list in step with the records, so the list
        // need not be built again for each draw.
        ++BoxRecord(player, gacha, *drawn)->Count;
        AwardPrize(player, gacha, *drawn);
        left.erase(drawn);
    }
    // Emptying a box moves the player on at once. The last box stays current when empty, and
    // further draws from it are refused above.
    if (left.empty() && HasNextBox(player, gacha)) {
        ++GachaRecord(player, gacha)->Number;
    }
}

} // namespace

std::vector<RarityWeight> RarityWeights(const MasterData::Gacha& gacha, bool isBonus) {
    std::vector<RarityWeight> weights{
        {LocalAppConst::Rarity::Veyra, isBonus ? gacha.BonusRarityWeightVeyra() : gacha.RarityWeightVeyra()},
        {LocalAppConst::Rarity::Legend, isBonus ? gacha.BonusRarityWeightR5() : gacha.RarityWeightR5()},
        {LocalAppConst::Rarity::Epic, isBonus ? gacha.BonusRarityWeightR4() : gacha.RarityWeightR4()},
        {LocalAppConst::Rarity::Rare, isBonus ? gacha.BonusRarityWeightR3() : gacha.RarityWeightR3()},
        {LocalAppConst::Rarity::NoCommon, isBonus ? gacha.BonusRarityWeightR2() : gacha.RarityWeightR2()},
        {LocalAppConst::Rarity::Common, isBonus ? gacha.BonusRarityWeightR1() : gacha.RarityWeightR1()},
    };
    // A rarity without a share cannot come up, so it is left out of the list altogether.
    std::erase_if(weights, [](const RarityWeight& weight) { return weight.Share <= 0; });
    return weights;
}

std::vector<MasterData::GachaItemSet> PrizesOf(const GameData& data, const MasterData::Gacha& gacha, int rarity) {
    return data.Get<MasterData::GachaItemSets>().Where(
        [&](const auto& prize) { return prize.GroupId() == gacha.ItemSetsGroupId() && prize.Rarity() == rarity; });
}

bool IsBox(const MasterData::Gacha& gacha) {
    return gacha.Category() == LocalAppConst::GachaCategory::BoxEventGacha;
}

Shared<Models::UserGacha> GachaRecord(Player& player, const MasterData::Gacha& gacha) {
    const auto record = player.FindOrAdd(player.Account.Gachas, &Models::UserGacha::GachaId, gacha.Id());
    // Boxes are counted from 1, so a lower number, as in a record that has not been used, is
    // raised to the first box.
    record->Number = std::max<std::int64_t>(record->Number, 1);
    return record;
}

std::vector<MasterData::Gacha> PlayableGachas(Player& player) {
    return player.Data.Get<MasterData::Gachas>().Where([&](const auto& gacha) { return IsPlayable(player, gacha); });
}

MasterData::Gacha PlayableGacha(Player& player, int gachaId, int plays) {
    const auto gacha = player.Data.Get<MasterData::Gachas>().Find(gachaId);
    Require(gacha.IsValid(), Code::CantPurchaseItem);
    // IsPlayable tests this again, but a closed gacha is to be refused with a code of its own.
    Require(player.IsOpen(gacha), Code::EventNotOpen);
    Require(IsPlayable(player, gacha, plays), Code::CantPurchaseItem);
    return gacha;
}

void DrawPrizes(Player& player, const MasterData::Gacha& gacha, int plays) {
    const auto record = GachaRecord(player, gacha);
    record->ResetPlayCount += plays;
    record->TotalPlayCount += plays;
    record->LastPlayAt = ToDate(player.Now);
    // The deed counts prizes, not plays: 3 plays of 10 prizes add 30. The cast makes the product
    // 64 bits wide.
    CountDeed(player, Deed::OpenTreasureBox, std::int64_t{plays} * gacha.DischargeQuantity());

    if (IsBox(gacha)) {
        // The plays are joined into one lot, so 2 plays of 5 prizes need 10 entries left in the
        // current box.
        return DrawFromBox(player, gacha, plays * gacha.DischargeQuantity());
    }
    for (int play = 0; play < plays; ++play) {
        PlayOnce(player, gacha);
    }
}

void OpenNextBox(Player& player, const MasterData::Gacha& gacha) {
    Require(IsBox(gacha) && HasNextBox(player, gacha), Code::CantPurchaseItem);
    constexpr auto featured = LocalAppConst::BoxGachaItemSetType::Featured;
    // Prizes that are not featured may remain. They are given up, since LeftInBox looks at the
    // current number alone and nothing here lowers it.
    Require(std::ranges::count(LeftInBox(player, gacha), featured, &BoxPrize::Type) == 0, Code::CantPurchaseItem);
    ++GachaRecord(player, gacha)->Number;
}

// Goes through all boxes and not just the current one, adding records that are missing. For a
// gacha without boxes the list is empty.
Records<Models::UserBoxGachaItem> BoxRecords(Player& player, const MasterData::Gacha& gacha) {
    Records<Models::UserBoxGachaItem> records;
    if (IsBox(gacha)) {
        for (const BoxPrize& prize : BoxPrizesOf(player, gacha)) {
            records.push_back(BoxRecord(player, gacha, prize));
        }
    }
    return records;
}

} // namespace Quor::LocalServer
