/*
 * Answers which box of a box gacha the player is on, what it holds and how many draws remain. The
 * prize rows are read once, at construction, while the player's box number and drawn counts are
 * looked up again on each call, so one instance follows later changes to them.
 */
#include "outgame/gacha/box_stock.h"

#include "base/numeric.h"
#include "masterdata/queries/shops.h"
#include "outgame/gacha/treasure_box_data.h"
#include "persistence/stores/reply_stores.h"
#include "protocol/local_app_const.h"

#include <algorithm>

namespace Quor {

BoxStock::BoxStock(const Models::Gacha& gacha)
    : _gachaId(gacha.Id), _prizes(MasterUtility::GetBoxGachaItemSet(gacha.ItemSetsGroupId)) {}

int BoxStock::CurrentBox() const {
    const auto record = TreasureBoxData::GetUserGacha(_gachaId);
    // Without a record, or with a number below 1, the player counts as being in box 1.
    return std::max(record ? WrapToInt(record->Number) : 0, 1);
}

int BoxStock::BoxCount() const {
    // The maximum of an empty range is undefined, hence the check first.
    return _prizes.empty() ? 0 : std::ranges::max(_prizes, {}, &Prize::BoxNumber).BoxNumber();
}

std::vector<BoxStock::Prize> BoxStock::Prizes(int box) const {
    std::vector<Prize> prizes = _prizes;
    std::erase_if(prizes, [box](const Prize& prize) { return prize.BoxNumber() != box; });
    return prizes;
}

std::vector<BoxStock::Prize> BoxStock::FeaturedPrizes(int box) const {
    std::vector<Prize> prizes = Prizes(box);
    std::erase_if(prizes,
                  [](const Prize& prize) { return prize.Type() != LocalAppConst::BoxGachaItemSetType::Featured; });
    return prizes;
}

int BoxStock::Left(const Prize& prize) {
    const auto drawn = GetDataStore<GachaResultDataStore>()->UserBoxGachaItem.Find(
        [&](const auto& record) { return record->BoxGachaItemSetId == prize.Id(); });
    // No record means nothing drawn yet: a quantity of 5 leaves 5, and with a count of 2 it leaves
    // 3.
    return prize.DrawQuantity() - (drawn ? WrapToInt(drawn->Count) : 0);
}

int BoxStock::Left(int box) const {
    int left = 0;
    for (const Prize& prize : Prizes(box)) {
        left += Left(prize);
    }
    return left;
}

int BoxStock::Total(int box) const {
    int total = 0;
    for (const Prize& prize : Prizes(box)) {
        total += prize.DrawQuantity();
    }
    return total;
}

bool BoxStock::CanOpenNext(int box) const {
    // A box without featured prizes passes as soon as the next box has a prize row.
    return HasBox(box + 1) &&
           std::ranges::none_of(FeaturedPrizes(box), [](const Prize& prize) { return Left(prize) > 0; });
}

} // namespace Quor
