#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "outgame/shell/shared_input_block.h"
#include "protocol/schema/fwd.h"
#include "widgets/level_up/shown_gold_price.h"

#include <functional>

namespace Quor {

class BalloonTipView;
class CharacterTextureView;
class CharaGradeUpSkillContent;
class CharaSummaryView;
class ItemIconView;
class LevelUpButton;
class LevelUpDirectionContent;
class Text;

struct CharaGradeUpDialogParameter : DialogParameterBase {
    int VeyraId = 0;
    /// True when the server has raised the grade and the stores show it.
    std::function<Task<bool>(int userVeyraId)> OnReinforceVeyra;
    /// Whether a request has been sent, whatever came of it.
    bool IsGradeUpCharacter = false;
};

/// Raises an agent's grade, step after step while its button is held. Of an agent that is not owned it lists the
/// skills.
class CharaGradeUpDialogView final : public QuorDialogViewBase<CharaGradeUpDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/characters/chara_grade_up_dialog";

    bool IsGradeUpCharacter() const { return _param->IsGradeUpCharacter; }

private:
    void Initialize() override;
    void SetParameters(Shared<CharaGradeUpDialogParameter> param) override;
    Task<> OnOpen() override;
    void OnHide() override;

    Shared<Server::Models::UserVeyra> UserVeyra() const;
    void RefreshGradeUpData();
    void ShowMaterialCost(const MasterData::VeyraGrade& price);
    void RefreshGradeUpButton();

    void OnClickGradeUp();
    /// Tells the player what stands in the way, if anything does.
    bool CheckCanGradeUp();
    Task<> GradeUp();
    Task<> ShowCampaignFinish(CampaignUtility::CampaignType campaignType);
    void ShowNoGradeUpText();
    void CloseNoGradeUpText();

    // What it shows of a step: chara_grade_up_dialog_productions.cpp.
    void CreateSkillList();
    void ShowSkillsAtGrade(int grade);
    void GradeMax(bool canGradeUp);
    Task<> LevelUpParticleProduction();
    Task<> LevelUpProduction();

    Ref<Text> _titleText;
    Ref<CharaSummaryView> _summary;
    Ref<CharacterTextureView> _characterTexture;
    Ref<ScrollView> _scroll;
    Ref<Node> _skillContentArea;
    Ref<CharaGradeUpSkillContent> _skillIconOrigin;
    Ref<Node> _materialContentArea;
    Ref<Node> _materialItemCountArea;
    Ref<ItemIconView> _materialItemIcon;
    Ref<Text> _materialItemNameText;
    Ref<Text> _materialItemCountText;
    Ref<Node> _reinforceCampaignText;
    Ref<Node> _maximumGrade;
    Ref<LevelUpButton> _gradeUpButton;
    Ref<Node> _lvUpButton;
    Ref<Node> _lvMaxButton;
    Ref<Text> _coinCountText;
    Ref<Node> _goldCampaignText;
    Ref<Node> _noGradeUpTextObject;
    Ref<BalloonTipView> _balloonTip;
    Vector2 _requireIconRelativePosition;
    Ref<LevelUpDirectionContent> _directionContent;
    /// Inside the backdrop, which has to go on taking taps.
    Ref<CanvasGroup> _canvasGroup;
    FIELDS(_titleText, _summary, _characterTexture, _scroll, _skillContentArea, _skillIconOrigin, _materialContentArea,
           _materialItemCountArea, _materialItemIcon, _materialItemNameText, _materialItemCountText,
           _reinforceCampaignText, _maximumGrade, _gradeUpButton, _lvUpButton, _lvMaxButton, _coinCountText,
           _goldCampaignText, _noGradeUpTextObject, _balloonTip, _requireIconRelativePosition, _directionContent,
           _canvasGroup)

    std::vector<Ref<CharaGradeUpSkillContent>> _skillContentList;
    ShownGoldPrice _gradeUpGold{CampaignUtility::TargetQuestType::CharacterEnhancement};
    bool _isCampaignMaterial = false;
    Subscription _noGradeUpTextTimer;

    /// A held button's steps overlap. All of them hold this block, and the last shows what they gained.
    SharedInputBlock _inputBlock;
    int _runningStepCount = 0;
    bool _hasUnshownGain = false;
};

} // namespace Quor
