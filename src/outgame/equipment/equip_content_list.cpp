/*
 * Keeps the owned pieces behind a grid and decides their order and which of them show. Put, Remove
 * and Assign bring the entries in line with the inventory, a filter sets IsFilter, and Reveal
 * turns that into IsShown up to a limit. A new entry starts with both flags off, so it stays out
 * of Shown until a filter has passed it and Reveal or LockCategory has run after that.
 */
#include "outgame/equipment/equip_content_list.h"

#include "engine/loop/time.h"
#include "engine/ui/controls/scroll_view.h"
#include "masterdata/queries/items.h"
#include "masterdata/queries/weapons.h"
#include "protocol/schema/equipments.h"
#include "protocol/schema/items.h"
#include "protocol/schema/weapons.h"

#include <algorithm>
#include <array>
#include <unordered_map>
#include <unordered_set>

namespace Quor {
namespace {

using LocalAppConst::EquipmentType;

bool Passes(const EquipContent& entry, const EquipFilter& filter) {
    const auto attribute = static_cast<LocalAppConst::AttributeType>(entry.UserEquipment->Attribute);
    return (filter.FilterAttributes.empty() || filter.HasAttribute(attribute)) &&
           (filter.FilterRarities.empty() || filter.HasRarity(entry.ItemRarity)) &&
           (filter.FilterEquips.empty() || filter.HasKind({entry.Type, entry.Category}));
}

/// The smallest comes first.
std::array<std::int64_t, 5> SortKey(const EquipContent& entry, EquipSortType sortType) {
    const Server::Models::UserEquipment& piece = *entry.UserEquipment;
    const auto type = static_cast<std::int64_t>(entry.Type);
    // Arrays compare element by element, so each later value only breaks ties in those before it.
    // Rarity and level are negated to put the highest first: level 30 gives -30, which sorts
    // before the -10 of level 10.
    switch (sortType) {
    case EquipSortType::Kind:
        return {type, -entry.ItemRarity, piece.EquipmentId, -piece.Level, piece.Attribute};
    case EquipSortType::Rarity:
        return {-entry.ItemRarity, type, piece.EquipmentId, -piece.Level, piece.Attribute};
    case EquipSortType::Level:
        return {-piece.Level, type, -entry.ItemRarity, piece.EquipmentId, piece.Attribute};
    }
    return {};
}

bool IsWornBy(const EquipContent& entry, std::int64_t userVeyraId) {
    // A piece that nobody wears has a wearer id below 1. Without the first test, an agent id of 0
    // could match such pieces.
    return userVeyraId > 0 && entry.UserEquipment->EquipUserVeyraId == userVeyraId;
}

std::unordered_set<std::int64_t> IdsOf(const EquipContentList::Pieces& pieces) {
    std::unordered_set<std::int64_t> ids;
    for (const EquipContent::Piece& piece : pieces.View()) {
        ids.insert(piece->Id);
    }
    return ids;
}

} // namespace

bool IsRevealDue(ScrollView& grid, float& delay, float restSeconds) {
    // The position is 1 at the top and 0 at the end.
    constexpr float RevealBelowPosition = 0.2F;
    // The delay keeps falling below 0 while the player is far from the end, so the next reveal is
    // due as soon as they get there.
    delay -= Time::Delta();
    const bool isDue = delay <= 0 && grid.VerticalPosition() < RevealBelowPosition;
    if (isDue) {
        delay = restSeconds;
    }
    return isDue;
}

EquipContent::EquipContent(Piece piece) : UserEquipment(std::move(piece)) {
    // The master values are read once, here. Put later swaps only the piece of a listed entry,
    // which leaves these values and the entry's flags as they were.
    const auto equipment = MasterUtility::GetEquipment(static_cast<int>(UserEquipment->EquipmentId));
    Type = equipment.Type();
    Category = MasterUtility::GetWeapon(equipment.LongWeaponId()).WeaponCategory();
    ItemRarity = MasterUtility::GetItemEquipment(equipment.Id()).Rarity();
    HasNextEquipment = equipment.NextEquipment() != 0;
}

void EquipContentList::Put(const Pieces& pieces) {
    std::unordered_map<std::int64_t, std::size_t> places;
    for (std::size_t place = 0; place < _entries.size(); ++place) {
        places.emplace(_entries[place].UserEquipment->Id, place);
    }
    for (const EquipContent::Piece& piece : pieces.View()) {
        if (!MasterUtility::GetEquipment(static_cast<int>(piece->EquipmentId)).IsValid()) {
            continue;
        }
        // One lookup either finds the listed place or claims the index that the new entry is about
        // to take. An id that occurs twice in the input therefore updates the entry just added.
        if (const auto [listed, isNew] = places.emplace(piece->Id, _entries.size()); isNew) {
            _entries.emplace_back(piece);
        } else {
            _entries[listed->second].UserEquipment = piece;
        }
    }
}

void EquipContentList::Remove(const Pieces& pieces) {
    const auto ids = IdsOf(pieces);
    std::erase_if(_entries, [&](const EquipContent& entry) { return ids.contains(entry.UserEquipment->Id); });
}

void EquipContentList::Assign(const Pieces& pieces) {
    // Entries missing from the input go first, then Put updates the rest in place and appends new
    // ones at the end. An empty input clears the list.
    const auto ids = IdsOf(pieces);
    std::erase_if(_entries, [&](const EquipContent& entry) { return !ids.contains(entry.UserEquipment->Id); });
    Put(pieces);
}

void EquipContentList::Filter(const EquipFilter& filter) {
    FilterBy([&](const EquipContent& entry) { return Passes(entry, filter); });
}

void EquipContentList::Sort(EquipSortType sortType) {
    SortBy([sortType](const EquipContent& entry) { return SortKey(entry, sortType); });
}

bool EquipContentList::Reveal(std::int64_t userVeyraId, int maxViewIcon) {
    int eligible = 0;
    for (EquipContent& entry : _entries) {
        // The count must come last: it then rises only for pieces that pass the other two tests.
        // With a limit of 49, counts 0 to 49 show, which makes fifty icons, and the result is true
        // while no more than fifty are eligible.
        entry.IsShown = entry.IsFilter && !IsWornBy(entry, userVeyraId) && eligible++ <= maxViewIcon;
    }
    return eligible <= maxViewIcon + 1;
}

void EquipContentList::LockCategory(EquipmentType type) {
    for (EquipContent& entry : _entries) {
        // A worn piece of that type that passes the filter meets neither branch and keeps its
        // flags.
        if (entry.Type != type || !entry.IsFilter) {
            entry.IsLocked = true;
        } else if (entry.UserEquipment->EquipUserVeyraId < 1) {
            entry.IsLocked = false;
            // Set without regard to the limit in Reveal, so free pieces further down the list show
            // too.
            entry.IsShown = true;
        }
    }
    // Being stable, the partition keeps the current order within that type and within the rest.
    std::ranges::stable_partition(_entries, [type](const EquipContent& entry) { return entry.Type == type; });
}

void EquipContentList::Unlock() {
    // Clears the locks alone. The order and the shown flags that LockCategory left stay until the
    // next sort and Reveal.
    for (EquipContent& entry : _entries) {
        entry.IsLocked = false;
    }
}

std::vector<EquipContent> EquipContentList::Shown() const {
    std::vector<EquipContent> shown;
    std::ranges::copy_if(_entries, std::back_inserter(shown), &EquipContent::IsShown);
    return shown;
}

bool EquipContentList::AreAllWornBy(std::int64_t userVeyraId) const {
    // True for an empty list. Entries that the filter hides count as well.
    return std::ranges::all_of(_entries, [&](const EquipContent& entry) { return IsWornBy(entry, userVeyraId); });
}

} // namespace Quor
