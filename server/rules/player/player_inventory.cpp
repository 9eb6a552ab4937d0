/*
 * Moves everything a player gains or spends. Give sorts an item by its id and then by its category
 * into experience, a balance, the pass, equipment, an agent, a comic or a stack, and the Award
 * methods add a list of gains for the reply on top. Spend takes from a balance, with its reserve
 * if it has one, or from a stack. Along the way the methods note changed stacks, new pieces and
 * agents, and any overflow, which Report later copies into the reply.
 */
#include "protocol/schema/equipments.h"
#include "protocol/schema/gacha_item_sets.h"
#include "protocol/schema/item_packs.h"
#include "protocol/schema/items.h"
#include "protocol/schema/shop_items.h"
#include "protocol/schema/veyras.h"
#include "server/rules/player/player.h"
#include "server/rules/rewards/deeds.h"

#include <algorithm>

namespace Quor::LocalServer {
namespace {

using LocalAppConst::ItemId;
namespace ItemCategory = LocalAppConst::ItemCategory;

/// The client keeps balances in 32 bits, and adds the free and the paid one.
constexpr std::int64_t MaxBalance = 999'999'999;

/// Null for an item that is no currency.
std::int64_t* BalanceOf(Models::User& user, int itemId) {
    // The names cross over for gold: the item Gold is kept in PremiumGold, and FreeGold in Gold.
    switch (itemId) {
    case ItemId::Crystal:
        return &user.Crystal;
    case ItemId::FreeCrystal:
        return &user.FreeCrystal;
    case ItemId::Gold:
        return &user.PremiumGold;
    case ItemId::FreeGold:
        return &user.Gold;
    default:
        return nullptr;
    }
}

/// The paid balance that makes up for a short free one.
std::int64_t* ReserveOf(Models::User& user, int itemId) {
    // Works one way only: a short free balance draws on the paid one, but a short paid balance
    // never draws on the free one.
    switch (itemId) {
    case ItemId::FreeCrystal:
        return &user.Crystal;
    case ItemId::FreeGold:
        return &user.PremiumGold;
    default:
        return nullptr;
    }
}

int StackLimitOf(const MasterData::Item& item) {
    // A limit of zero or less in the table means that only MaxBalance applies, which still fits an
    // int.
    return item.StackLimit() > 0 ? item.StackLimit() : MaxBalance;
}

// Throws where the rules need a row to go on, instead of refusing the request with a code as
// Require does.
template <class Row>
Row Existing(const Row& row, const char* table, int id) {
    if (!row.IsValid()) {
        throw std::logic_error(std::string("the table ") + table + " has no row " + std::to_string(id));
    }
    return row;
}

} // namespace

Models::ItemObject DrawFromPack(const Call& call, int groupId) {
    const auto candidates = call.Data.Get<MasterData::ItemPacks>().Where(
        [&](const auto& row) { return row.GroupId() == groupId && IsInTerm(call.Now, row.StartAt(), row.EndAt()); });
    if (candidates.empty()) {
        // AwardPack passes this item 0 on to Award, which ignores it.
        return {};
    }
    const auto drawn = call.Dice.Pick(candidates);
    return {.ItemId = drawn.ItemId(), .ItemCount = call.Dice.Between(drawn.QuantityMin(), drawn.QuantityMax())};
}

void Player::Give(int itemId, int count, int attribute) {
    if (itemId <= 0 || count <= 0) {
        return;
    }
    // Counts the full amount before it is known what the item is, so experience, currencies and
    // whatever a cap cuts off count as collected too.
    CountDeed(*this, Deed::CollectItem, count, itemId);
    if (itemId == ItemId::Exp) {
        return GiveExp(count);
    }
    if (std::int64_t* balance = BalanceOf(User, itemId)) {
        return AddCapped(*balance, count, MaxBalance);
    }

    // Experience and currencies have returned by now, so they need no row in the items table.
    const auto item = Existing(Data.Get<MasterData::Items>().Find(itemId), "items", itemId);
    if (itemId == ItemId::AdSkipPass) {
        // Adds to a running pass and starts a lapsed one from now. With 3 days left and a Value1
        // of 30, two pieces make it end in 63 days.
        User.AdPassLimitAt = ToDate(std::max(Now, ToUnix(User.AdPassLimitAt)) + Day * item.Value1() * count);
        return;
    }
    switch (item.Category()) {
    case ItemCategory::EquipmentId:
        for (int made = 0; made < count; ++made) {
            GiveEquipment(item.Value1(), attribute);
        }
        break;
    case ItemCategory::VeyraId:
        // The count plays no part for an agent or a comic, as an account holds each of them once.
        GiveVeyra(item.Value1());
        break;
    case ItemCategory::ComicId:
        FindOrAdd(Account.Comics, &Models::UserComic::ComicId, item.Value1());
        break;
    default:
        AddToStack(itemId, count, StackLimitOf(item));
    }
}

void Player::Award(int itemId, int count, int attribute) {
    // The comic must be checked before Give, which would add it and make every comic look owned.
    // An agent that is already owned is still listed, so AwardShopItems swaps it for its worth
    // beforehand.
    if (itemId <= 0 || count <= 0 || OwnsComicOf(itemId)) {
        return;
    }
    Give(itemId, count, attribute);
    ListAward(itemId, count, attribute);
}

void Player::ListAward(int itemId, int count, int attribute) {
    // Entries merge only when both item and attribute match: 3 and then 2 of the same kind show as
    // 5, while another attribute gets its own entry.
    const auto listed =
        _awards.Find([&](const auto& award) { return award->ItemId == itemId && award->ItemAttribute == attribute; });
    if (listed) {
        listed->ItemCount += count;
    } else {
        _awards.push_back(Share(Models::ItemObject{.ItemId = itemId, .ItemCount = count, .ItemAttribute = attribute}));
    }
}

void Player::AwardApart(int itemId, int count, int attribute) {
    Give(itemId, count, attribute);
    _awards.push_back(Share(Models::ItemObject{.ItemId = itemId, .ItemCount = count, .ItemAttribute = attribute}));
}

void Player::AwardPack(int groupId) {
    const Models::ItemObject drawn = DrawFromPack(*this, groupId);
    Award(drawn.ItemId, drawn.ItemCount);
}

void Player::AwardShopItems(int groupKey) {
    for (const auto& line : Data.Get<MasterData::ShopItems>().Where(&MasterData::ShopItem::GroupKey, groupKey)) {
        // Ownership is checked line by line, after the earlier lines were awarded. If a group
        // names a new agent twice, the first line gives the agent and the second its worth.
        const Models::ItemObject given =
            OwnsAgentOf(line.ItemId()) ? WorthOfAgent()
                                       : Models::ItemObject{.ItemId = line.ItemId(), .ItemCount = QuantityOf(line)};
        Award(given.ItemId, given.ItemCount);
    }
}

int Player::QuantityOf(const MasterData::ShopItem& line) const {
    const bool grows = line.IsQuantityGrowth() != 0;
    return grows ? Data.Grown(line.ItemId(), line.ItemQuantity(), static_cast<int>(User.Level)) : line.ItemQuantity();
}

Records<Models::ItemObject> Player::TakeAwards() {
    // Hands the list over and leaves none behind, so awards that one reply has shown are not
    // repeated by the next call.
    return std::exchange(_awards, nullptr);
}

bool Player::HasRoomFor(int itemId, std::int64_t count) const {
    if (const std::int64_t* balance = BalanceOf(User, itemId)) {
        return *balance + count <= MaxBalance;
    }
    const auto item = Data.Get<MasterData::Items>().Find(itemId);
    const auto stack = FindBy(Account.Items, &Models::UserItem::ItemId, itemId);
    // An item that does not stack has room for any count. With a limit of 99 and 95 held, 4 more
    // fit and 5 do not.
    return item.IsStack() == 0 || (stack ? stack->ItemCount : 0) + count <= StackLimitOf(item);
}

bool Player::OwnsComicOf(int itemId) const {
    const auto item = Data.Get<MasterData::Items>().Find(itemId);
    return item.Category() == ItemCategory::ComicId &&
           FindBy(Account.Comics, &Models::UserComic::ComicId, item.Value1());
}

bool Player::OwnsAgentOf(int itemId) const {
    const auto item = Data.Get<MasterData::Items>().Find(itemId);
    return item.Category() == ItemCategory::VeyraId &&
           FindBy(Account.Veyras, &Models::UserVeyra::VeyraId, item.Value1());
}

Models::ItemObject Player::WorthOfAgent() const {
    // The worth is the same for all agents: the first row of that rarity that names something in
    // exchange.
    const auto prize = Data.Get<MasterData::GachaItemSets>().First(
        [](const auto& row) { return row.Rarity() == LocalAppConst::Rarity::Veyra && row.ExchangeItemId() > 0; });
    return {.ItemId = prize.ExchangeItemId(), .ItemCount = prize.ExchangeItemQuantity()};
}

void Player::Spend(int itemId, std::int64_t count) {
    if (count <= 0) {
        return;
    }
    CountDeed(*this, Deed::SpendItem, count, itemId);
    if (std::int64_t* balance = BalanceOf(User, itemId)) {
        // Takes what the balance has and the rest from the reserve. A price of 300 with 200 free
        // and 150 paid crystals leaves 0 and 50. The reserve is checked before either balance
        // changes, and a currency without one is refused as soon as it falls short.
        const std::int64_t shortfall = std::max<std::int64_t>(0, count - *balance);
        if (shortfall > 0) {
            std::int64_t* reserve = ReserveOf(User, itemId);
            Require(reserve && *reserve >= shortfall, Code::UserShortenParameter);
            *reserve -= shortfall;
        }
        *balance -= count - shortfall;
        return;
    }
    const auto stack = FindBy(Account.Items, &Models::UserItem::ItemId, itemId);
    Require(stack && stack->ItemCount >= count, Code::UserItemCountShorten);
    // A stack that reaches zero keeps its record, so the reply can tell the client about the new
    // count.
    stack->ItemCount -= count;
    NoteChange(stack);
}

Shared<Models::UserVeyra> Player::GiveVeyra(int veyraId) {
    // Returns before anything is added, so an agent given twice brings no second weapon.
    if (auto owned = FindBy(Account.Veyras, &Models::UserVeyra::VeyraId, veyraId)) {
        return owned;
    }
    // Looked up before Add, so a missing row throws without leaving a half-filled record in the
    // account.
    const auto row = Existing(Data.Get<MasterData::Veyras>().Find(veyraId), "veyras", veyraId);
    auto veyra = Add(Account.Veyras);
    veyra->VeyraId = veyraId;
    veyra->CharacterId = row.CharacterId();
    veyra->Grade = 1;
    _newVeyras.push_back(veyra);

    if (row.InitEquipmentItem() > 0) {
        const auto weapon = GiveEquipment(row.InitEquipmentItem());
        // Links the weapon to the agent's record id in this account, not to its id in the tables.
        weapon->EquipUserVeyraId = veyra->Id;
        weapon->SlotNumber = 1;
    }
    return veyra;
}

Shared<Models::UserEquipment> Player::GiveEquipment(int equipmentId, int attribute) {
    // Unlike an agent, equipment is never looked for among what is owned: each call makes a
    // separate piece.
    const auto row = Existing(Data.Get<MasterData::Equipments>().Find(equipmentId), "equipments", equipmentId);
    auto piece = Add(Account.Equipments);
    piece->EquipmentId = equipmentId;
    piece->EquipmentType = static_cast<int>(row.Type());
    // The rarity comes from the items table, read under the equipment's own id.
    piece->RarityRank = Data.Get<MasterData::Items>().Find(equipmentId).Rarity();
    piece->Level = 1;
    piece->Attribute = attribute;
    _newEquipments.push_back(piece);
    return piece;
}

Shared<Models::UserEquipment> Player::OwnedPiece(int userEquipmentId) const {
    const auto piece = FindBy(Account.Equipments, &Models::UserEquipment::Id, userEquipmentId);
    Require(piece, Code::UserItemNotFound);
    return piece;
}

void Player::ReportAllPossessions() {
    // Copies keep the account's lists apart from the change lists, as giving a piece or an agent
    // appends to both.
    _changedItems = Account.Items.Copy();
    _newEquipments = Account.Equipments.Copy();
    _newVeyras = Account.Veyras.Copy();
}

void Player::AddToStack(int itemId, int count, int stackLimit) {
    const auto stack = FindOrAdd(Account.Items, &Models::UserItem::ItemId, itemId);
    AddCapped(stack->ItemCount, count, stackLimit);
    NoteChange(stack);
}

void Player::AddCapped(std::int64_t& balance, std::int64_t count, std::int64_t limit) {
    // Once set, the flag stays for the whole request, even if later gains fit.
    _isOverStackLimit |= balance + count > limit;
    // Never lowers a balance. With a limit of 99, 95 plus 10 becomes 99, but a stack of 120 from a
    // time of higher limits stays at 120.
    balance = std::max(balance, std::min(balance + count, limit));
}

void Player::NoteChange(const Shared<Models::UserItem>& item) {
    // Lists a stack once however often it changes. The list shares the record, so the reply shows
    // its last count.
    if (!_changedItems.Contains(item)) {
        _changedItems.push_back(item);
    }
}

} // namespace Quor::LocalServer
