/*
 * Registers the two weapon components and puts weapon bones in order of priority, sorting the list
 * it was handed by value.
 */
#include "widgets/characters/weapon_bone.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(WeaponBone);
REGISTER_COMPONENT(WeaponData);

std::vector<Ref<WeaponBone>> WeaponBone::Sort(std::vector<Ref<WeaponBone>> weaponBones) {
    std::ranges::stable_sort(weaponBones, {}, [](const Ref<WeaponBone>& bone) { return bone->_priority; });
    return weaponBones;
}

} // namespace Quor
