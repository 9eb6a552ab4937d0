#pragma once

#include "engine/engine.h"
#include "framework/core/view_base.h"

namespace Quor {

class SkillIconView;
class Text;

/// One of an agent's skills, with the grade that unlocks it. A tap on its icon explains it.
class CharaGradeUpSkillContent final : public Kestrel::ViewBase<> {
public:
    void SetSkill(int skillId, int unlockGrade);
    /// Locked or not, as it is for an agent of that grade.
    void ShowAtGrade(int grade);
    int UnlockGrade() const { return _unlockGrade; }

private:
    Ref<SkillIconView> _iconView;
    Ref<Text> _skillNameText;
    Ref<Text> _unlockStatusText;
    Ref<Node> _unlockStatusIcon;
    FIELDS(_iconView, _skillNameText, _unlockStatusText, _unlockStatusIcon)

    int _skillId = 0;
    int _unlockGrade = 0;
};

} // namespace Quor
