#pragma once

#include "app/dialogs/quor_dialog_view.h"

namespace Quor {

class SkillIconView;
class Text;

struct EquipSkillDetailDialogParameter : DialogParameterBase {
    int SkillId = 0;
    bool IsUnlock = false;
    /// The rarity that a piece must reach, or the grade that an agent must.
    int UnlockRarity = 0;
    bool IsVeyraSkill = false;
};

/// Explains a skill of a piece of equipment or of an agent, and says what unlocks it.
class EquipSkillDetailDialogView final : public QuorDialogViewBase<EquipSkillDetailDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/equipment/equip_skill_detail_dialog";

    /// Shows the skill in an icon that opens this dialog.
    static void BindIcon(SkillIconView& icon, const EquipSkillDetailDialogParameter& skill);

private:
    void SetParameters(Shared<EquipSkillDetailDialogParameter> param) override;

    Ref<SkillIconView> _skillIconView;
    Ref<Text> _skillNameText;
    Ref<Text> _skillDescriptionText;
    Ref<Text> _skillUnlockConditionText;
    FIELDS(_skillIconView, _skillNameText, _skillDescriptionText, _skillUnlockConditionText)
};

} // namespace Quor
