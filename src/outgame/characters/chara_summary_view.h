#pragma once

#include "engine/engine.h"

namespace Quor {

class Text;
class WeaponCategoryIconView;

/// An agent's name, grade and own stats, in the nodes of the dialog that it sits on.
class CharaSummaryView final : public Component {
public:
    /// With the weapon category that the agent favours, and its grade.
    void ShowName(int veyraId);
    /// `withGain` adds what the next grade brings.
    void ShowAttack(int veyraId, bool withGain);
    void ShowHp(int veyraId, bool withGain);

    Ref<Text> AttackCountText;
    Ref<Text> HpCountText;

private:
    Ref<Text> _charaDetailVeyraNameText;
    Ref<WeaponCategoryIconView> _weaponCategoryIconView;
    Ref<Text> _gradeCountText;
    FIELDS(AttackCountText, HpCountText, _charaDetailVeyraNameText, _weaponCategoryIconView, _gradeCountText)
};

/// An agent that is not owned counts as of the first.
int GradeOf(int veyraId);

} // namespace Quor
