#pragma once

#include "engine/physics/contacts.h"
#include "engine/scene/component.h"

#include <array>

namespace Quor {

class Particles;

/// One of five targets. Touching them all on a cleared stage calls the hidden boss.
class GimmickObject final : public Component {
public:
    static constexpr int GimmickNumberMax = 5;

    /// Forgets which targets were hit.
    static void Reset() { _clearArray = {}; }
    void Hit();

private:
    void OnCreate() override;

    static inline std::array<bool, GimmickNumberMax> _clearArray{};

    Ref<Node> _fieldGimmickObject;
    Ref<Particles> _hitEffect;
    FIELDS(_fieldGimmickObject, _hitEffect)

    int _gimmickNumber = 0;
};

/// The trigger of a target.
class GimmickObjectCollider final : public Component, public ContactListener {
    void OnTriggerEnter(Ref<Collider> other) override;

    Ref<GimmickObject> _gimmickObject;
    FIELDS(_gimmickObject)
};

} // namespace Quor
