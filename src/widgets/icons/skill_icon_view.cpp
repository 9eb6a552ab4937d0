/*
 * Puts a skill's icon, texts, count and state on a view whose parts partly depend on the template,
 * so optional parts are tested before use. RefreshIcon blanks the view on first use, reads the
 * skill's row and stores the id in SkillId, from which the weapon category methods later work. It
 * also sets the availability from its options, so the other SetAvailable methods must come after
 * it to have a lasting effect. PlayReel prepares shuffled entries and leaves the spinning to the
 * reel view.
 */
#include "widgets/icons/skill_icon_view.h"

#include "app/assets/icon_loader.h"
#include "app/game_manager.h"
#include "engine/loop/random.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/buff_data.h"
#include "protocol/schema/buff_effect_id.h"
#include "protocol/schema/buff_effects.h"
#include "protocol/schema/skills.h"
#include "protocol/schema/special_skills.h"
#include "rules/queries/skills.h"
#include "rules/text/text_manager.h"
#include "widgets/icons/reel_icon_view.h"
#include "widgets/icons/weapon_category_icon_view.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(SkillIconView);

namespace {

constexpr Color UnavailableTint{0.5F, 0.5F, 0.5F, 1};

/// The names of a skill's icon and texts, whichever table it is in.
struct SkillLook {
    std::string Icon;
    std::string NameKey;
    std::string DescriptionKey;
};

// Skills and special skills have rows with the same three getters, so one template reads both.
template <class Row>
SkillLook LookOf(const Row& row) {
    return {row.Icon(), row.Name(), row.Description()};
}

void SetOptionalText(Ref<Text> label, std::string text) {
    if (label) {
        label->SetText(std::move(text));
    }
}

void SetOptionalActive(Ref<Node> node, bool isActive) {
    if (node) {
        node->SetActive(isActive);
    }
}

} // namespace

// The flag is tested and set in one step, so a later call can't wipe what a refresh has shown. The
// button stays dead until RefreshIconWithAction or SetButtonEnable turns it on.
void SkillIconView::Initialize() {
    if (std::exchange(IsInitialized, true)) {
        return;
    }
    _skillIconButton->Interactable = false;
    _skillIcon->GetNode()->SetActive(false);
    HideName();
    SetOptionalText(_skillCountText, {});
    SetOptionalText(_skillDetailText, {});
    SetOptionalActive(_lockObject, false);
    SetOptionalActive(_weaponCategoryIconArea, false);
    if (_reelIconView) {
        _reelIconView->Hide();
    }
}

void SkillIconView::RefreshIcon(int skillId, const SkillIconOptions& options) {
    Initialize();
    SkillId = skillId;
    const SkillLook look = options.IsSpecialSkill ? LookOf(MasterUtility::GetSpecialSkill(skillId))
                                                  : LookOf(MasterUtility::GetSkill(skillId));
    _skillIcon->GetNode()->SetActive(true);
    const std::string icon = options.IconName.value_or(look.Icon);
    if (options.IsSpecialSkill) {
        GameManager::IconLoader().LoadSpecialSkillIcon(_skillIcon, icon);
    } else {
        GameManager::IconLoader().LoadSkillIcon(_skillIcon, icon);
    }

    // An option that is set wins even when it is an empty text, which then blanks the label
    // without a lookup.
    _skillNameText->SetText(options.SkillName ? *options.SkillName : TextManager::Get(look.NameKey));
    SetOptionalText(_skillCountText, GetSkillCountText(skillId));
    SetOptionalText(_skillDetailText,
                    options.Description ? *options.Description : TextManager::Get(look.DescriptionKey));
    SetAvailable(options.IsAvailable);
    SetOptionalActive(_lockObject, !options.IsUnlock);
}

void SkillIconView::RefreshIconWithAction(int skillId, ClickAction onClickIcon, TailPosition tailPosition,
                                          const SkillIconOptions& options) {
    RefreshIcon(skillId, options);
    _skillIconButton->Interactable = options.IsInteractable && onClickIcon;
    // The old action goes first, or a reused icon would run both at a tap. The new handler copies
    // the id and tail position, as the parameters are gone by then.
    _onClick.Dispose();
    if (onClickIcon) {
        _onClick = OnClickSkillIconButton().Subscribe(this, [=] { onClickIcon(skillId, tailPosition); });
    }
}

Stream<> SkillIconView::OnClickSkillIconButton() const {
    return _skillIconButton->OnClick();
}

void SkillIconView::SetButtonEnable(bool isEnabled) {
    _skillIconButton->Interactable = isEnabled;
    if (const Ref<Graphic> face = _skillIconButton->GetComponent<Graphic>()) {
        face->RaycastTarget = isEnabled;
    }
}

void SkillIconView::HideName() {
    _skillNameText->SetText({});
}

