#pragma once

#include "app/dialogs/quor_dialog_view.h"

namespace Quor {

class SkillIconView;
class Text;

enum class SkillSelectDialogType { InitSkill = 0, AddSkill = 1 };

struct SkillSelectDialogParameter : DialogParameterBase {
    SkillSelectDialogType DialogType = SkillSelectDialogType::AddSkill;
    std::vector<int> SelectableSkillIdList;
    /// What passes on every reel while it spins. It includes the offered skills.
    std::vector<int> ReelSkillIdList;
};

/// Offers skills on spinning reels. Game time stands still while it is open.
class SkillSelectDialogView final : public QuorDialogViewBase<SkillSelectDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/skills/skill_select_dialog";
    static constexpr int ReelSkillCount = 6;
    using SkillSelectDialogType = Quor::SkillSelectDialogType;

    Stream<int> OnClickSkillIcon() const { return _onClickSkillIcon; }
    /// The chosen skill, or 0 for a dialog button: `CustomDialog<...>::Show(param, &SkillSelectDialogView::OnChoice)`.
    Stream<int> OnChoice() const;

private:
    void SetParameters(Shared<SkillSelectDialogParameter> param) override;
    Task<> OnOpen() override;
    Task<> OnClose() override;
    void OnHide() override;

    Task<> CreateSkillIcons();
    Task<> AddSkillIcon(int skillId, float addReelAnimationTime);
    void ShowOffer(Ref<SkillIconView> icon, int skillId);
    void ResumeBattle();
    Task<> OpenPauseDialog();

    Ref<Text> _titleText;
    Ref<Node> _skillContentArea;
    Ref<SkillIconView> _skillIconOrigin;
    Ref<Text> _tapText;
    FIELDS(_titleText, _skillContentArea, _skillIconOrigin, _tapText)

    Subject<int> _onClickSkillIcon;
    std::vector<Ref<SkillIconView>> _skillIcons;
    bool _isHoldingBattle = false;
};

} // namespace Quor
