/*
 * Explains one skill by its icon, name, description and unlock condition. `BindIcon` makes another
 * skill icon lead here, by giving it an action that opens this dialog with the same parameter.
 * `UnlockLine` chooses the wording of the condition.
 */
#include "widgets/dialogs/equip_skill_detail_dialog.h"

#include "app/dialogs/custom_dialog.h"
#include "engine/ui/graphics/text.h"
#include "framework/utility/utility.h"
#include "masterdata/queries/items.h"
#include "protocol/schema/rarities.h"
#include "protocol/schema/skills.h"
#include "rules/queries/skills.h"
#include "rules/text/text_manager.h"
#include "widgets/icons/skill_icon_view.h"

namespace Quor {

REGISTER_COMPONENT(EquipSkillDetailDialogView);

namespace {

// Wraps the rarity's name in a rich text colour tag built from its three channels. An unknown
// rarity gives an empty string, so the condition then appears without a name.
std::string ColoredRarityName(int rarityId) {
    const MasterData::Rarity rarity = MasterUtility::GetRarity(rarityId);
    if (!rarity.IsValid()) {
        return {};
    }
    const std::string color = Utility::GetHtmlStringRGB(rarity.Red(), rarity.Green(), rarity.Blue());
    return Format("<color=#{0}>{1}</color>", color, TextManager::Get(rarity.Name()));
}

// `UnlockRarity` is read in two ways: for an agent's skill a 3 goes into the text as the number
// itself, otherwise it is the id of the rarity whose coloured name is shown. An unlocked skill
// needs neither.
std::string UnlockLine(const EquipSkillDetailDialogParameter& param) {
    if (param.IsUnlock) {
        return TextManager::Get("unlocked");
    }
    if (param.IsVeyraSkill) {
        return TextManager::Format("gradeup_skill_unlock_text", param.UnlockRarity);
    }
    return TextManager::Format("unlock_condition_rarity_format", ColoredRarityName(param.UnlockRarity));
}

} // namespace

void EquipSkillDetailDialogView::BindIcon(SkillIconView& icon, const EquipSkillDetailDialogParameter& skill) {
    // Holds its own copy of the parameter, since the icon can be tapped long after the caller's
    // reference has gone.
    const auto explain = [skill](int, auto) { CustomDialog<EquipSkillDetailDialogView>::Show(Share(skill)); };
    icon.GetNode()->SetActive(true);
    icon.RefreshIconWithAction(skill.SkillId, explain, SkillIconView::TailPosition::Center,
                               {.IsUnlock = skill.IsUnlock});
    icon.HideName();
}

void EquipSkillDetailDialogView::SetParameters(Shared<EquipSkillDetailDialogParameter> param) {
    _skillIconView->RefreshIcon(param->SkillId, {.IsUnlock = param->IsUnlock});
    _skillIconView->HideName();

    const MasterData::Skill skill = MasterUtility::GetSkill(param->SkillId);
    _skillNameText->SetText(TextManager::Get(skill.Name()));
    _skillDescriptionText->SetText(TextManager::Get(skill.Description()));
    _skillUnlockConditionText->SetText(UnlockLine(*param));
}

} // namespace Quor
