/*
 * Keeps entries and their boxes in matching lists for each layer, and updates them lazily. A
 * collider stores its own layer, slot and place in the stale queue, so finding, marking and
 * removing it take no search. `Refresh` takes in new shapes and changes of layer; until then a
 * newly added entry has no real shape.
 */
#include "engine/physics/collider_index.h"

#include <utility>

namespace Quor {
namespace {

int LayerOf(const Collider& collider) {
    return collider.GetNode()->Layer() & (ColliderIndex::LayerCount - 1);
}

} // namespace

ColliderIndex& ColliderIndex::Instance() {
    static ColliderIndex index;
    return index;
}

void ColliderIndex::Add(Collider& collider) {
    // Listing comes first, because `MarkStale` ignores a collider without a slot.
    List(collider, ++_lastSerial);
    MarkStale(collider);
}

void ColliderIndex::Remove(Collider& collider) {
    if (collider._staleSlot != Collider::Unlisted) {
        // Erasing would shift the queue places that other colliders remember, so this one is
        // blanked.
        _stale[std::exchange(collider._staleSlot, Collider::Unlisted)] = nullptr;
    }
    if (collider._slot != Collider::Unlisted) {
        Unlist(collider);
    }
}

void ColliderIndex::MarkStale(Collider& collider) {
    if (collider._slot != Collider::Unlisted && collider._staleSlot == Collider::Unlisted) {
        collider._staleSlot = static_cast<int>(_stale.size());
        _stale.push_back(&collider);
    }
}

void ColliderIndex::Refresh() {
    for (Collider* collider : _stale) {
        if (!collider) {
            continue;
        }
        collider->_staleSlot = Collider::Unlisted;
        if (LayerOf(*collider) != collider->_listedLayer) {
            // Read before unlisting drops the entry, so that a change of layer keeps the serial.
            const std::uint64_t serial = EntryOf(*collider)->Serial;
            Unlist(*collider);
            List(*collider, serial);
        }
        Layer& layer = _layers[collider->_listedLayer];
        Entry& entry = layer.Entries[collider->_slot];
        entry.Form = collider->GetShape();
        entry.Box = entry.Form.GetBounds();
        layer.Boxes.Set(collider->_slot, entry.Box);
    }
    _stale.clear();
}

const ColliderIndex::Entry* ColliderIndex::EntryOf(const Collider& collider) const {
    return collider._slot == Collider::Unlisted ? nullptr : &_layers[collider._listedLayer].Entries[collider._slot];
}

void ColliderIndex::List(Collider& collider, std::uint64_t serial) {
    collider._listedLayer = LayerOf(collider);
    Layer& layer = _layers[collider._listedLayer];
    collider._slot = static_cast<int>(layer.Entries.size());
    layer.Entries.push_back({.Source = &collider, .Serial = serial});
    layer.Boxes.Add();
}

void ColliderIndex::Unlist(Collider& collider) {
    Layer& layer = _layers[collider._listedLayer];
    // The last entry fills the gap, as `BoundsList::Remove` does with the boxes, so slots agree in
    // both lists. A collider that is itself last gets its own slot back here, which is why its
    // slot is cleared at the end.
    layer.Entries.back().Source->_slot = collider._slot;
    layer.Entries[collider._slot] = layer.Entries.back();
    layer.Entries.pop_back();
    layer.Boxes.Remove(collider._slot);
    collider._slot = Collider::Unlisted;
}

} // namespace Quor
