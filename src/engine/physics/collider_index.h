#pragma once

#include "engine/physics/bounds_list.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"

#include <array>
#include <bit>
#include <vector>

namespace Quor {

/// The enabled colliders, by layer. A battle has about a hundred on the layers that a query names and a thousand
/// moving ones on the others, so scanning packed bounds beats keeping a tree balanced.
class ColliderIndex {
public:
    static constexpr int LayerCount = 32;

    struct Entry {
        Collider* Source = nullptr;
        Shape Form;
        Bounds Box;
        /// New each time the collider is switched on.
        std::uint64_t Serial = 0;
    };

    static ColliderIndex& Instance();

    void Add(Collider& collider);
    void Remove(Collider& collider);
    void MarkStale(Collider& collider);
    /// Takes in the moves and resizes since the last call.
    void Refresh();
    /// Null for a collider that is switched off. Good until one is switched on or off.
    const Entry* EntryOf(const Collider& collider) const;
    const std::vector<Entry>& EntriesOf(int layer) const { return _layers.at(layer).Entries; }

    /// Calls `visit(entry)` for the colliders whose bounds reach into `bounds`. It must not change any collider.
    template <class Visit>
    void ForEachNear(const Bounds& bounds, LayerMask mask, Visit visit) {
        Refresh();
        for (; mask != 0; mask &= mask - 1) {
            const Layer& layer = _layers[std::countr_zero(mask)];
            layer.Boxes.ForEachOverlapping(bounds, [&](std::size_t slot) { visit(layer.Entries[slot]); });
        }
    }

private:
    struct Layer {
        BoundsList Boxes;
        std::vector<Entry> Entries;
    };

    void List(Collider& collider, std::uint64_t serial);
    void Unlist(Collider& collider);

    std::array<Layer, LayerCount> _layers;
    /// Null where a collider has been switched off since.
    std::vector<Collider*> _stale;
    std::uint64_t _lastSerial = 0;
};

} // namespace Quor
