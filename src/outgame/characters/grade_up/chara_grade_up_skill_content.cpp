/*
 * Draws one skill row in two stages. SetSkill stores the id and the unlock grade and writes the
 * name; ShowAtGrade uses both to draw the icon, the lock mark and the status text. SetSkill
 * therefore has to come first, while ShowAtGrade can be repeated as the grade rises.
 */
#include "outgame/characters/grade_up/chara_grade_up_skill_content.h"

#include "app/dialogs/custom_dialog.h"
#include "engine/ui/graphics/text.h"
#include "protocol/schema/skills.h"
#include "rules/queries/skills.h"
#include "rules/text/text_manager.h"
#include "widgets/dialogs/equip_skill_detail_dialog.h"
#include "widgets/icons/skill_icon_view.h"

namespace Quor {

REGISTER_COMPONENT(CharaGradeUpSkillContent);

void CharaGradeUpSkillContent::SetSkill(int skillId, int unlockGrade) {
    _skillId = skillId;
    _unlockGrade = unlockGrade;
    const MasterData::Skill skill = MasterUtility::GetSkill(skillId);
    // An id without a valid master row gets an empty name and no text lookup.
    _skillNameText->SetText(skill.IsValid() ? TextManager::Get(skill.Name()) : std::string());
}

void CharaGradeUpSkillContent::ShowAtGrade(int grade) {
    // The unlock grade itself counts as unlocked: with 3, grade 2 is locked and grade 3 is not.
    const bool isAvailable = grade >= _unlockGrade;
    // isAvailable is copied, because the tap comes after this call has returned.
    const auto explain = [this, isAvailable](int skillId, BalloonTipView::TailPosition) {
        CustomDialog<EquipSkillDetailDialogView>::Show(Share(EquipSkillDetailDialogParameter{
            .SkillId = skillId, .IsUnlock = isAvailable, .UnlockRarity = _unlockGrade, .IsVeyraSkill = true}));
    };
    _iconView->RefreshIconWithAction(_skillId, explain, BalloonTipView::TailPosition::Right,
                                     {.IsAvailable = isAvailable});
    _unlockStatusIcon->SetActive(!isAvailable);
    _unlockStatusText->SetText(isAvailable ? TextManager::Get("unlocked")
                                           : TextManager::Format("veyra_grade_text", _unlockGrade));
}

} // namespace Quor
