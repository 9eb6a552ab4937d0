#pragma once

#include "outgame/equipment/equip_filter.h"
#include "protocol/models/inventory.h"

#include <algorithm>
#include <vector>

namespace Quor {

class ScrollView;

/// Whether a long grid has to show more, since the player nears its end. It rests a while after each time, which
/// `delay` counts down.
bool IsRevealDue(ScrollView& grid, float& delay, float restSeconds);

/// An owned piece in a grid, with what its master rows say of it.
struct EquipContent {
    using Piece = Shared<Server::Models::UserEquipment>;

    explicit EquipContent(Piece piece);

    Piece UserEquipment;
    LocalAppConst::EquipmentType Type;
    LocalAppConst::WeaponCategory Category;
    int ItemRarity = 0;
    bool HasNextEquipment = false;
    /// It passes the filter.
    bool IsFilter = false;
    bool IsShown = false;
    /// It does not fit the empty slot that the player tapped.
    bool IsLocked = false;
};

/// The pieces of a grid of gear: their order, and which of them show.
class EquipContentList {
public:
    using Pieces = SharedList<EquipContent::Piece>;

    /// A piece that is listed already keeps its place. One that the content no longer has is left out.
    void Put(const Pieces& pieces);
    void Remove(const Pieces& pieces);
    /// Like `Put`, and drops all others.
    void Assign(const Pieces& pieces);

    void Filter(const EquipFilter& filter);
    template <class Test>
    void FilterBy(Test passes) {
        for (EquipContent& entry : _entries) {
            entry.IsFilter = passes(entry);
        }
    }
    /// With both, ties keep their order.
    void Sort(EquipSortType sortType);
    template <class Key>
    void SortBy(Key key) {
        std::ranges::stable_sort(_entries, {}, key);
    }
    /// Shows the first `maxViewIcon` + 1 that pass the filter and are not on that agent. True when that is all of them.
    bool Reveal(std::int64_t userVeyraId, int maxViewIcon);

    /// Brings that type to the front with all its free pieces shown, and locks the rest.
    void LockCategory(LocalAppConst::EquipmentType type);
    void Unlock();

    std::vector<EquipContent> Shown() const;
    bool AreAllWornBy(std::int64_t userVeyraId) const;

private:
    std::vector<EquipContent> _entries;
};

} // namespace Quor
