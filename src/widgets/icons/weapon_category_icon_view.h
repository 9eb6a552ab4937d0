#pragma once

#include "framework/core/view_base.h"

namespace Quor {

class Image;

/// The icon of one weapon category. Its template is "ui/skills/weapon_category_icon".
class WeaponCategoryIconView final : public Kestrel::ViewBase<> {
public:
    void SetWeaponCategory(int weaponCategoryId);

private:
    Ref<Image> _target;
    FIELDS(_target)
};

} // namespace Quor
