/*
 * Finds which colliders touch in a physics step, pushes overlapping bodies apart and tells
 * listeners what changed. The index is refreshed first, since the search reads its entries. The
 * new contacts are sorted and compared with those of the step before: the ones gone give an exit,
 * new ones an enter and the rest a stay. Pushes come before these calls, so listeners run with the
 * nodes already moved. A contact is one-sided, so a pair can be listed twice, once from each side.
 */
#include "engine/physics/contacts.h"

#include "base/log.h"
#include "engine/loop/loop.h"
#include "engine/loop/time.h"
#include "engine/physics/collider_index.h"
#include "engine/scene/lookup.h"

#include <algorithm>
#include <set>
#include <tuple>

namespace Quor {
namespace {

using Entry = ColliderIndex::Entry;

/// Solids are kept just apart, so they count as touching across a small gap.
constexpr float SolidContactGap = 0.02F;
/// How far short of a wall a push stops.
constexpr float WallGap = 0.001F;

/// The hooks for one moment of a contact.
struct Hooks {
    void (ContactListener::*Trigger)(Ref<Collider>);
    void (ContactListener::*Collision)(Ref<Collider>);
};

constexpr Hooks Enter{&ContactListener::OnTriggerEnter, &ContactListener::OnCollisionEnter};
constexpr Hooks Stay{&ContactListener::OnTriggerStay, &ContactListener::OnCollisionStay};
constexpr Hooks Exit{&ContactListener::OnTriggerExit, &ContactListener::OnCollisionExit};

/// A collider for as long as it stays switched on.
struct Party {
    Ref<Collider> Source;
    std::uint64_t Serial = 0;

    bool IsPresent() const {
        const Entry* entry = Source ? ColliderIndex::Instance().EntryOf(*Source) : nullptr;
        // Having an entry is not enough: under another serial the collider has been registered
        // anew, and this party is gone.
        return entry && entry->Serial == Serial;
    }
};

/// One side's view of a touch. Only a side with a listener or a body has one.
struct Contact {
    Party Self;
    Party Other;
    bool IsTrigger = false;

