#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "persistence/records/small_records.h"

#include <vector>

namespace Quor {

class BalloonTipView;
class Button;
class CharaIconView;
class SkillIconView;
class Text;

struct BattlePauseDialogParameter : DialogParameterBase {};

/// Stops the battle and shows the party and its skills. It never closes by itself.
class BattlePauseDialogView final : public QuorDialogViewBase<BattlePauseDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/battle/pause_dialog";

    /// The player wants to go on.
    Stream<Ref<DialogButton>> OnClickCloseButton() const { return OnClickButton(); }

private:
    void Initialize() override;
    void SetParameters(Shared<BattlePauseDialogParameter> param) override;
    Task<> OnOpen() override;
    Task<> OnClose() override;

    void CreateSkilListContents();
    Ref<SkillIconView> AddSkillIcon(int skillId, int index);
    void SetCharacterIcon();
    void ShowCoinState();
    void OnClickCoinButton();
    Task<> OnClickRetreatButton();

    Ref<Node> _skillIconContetArea;
    Ref<SkillIconView> _skillIconOrigin;
    Ref<Node> _noSkillsText;
    Ref<BalloonTipView> _balloonTip;
    Vector2 _balloonRelativePosition;
    Ref<Button> _retreatButton;
    Ref<Button> _coinViewButton;
    Ref<Text> _coinTipText;
    Ref<Button> _soundSettingDialogButton;
    Ref<Button> _rankConditionButton;
    std::vector<Ref<CharaIconView>> _charaIconViews;
    FIELDS(_skillIconContetArea, _skillIconOrigin, _noSkillsText, _balloonTip, _balloonRelativePosition, _retreatButton,
           _coinViewButton, _coinTipText, _soundSettingDialogButton, _rankConditionButton, _charaIconViews)

    LocalGameConstants::CoinDisplayStates _coinState{};
    /// Whether the clear time was running when the dialog stopped it.
    bool _isMeasure = false;
};

} // namespace Quor
