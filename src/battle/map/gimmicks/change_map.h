#pragma once

#include "engine/async/task.h"
#include "engine/physics/contacts.h"
#include "engine/scene/component.h"

namespace Quor {

class BoxCollider;

/// The wormhole: it ends the stage once the player stands in it with nothing left to choose.
class ChangeMap final : public Component, public ContactListener {
    void OnTriggerEnter(Ref<Collider> other) override { Contact(other); }
    void OnTriggerStay(Ref<Collider> other) override { Contact(other); }
    void Contact(Ref<Collider> other);
    Task<> Travel();

    Ref<BoxCollider> _triggerCollider;
    FIELDS(_triggerCollider)

    bool _isHit = false;
};

} // namespace Quor