    // The flag is part of the key, so a solid contact that becomes a trigger contact exits as one
    // kind and enters as the other.
    auto Key() const { return std::tuple(Self.Serial, Other.Serial, IsTrigger); }
};

/// Both in the order of their keys.
std::vector<Contact> contacts;
std::vector<Contact> previousContacts;

bool IsAmong(const std::vector<Contact>& list, const Contact& contact) {
    return std::ranges::binary_search(list, contact.Key(), {}, &Contact::Key);
}

void FindContactsOf(const Entry& self, LayerMask mask) {
    // The box grows by the gap too, or the index could leave out solids that `Touches` would
    // accept.
    const Bounds reach = self.Box.Expanded(SolidContactGap);
    ColliderIndex::Instance().ForEachNear(reach, mask, [&](const Entry& other) {
        const bool isTrigger = self.Source->IsTrigger || other.Source->IsTrigger;
        if (other.Source->GetNode() != self.Source->GetNode() &&
            Touches(self.Form, other.Form, isTrigger ? 0 : SolidContactGap)) {
            contacts.push_back({{self.Source, self.Serial}, {other.Source, other.Serial}, isTrigger});
        }
    });
}

/// The nodes with a listener or a body. Most colliders belong to bullets, which have neither.
std::set<const Node*> NodesWithContacts() {
    // A set, so that a node with both a listener and a body is searched once and its contacts are
    // not listed twice.
    std::set<const Node*> nodes;
    for (auto* query : {&Detail::TypeQuery::Of<ContactListener>(), &Detail::TypeQuery::Of<RigidBody>()}) {
        for (const Component* component : query->Run(Inactive::Skip)) {
            nodes.insert(component->GetNode().Get());
        }
    }
    return nodes;
}

void FindContacts() {
    ColliderIndex& index = ColliderIndex::Instance();
    std::swap(contacts, previousContacts);
    contacts.clear();
    for (const Node* node : NodesWithContacts()) {
        const LayerMask mask = ContactMatrix::LayersMeeting(node->Layer());
        for (Component* component : node->Components()) {
            const auto* collider = CastTo<Collider>(component);
            if (const Entry* entry = collider ? index.EntryOf(*collider) : nullptr) {
                FindContactsOf(*entry, mask);
            }
        }
    }
    // `IsAmong` is a binary search and needs this order. The nodes come by address, so sorting
    // also keeps pushes and calls from depending on that.
    std::ranges::sort(contacts, {}, &Contact::Key);
}

void Push(const Collider& unit, Vector3 direction, float distance) {
    if (distance <= 0) {
        return;
    }
    Node& node = *unit.GetNode();
    const Shape shape = unit.GetShape();
    const LayerMask mask = ContactMatrix::LayersMeeting(node.Layer());
    ColliderIndex::Instance().ForEachNear(shape.GetBounds().Expanded(distance), mask, [&](const Entry& wall) {
        if (wall.Source->IsTrigger || wall.Source->GetComponentInParent<RigidBody>()) {
            return;
        }
        // Each wall that is hit shortens `distance` for the sweeps after it. A push of 0.5 with a
        // wall at 0.2 ends at 0.199, and a wall nearer than the gap stops it altogether.
        if (const auto impact = Sweep(shape, direction, distance, wall.Form, StartOverlap::Skip)) {
            distance = std::max(impact->Distance - WallGap, 0.0F);
        }
    });
    node.SetPosition(node.Position() + direction * distance);
}

void PushApart(const Collider& first, const Collider& second) {
    const auto firstBody = first.GetComponent<RigidBody>();
    const auto secondBody = second.GetComponent<RigidBody>();
    if (!firstBody || !secondBody || (firstBody->IsImmovable && secondBody->IsImmovable)) {
        return;
    }
    if (const auto overlap = ComputePenetration(first.GetShape(), second.GetShape())) {
        const Vector3 direction = overlap->Direction.WithY(0).Normalized();
        // At a depth of 0.3, two movable bodies get 0.15 each; if one is immovable, the other gets
        // the full 0.3.
        const float share = overlap->Depth / (firstBody->IsImmovable || secondBody->IsImmovable ? 1 : 2);
        Push(first, direction, firstBody->IsImmovable ? 0 : share);
        Push(second, -direction, secondBody->IsImmovable ? 0 : share);
    }
}

/// By index and checking again each time, since a listener may add components or switch either side off.
void Tell(const Contact& contact, Hooks hooks) {
    for (std::size_t i = 0; contact.Self.IsPresent() && contact.Other.IsPresent(); ++i) {
        const auto& components = contact.Self.Source->GetNode()->Components();
        if (i >= components.size()) {
            return;
        }
        if (ContactListener* listener = CastTo<ContactListener>(components[i])) {
            // Caught for each listener, so that one that throws does not keep the rest from being
            // told.
            try {
                (listener->*(contact.IsTrigger ? hooks.Trigger : hooks.Collision))(contact.Other.Source);
            } catch (...) {
                Log::CurrentException("a contact of " + contact.Self.Source->GetNode()->Path());
            }
        }
    }
}

void StepContacts() {
    ColliderIndex::Instance().Refresh();
    // While time stands still the lists stay as they are, so a contact that outlasts the pause
    // goes on with a stay.
    if (Time::Delta() == 0) {
        return;
    }
    FindContacts();
    for (const Contact& contact : contacts) {
        // A pair listed from both sides is pushed only from the side with the lower serial, not
        // twice.
        if (!contact.IsTrigger && contact.Self.Serial < contact.Other.Serial) {
            PushApart(*contact.Self.Source, *contact.Other.Source);
        }
    }
    for (const Contact& contact : previousContacts) {
        if (!IsAmong(contacts, contact)) {
            Tell(contact, Exit);
        }
    }
    for (const Contact& contact : contacts) {
        Tell(contact, IsAmong(previousContacts, contact) ? Stay : Enter);
    }
}

// Emptying `contacts` is enough: the next step swaps it into `previousContacts` and clears the
// other list before filling it.
const Loop::System System(Loop::Phase::Physics, StepContacts, [] { contacts.clear(); });

} // namespace

REGISTER_COMPONENT(RigidBody);

} // namespace Quor
