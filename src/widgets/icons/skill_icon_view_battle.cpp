// What a skill's icon asks of the agent on the field.

#include "base/format.h"
#include "battle/buffs/buff_manager.h"
#include "battle/buffs/current_player.h"
#include "masterdata/buff_data.h"
#include "widgets/icons/skill_icon_view.h"

namespace Quor {

// Gives, say, "2/5" for two held of at most five. A skill without a buff, or no agent on the
// field, gives an empty text.
std::string SkillIconView::GetSkillCountText(int skillId) {
    const Shared<const BuffData> buff = BuffOf(skillId);
    const Ref<Player> player = buff ? CurrentPlayer() : nullptr;
    return player ? Format("{0}/{1}", player->CurrentBuffManager()->GetBuffsCount(skillId), buff->StackCount) : "";
}

// Judges only skills whose buff has the RandomIntervalAddBuff effect; others keep their look. For
// those it judges, an agent must be on the field.
void SkillIconView::SetAvailableTargetWeaponRandomBuff(int targetWeaponCategoryId, int skillId) {
    const Shared<const BuffData> buff = BuffOf(skillId);
    if (buff && buff->BuffEffectId == BuffEffectId::RandomIntervalAddBuff) {
        SetAvailable(
            CurrentPlayer()->CurrentBuffManager()->IsActiveRandomeBuff(targetWeaponCategoryId, buff->Category));
    }
}

} // namespace Quor
