#include "outgame/characters/grade_up/chara_grade_up_dialog.h"

#include "base/ordered_map.h"
#include "engine/tween/node_tweens.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/master_utility.h"
#include "outgame/characters/chara_summary_view.h"
#include "outgame/characters/grade_up/chara_grade_up_skill_content.h"
#include "protocol/schema/veyras.h"
#include "rules/agents/character_utility.h"
#include "widgets/characters/character_texture_view.h"
#include "widgets/icons/item_icon_view.h"
#include "widgets/level_up/level_up_direction_content.h"

namespace Quor {
namespace {

/// A skill that two slots name keeps the first's place and takes the second's grade.
OrderedMap<int, int> UnlockGradesOf(const MasterData::Veyra& veyra) {
    const std::pair<int, int> slots[] = {
        {veyra.Skill1(), veyra.SkillAcquireLevel1()}, {veyra.Skill2(), veyra.SkillAcquireLevel2()},
        {veyra.Skill3(), veyra.SkillAcquireLevel3()}, {veyra.Skill4(), veyra.SkillAcquireLevel4()},
        {veyra.Skill5(), veyra.SkillAcquireLevel5()}, {veyra.Skill6(), veyra.SkillAcquireLevel6()}};
    OrderedMap<int, int> grades;
    for (const auto& [skillId, grade] : slots) {
        if (skillId != 0) {
            grades[skillId] = grade;
        }
    }
    return grades;
}

} // namespace

void CharaGradeUpDialogView::CreateSkillList() {
    for (const auto& [skillId, unlockGrade] : UnlockGradesOf(MasterUtility::GetVeyra(_param->VeyraId))) {
        const Ref<CharaGradeUpSkillContent> row = CloneWhileOpen(_skillIconOrigin, _skillContentArea);
        row->GetNode()->SetActive(true);
        row->SetSkill(skillId, unlockGrade);
        _skillContentList.push_back(row);
    }
    ShowSkillsAtGrade(GradeOf(_param->VeyraId));
}

void CharaGradeUpDialogView::ShowSkillsAtGrade(int grade) {
    for (const Ref<CharaGradeUpSkillContent>& row : _skillContentList) {
        row->ShowAtGrade(grade);
    }
}

void CharaGradeUpDialogView::GradeMax(bool canGradeUp) {
    _materialItemCountArea->SetActive(canGradeUp);
    _lvUpButton->SetActive(canGradeUp);
    _maximumGrade->SetActive(!canGradeUp);
    _lvMaxButton->SetActive(!canGradeUp);
}

Task<> CharaGradeUpDialogView::LevelUpParticleProduction() {
    return _directionContent->PlaySparks({_materialItemIcon->GetNode()->Position()},
                                         _characterTexture->GetNode()->Position(), true);
}

Task<> CharaGradeUpDialogView::LevelUpProduction() {
    const int veyraId = _param->VeyraId;
    const int grade = GradeOf(veyraId);
    const bool canGradeUp = UserVeyraExtensions::NotMaxGradeUp(UserVeyra());
    _directionContent->PlayLevelUpEffect(_characterTexture->GetNode()->Position());
    co_await Pulse(_summary->AttackCountText->GetNode(), [&] { _summary->ShowAttack(veyraId, canGradeUp); });
    co_await Pulse(_summary->HpCountText->GetNode(), [&] { _summary->ShowHp(veyraId, canGradeUp); });

    // A copy, and each row tested: a jump to the shop may close the dialog meanwhile.
    for (const Ref<CharaGradeUpSkillContent>& row : std::vector(_skillContentList)) {
        if (row && row->UnlockGrade() == grade) {
            co_await Pulse(row->GetNode(), [&] { row->ShowAtGrade(grade); });
        }
    }
}

Task<> CharaGradeUpDialogView::Pulse(Ref<Node> node, std::function<void()> change) {
    co_await Tweens::Scale(this, node, _effectScale, _effectTime.x);
    if (node) {
        change();
        co_await Tweens::Scale(this, node, 1, _effectTime.y);
    }
}

} // namespace Quor
