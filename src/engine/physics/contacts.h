#pragma once

#include "engine/physics/physics.h"
#include "engine/scene/component.h"

#include <string>
#include <vector>

namespace Quor {

/// For a component that wants to know what touches the colliders of its own node. Contacts are found once a frame,
/// after tweens and animation, unless time stands still. A collider that is switched off or destroyed leaves without
/// an exit, and enters anew when it is switched on.
class ContactListener {
public:
    /// Either of the two is a trigger.
    virtual void OnTriggerEnter(Ref<Collider> other) {}
    virtual void OnTriggerStay(Ref<Collider> other) {}
    virtual void OnTriggerExit(Ref<Collider> other) {}
    /// Both are solid.
    virtual void OnCollisionEnter(Ref<Collider> other) {}
    virtual void OnCollisionStay(Ref<Collider> other) {}
    virtual void OnCollisionExit(Ref<Collider> other) {}

protected:
    ~ContactListener() = default;
};

/// Makes a unit of its node: the solid colliders of two units push each other apart along the ground, though never
/// into a solid that is no unit.
class RigidBody final : public Component {
public:
    /// It pushes and is not pushed.
    bool IsImmovable = false;

private:
    FIELDS(IsImmovable)
};

/// While it is enabled, listeners and bodies have contacts only with the layers that their own layer is said to meet.
/// Without one, they have them with all. Queries ignore it.
class ContactMatrix final : public Component {
public:
    struct Rule {
        std::string Layer;
        std::vector<std::string> Meets;
        RECORD(Layer, Meets)
    };

    /// By the matrix that was enabled last.
    static LayerMask LayersMeeting(int layer);

private:
    void OnEnable() override;
    void OnDisable() override;

    std::vector<Rule> _rules;
    FIELDS(_rules)

    std::vector<LayerMask> _masks;
};

} // namespace Quor
