/*
 * Writes an agent's name, weapon category, grade and stats into text nodes. Each method looks the
 * agent up afresh by id and keeps nothing, so after a change of grade the caller has to call them
 * again.
 */
#include "outgame/characters/chara_summary_view.h"

#include "base/format.h"
#include "base/numeric.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/agents.h"
#include "persistence/stores/inventory_stores.h"
#include "protocol/schema/veyras.h"
#include "rules/agents/character_utility.h"
#include "rules/queries/texts.h"
#include "widgets/icons/weapon_category_icon_view.h"

namespace Quor {

REGISTER_COMPONENT(CharaSummaryView);

namespace {

// A value of 120 with a gain of 15 reads as 120(+15), with the gain coloured by rich text tags.
std::string WithGain(int value, int gain) {
    return Format("{0}(<color=#4b9100>+{1}</color>)", value, gain);
}

} // namespace

int GradeOf(int veyraId) {
    const auto owned = CharacterUtility::GetUserVeyra(veyraId);
    // Grade 1 stands in for a missing record, which lets ShowName work for an agent that is still
    // locked.
    return owned ? WrapToInt(owned->Grade) : 1;
}

void CharaSummaryView::ShowName(int veyraId) {
    const MasterData::Veyra veyra = MasterUtility::GetVeyra(veyraId);
    _charaDetailVeyraNameText->SetText(VeyraExtensions::GetName(veyra));
    _weaponCategoryIconView->SetWeaponCategory(veyra.SpecialWeaponCategory());
    _gradeCountText->SetText(CharacterUtility::GetGradeText(GradeOf(veyraId)));
}

void CharaSummaryView::ShowAttack(int veyraId, bool withGain) {
    const int attack = CharacterUtility::GetUserVeyraAttack(veyraId);
    // The gain is looked up only when it is wanted, and it is shown beside the attack and not
    // added to it.
    AttackCountText->SetText(withGain ? WithGain(attack, CharacterUtility::GetUserVeyraGradeUpAttack(veyraId))
                                      : std::to_string(attack));
}

void CharaSummaryView::ShowHp(int veyraId, bool withGain) {
    const int hp = CharacterUtility::GetUserVeyraHp(veyraId);
    HpCountText->SetText(withGain ? WithGain(hp, CharacterUtility::GetUserVeyraGradeUpHp(veyraId))
                                  : std::to_string(hp));
}

} // namespace Quor
