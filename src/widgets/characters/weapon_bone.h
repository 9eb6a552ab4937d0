#pragma once

#include "engine/scene/component.h"

namespace Quor {

/// A place on a model that holds a weapon.
class WeaponBone final : public Component {
public:
    /// By ascending priority; equal ones keep their order.
    static std::vector<Ref<WeaponBone>> Sort(std::vector<Ref<WeaponBone>> weaponBones);

private:
    int _priority = 0;
    FIELDS(_priority)
};

/// Marks a weapon that comes in twos.
class WeaponData final : public Component {
public:
    /// The template of the weapon for the other hand.
    OptionalRef<Node> PairWeapon;
    FIELDS(PairWeapon)
};

} // namespace Quor