// Changes the texts alone: the picture, the count and SkillId stay as they were, so the weapon
// categories are still those of the skill last refreshed.
void SkillIconView::ChangeSkillName(int skillId) {
    const MasterData::Skill skill = MasterUtility::GetSkill(skillId);
    _skillNameText->SetText(TextManager::Get(skill.Name()));
    SetOptionalText(_skillDetailText, TextManager::Get(skill.Description()));
}

Task<> SkillIconView::PlayReel(int stopSkillId, std::vector<int> reelSkillIdList, float addReelAnimationTime,
                               SkillCallback onChangeReel, SkillCallback onStopReel) {
    // Without a reel in the template it finishes at once and calls neither callback.
    if (!_reelIconView) {
        co_return;
    }
    _reelIconView->Show();
    Random::Cosmetic().Shuffle(reelSkillIdList);

    std::vector<ReelIconView::ReelInfo> entries;
    int stopIndex = 0;
    // The stop index is sought after the shuffle: for 9 in a shuffled {7, 3, 9} it is 2. If the id
    // occurs twice the later place counts, and if it is missing the index stays 0.
    for (const int skillId : reelSkillIdList) {
        if (skillId == stopSkillId) {
            stopIndex = static_cast<int>(entries.size());
        }
        const Promise<Shared<Sprite>> picture;
        GameManager::IconLoader().LoadSkillIcon({this, [picture](Shared<Sprite> icon) { picture.SetResult(icon); }},
                                                MasterUtility::GetSkill(skillId).Icon());
        // Waits for one picture before asking for the next, so the reel starts with its pictures
        // at hand.
        entries.push_back({skillId, co_await picture.GetTask()});
    }
    co_await _reelIconView->PlayReel(entries, stopIndex, addReelAnimationTime, onChangeReel, onStopReel);
    _reelIconView->Hide();
}

Shared<const BuffData> SkillIconView::BuffOf(int skillId) {
    return MasterUtility::GetBuff(MasterUtility::GetSkill(skillId).BuffId());
}

// Keeps the shown skill's categories that are also among the targets, in ascending order. With {3,
// 0, 1} for the skill and {1, 3, 5} as targets it gives {1, 3}; a 0 is dropped even if the targets
// hold it.
std::vector<int> SkillIconView::GetAvailableWeaponList(const std::vector<int>& targetWeaponCategoryIdList) const {
    std::vector<int> categories;
    for (const int category : MasterUtility::GetBuffEffectFindBySkill(SkillId).WeaponCategoryList()) {
        if (category != 0 && std::ranges::count(targetWeaponCategoryIdList, category) > 0) {
            categories.push_back(category);
        }
    }
    std::ranges::sort(categories);
    return categories;
}

void SkillIconView::RefreshWeaponCategoryIcon(const std::vector<int>& targetWeaponCategoryIdList) {
    if (!_weaponCategoryIconArea) {
        return;
    }
    for (const Ref<WeaponCategoryIconView>& mark : std::exchange(_weaponCategoryIcons, {})) {
        mark->GetNode()->SetActive(false);
        mark->GetNode()->Destroy();
    }
    // The origin is a pattern for the clones, so it stays hidden itself. A template with the area
    // needs it too.
    _weaponCategoryIconOrigin->GetNode()->SetActive(false);
    for (const int category : GetAvailableWeaponList(targetWeaponCategoryIdList)) {
        const Ref<WeaponCategoryIconView> mark =
            Clone<WeaponCategoryIconView>(_weaponCategoryIconOrigin, _weaponCategoryIconArea);
        mark->GetNode()->SetActive(true);
        mark->SetWeaponCategory(category);
        _weaponCategoryIcons.push_back(mark);
    }
    _weaponCategoryIconArea->SetActive(!_weaponCategoryIcons.empty());
}

void SkillIconView::SetAvailable(bool isAvailable) {
    for (const Ref<Image>& image : {Ref<Image>(_frameImage), _skillIcon}) {
        if (image) {
            image->Grey = !isAvailable;
            image->SetColor(isAvailable ? Color::White : UnavailableTint);
        }
    }
}

void SkillIconView::SetAvailableTargetWeapon(const std::vector<int>& targetWeaponCategoryIdList) {
    SetAvailable(!GetAvailableWeaponList(targetWeaponCategoryIdList).empty());
}

// Lights up a skill without a buff; one with a buff keeps its present look.
void SkillIconView::SetAvailableSkillBuffs(int skillId) {
    if (!BuffOf(skillId)) {
        SetAvailable(true);
    }
}

bool SkillIconView::SetAvailableExclalife(int usedCount, int skillId) {
    const Shared<const BuffData> buff = BuffOf(skillId);
    // The count matters only for a skill whose buff is an extra life. For others the look stays as
    // it was.
    const bool isUsedUp = usedCount > 0 && buff && buff->BuffEffectId == BuffEffectId::ExtraLife;
    if (isUsedUp) {
        SetAvailable(false);
    }
    return isUsedUp;
}

} // namespace Quor
