/*
 * Numbers objects, counts who holds them and destroys them in batches. A handle is a slot plus a
 * generation, and raising the slot's generation kills every handle to it at once. Plain objects
 * without an owner wait in the registry until Collect, which runs destroy hooks, has Bury kill the
 * handles and frees what nobody pins or owns. Scene nodes and components join the same batch
 * through SceneGraph::TakeDoomed.
 */
#include "engine/scene/object.h"

#include "base/log.h"
#include "engine/async/scheduler.h"
#include "engine/scene/scene_graph.h"

#include <utility>

namespace Quor {
namespace {

constexpr std::uint32_t FirstGeneration = 2;

struct Registry {
    std::vector<std::uint32_t> FreeSlots;
    // Slot 0 is never handed out and its generation stays 0, so a default ObjectId of slot 0,
    // generation 1 is never alive.
    std::uint32_t NextSlot = 1;
    int NextInstanceId = 1;
    int LiveCount = 0;
    int AllocationsAwaitingConstruction = 0;
    std::vector<Ref<Object>> Released;
};

Registry& TheRegistry() {
    static Registry& registry = *new Registry; // Never destroyed: static handles let go after main.
    return registry;
}

ObjectId TakeSlot() {
    Registry& registry = TheRegistry();
    if (registry.FreeSlots.empty()) {
        if (registry.NextSlot == ObjectId::SlotCount) {
            throw std::length_error("too many objects");
        }
        ObjectId::Generations[registry.NextSlot] = FirstGeneration;
        registry.FreeSlots.push_back(registry.NextSlot++);
    }
    const std::uint32_t slot = registry.FreeSlots.back();
    registry.FreeSlots.pop_back();
    ++registry.LiveCount;
    return {slot, ObjectId::Generations[slot]};
}

void ReturnSlot(ObjectId id) {
    // The first object in slot 1 holds {1, 2}. Once this makes it 3, that handle is dead and the
    // next object there gets {1, 3}.
    ++ObjectId::Generations[id.Slot];
    TheRegistry().FreeSlots.push_back(id.Slot);
    --TheRegistry().LiveCount;
}

} // namespace

std::uint32_t ObjectId::Generations[SlotCount];

void* Object::operator new(std::size_t size) {
    ++TheRegistry().AllocationsAwaitingConstruction;
    return ::operator new(size);
}

void Object::operator delete(void* memory) {
    ::operator delete(memory);
}

Object::Object() : _instanceId(TheRegistry().NextInstanceId++) {
    // operator new counts up and this constructor counts down, so a member object finds 0: its
    // host has already used up the count.
    if (TheRegistry().AllocationsAwaitingConstruction == 0) {
        throw std::logic_error("an Object cannot live on the stack or inside another: make it with New");
    }
    --TheRegistry().AllocationsAwaitingConstruction;
    _handle = TakeSlot();
}

Object::~Object() {
    // Still alive only when a derived constructor threw.
    if (_handle.IsAlive()) {
        ReturnSlot(_handle);
    }
}

void Object::Tie(const std::shared_ptr<Tether>& tether) const {
    if (IsDestroyed()) {
        tether->Cut();
        return;
    }
    // Expired entries are swept only when the list is full: with 3 of 8 still tied, capacity stays
    // 8 and 5 more fit before the next sweep.
    if (_tethers.size() == _tethers.capacity()) {
        std::erase_if(_tethers, [](const auto& tied) { return tied.expired(); });
        _tethers.reserve(2 * _tethers.size());
    }
    _tethers.push_back(tether);
}

int Object::LiveCount() {
    return TheRegistry().LiveCount;
}

void Lifetimes::RemoveOwner(Object& object) {
    if (--object._owners > 0) {
        return;
    }
    if (object.IsDestroyed()) {
        // The pair changes no count; it makes Unpin check whether the last owner was all that kept
        // the memory.
        Pin(object);
        Unpin(object);
    } else if (!object._isManaged) {
        TheRegistry().Released.emplace_back(&object);
    }
}

void Lifetimes::Unpin(Object& object) {
    if (--object._pins == 0 && object._owners == 0 && object.IsDestroyed()) {
        delete &object;
    }
}

void Lifetimes::Collect() {
    std::vector<Object*> batch;
    do {
        batch.clear();
        // A destroy hook may doom more objects. They join the batch.
        std::size_t hooked = 0;
        do {
            for (; hooked < batch.size(); ++hooked) {
                RunDestroyHook(*batch[hooked]);
            }
            SceneGraph::TakeDoomed(batch);
            for (const Ref<Object>& object : std::exchange(TheRegistry().Released, {})) {
                // An entry may have died, found a new owner or be listed twice. A reowned object
                // stays unmarked, so it can be released again later.
                if (object && object->_owners == 0 && !std::exchange(object->_isDoomed, true)) {
                    batch.push_back(object.Get());
                }
            }
        } while (hooked < batch.size());
        Bury(batch);
    } while (!batch.empty());
}

void Lifetimes::RunDestroyHook(Object& object) {
    if (object._skipsDestroyHook) {
        return;
    }
    try {
        object.OnDestroy();
    } catch (...) {
        Log::CurrentException(ReadableTypeName(typeid(object).name()) + "::OnDestroy");
    }
}

void Lifetimes::Kill(Object& object) {
    Pin(object);
    ReturnSlot(object._handle);
    for (const auto& tied : std::exchange(object._tethers, {})) {
        if (const auto tether = tied.lock()) {
            tether->Cut();
        }
    }
}

void Lifetimes::Bury(const std::vector<Object*>& batch) {
    if (batch.empty()) {
        return;
    }
    SceneGraph::UnlinkDoomed();
    bool hasTasks = false;
    for (Object* object : batch) {
        // Read before Kill adds a pin of its own.
        hasTasks |= object->_pins > 0;
        Kill(*object);
    }
    if (hasTasks) {
        Scheduler::CancelOrphanedWaits();
    }
    for (Object* object : batch) {
        // A destructor may let go of a later object in the batch, which its pin from Kill keeps
        // valid until its turn.
        Unpin(*object);
    }
}

} // namespace Quor
