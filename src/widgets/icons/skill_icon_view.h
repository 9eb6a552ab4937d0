#pragma once

#include "framework/core/view_base.h"
#include "widgets/balloon_tip_view.h"

namespace Quor {

class Button;
class Image;
class ReelIconView;
class Text;
class WeaponCategoryIconView;

namespace MasterData::Wrapper {
struct BuffData;
}

/// How a skill icon shows its skill: `icon->RefreshIcon(id, {.IsUnlock = false})`.
struct SkillIconOptions {
    /// These three replace what the skill's row names.
    std::optional<std::string> IconName;
    std::optional<std::string> SkillName;
    std::optional<std::string> Description;
    bool IsAvailable = true;
    /// The id is that of a special move.
    bool IsSpecialSkill = false;
    bool IsUnlock = true;
    /// For `RefreshIconWithAction`.
    bool IsInteractable = true;
};

/// Shows a skill, on every screen. Its templates are "ui/skills/skill_icon", a tile, and "ui/skills/skill_card", a wide
/// card with name, description, stack count, weapon marks and a reel.
class SkillIconView final : public Kestrel::ViewBase<> {
public:
    using TailPosition = BalloonTipView::TailPosition;
    using ClickAction = std::function<void(int skillId, TailPosition tailPosition)>;
    using SkillCallback = std::function<void(int skillId)>;

    /// Blanks the view, the first time only.
    void Initialize();
    void RefreshIcon(int skillId, const SkillIconOptions& options = {});
    /// Replaces what a tap does. The action is kept for as long as the view lives.
    void RefreshIconWithAction(int skillId, ClickAction onClickIcon, TailPosition tailPosition = TailPosition::Center,
                               const SkillIconOptions& options = {});
    Stream<> OnClickSkillIconButton() const;
    void SetButtonEnable(bool isEnabled);
    void HideName();
    void ChangeSkillName(int skillId);
    /// Held and limit, for the agent on the field. Empty outside a battle.
    static std::string GetSkillCountText(int skillId);

    /// Spins through the skills in random order, and finishes when it has stopped.
    Task<> PlayReel(int stopSkillId, std::vector<int> reelSkillIdList, float addReelAnimationTime,
                    SkillCallback onChangeReel, SkillCallback onStopReel);

    /// Marks those of the categories that the shown skill works with.
    void RefreshWeaponCategoryIcon(const std::vector<int>& targetWeaponCategoryIdList);
    std::vector<int> GetAvailableWeaponList(const std::vector<int>& targetWeaponCategoryIdList) const;

    /// An unavailable skill is grey.
    void SetAvailable(bool isAvailable);
    void SetAvailableTargetWeapon(const std::vector<int>& targetWeaponCategoryIdList);
    void SetAvailableTargetWeaponRandomBuff(int targetWeaponCategoryId, int skillId);
    void SetAvailableSkillBuffs(int skillId);
    /// True when it greyed out a used extra life.
    bool SetAvailableExclalife(int usedCount, int skillId);

    bool IsInitialized = false;
    int SkillId = 0;

private:
    static Shared<const MasterData::Wrapper::BuffData> BuffOf(int skillId);

    OptionalRef<Image> _frameImage;
    Ref<Image> _skillIcon;
    Ref<Text> _skillNameText;
    OptionalRef<Text> _skillCountText;
    OptionalRef<Text> _skillDetailText;
    Ref<Button> _skillIconButton;
    OptionalRef<ReelIconView> _reelIconView;
    OptionalRef<Node> _lockObject;
    OptionalRef<Node> _weaponCategoryIconArea;
    OptionalRef<WeaponCategoryIconView> _weaponCategoryIconOrigin;
    FIELDS(_frameImage, _skillIcon, _skillNameText, _skillCountText, _skillDetailText, _skillIconButton, _reelIconView,
           _lockObject, _weaponCategoryIconArea, _weaponCategoryIconOrigin)

    Subscription _onClick;
    std::vector<Ref<WeaponCategoryIconView>> _weaponCategoryIcons;
};

} // namespace Quor
