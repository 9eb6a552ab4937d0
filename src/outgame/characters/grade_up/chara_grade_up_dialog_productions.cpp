/*
 * Builds the dialog's skill rows and plays what a grade step changes on screen. CreateSkillList
 * fills _skillContentList from the master data, and the later passes redraw those same rows.
 * LevelUpProduction reads the grade from the stores as it starts, so it has to run once they show
 * the new grade. It then goes through attack, HP and the newly unlocked skills, one pulse after
 * another.
 */
#include "outgame/characters/grade_up/chara_grade_up_dialog.h"

#include "base/ordered_map.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/agents.h"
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
    OrderedMap<int, int> grades;
    for (std::size_t slot = 0; const int skillId : veyra.SkillList()) {
        if (skillId != 0) {
            // Slots (5, 2), (7, 3), (5, 4) as skill and grade give skill 5 at grade 4, then skill
            // 7 at grade 3.
            grades[skillId] = veyra.SkillAcquireLevelList()[slot];
        }
        // Moves on for empty slots too, because the grade list is indexed by slot and not by the
        // skills found so far.
        ++slot;
    }
    return grades;
}

} // namespace

// Appends without clearing, so a second call on the same list would double the rows.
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

// The flag runs opposite to the method's name: false shows the maximum markers, true the cost and
// the button.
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
    // Read before the first await, so the rows are matched against this step's grade even if an
    // overlapping step raises it again.
    const int grade = GradeOf(veyraId);
    const bool canGradeUp = UserVeyraExtensions::NotMaxGradeUp(UserVeyra());
    _directionContent->PlayLevelUpEffect(_characterTexture->GetNode()->Position());
    co_await _directionContent->Pulse(_summary->AttackCountText->GetNode(),
                                      [&] { _summary->ShowAttack(veyraId, canGradeUp); });
    co_await _directionContent->Pulse(_summary->HpCountText->GetNode(), [&] { _summary->ShowHp(veyraId, canGradeUp); });

    // A copy, and each row tested: a jump to the shop may close the dialog meanwhile.
    for (const Ref<CharaGradeUpSkillContent>& row : std::vector(_skillContentList)) {
        // Equality picks just the rows that this grade unlocks: at grade 3, a row for 2 is already
        // open and one for 4 stays locked.
        if (row && row->UnlockGrade() == grade) {
            co_await _directionContent->Pulse(row->GetNode(), [&] { row->ShowAtGrade(grade); });
        }
    }
}

} // namespace Quor
