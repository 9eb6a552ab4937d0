#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "engine/math/color.h"
#include "framework/core/view_base.h"
#include "protocol/local_app_const.h"

namespace Quor {

class Button;
class Image;
class Text;
class UseItemCountCountentView;

struct GameReviveDialogParameter : DialogParameterBase {
    /// In seconds.
    float CountDownTime = 10;
    int ReviveFreeCount = 0;
    int ReviveAdCount = 0;
    /// The price in crystals, and those that the player holds.
    int ResurrectionGemCount = 0;
    int CrystalCount = 0;
    /// The revivals left in this battle.
    int RemainResurrectionTime = 0;
    bool IsAdSkip = false;
    /// The view's answer.
    LocalAppConst::RebirthCostType CostType = LocalAppConst::RebirthCostType::Default;

    bool IsStoneRevive() const { return CrystalCount >= ResurrectionGemCount; }
};

/// One way to revive: a button, with a badge when it can be used more than once.
class GameReviveButtonView final : public Kestrel::ViewBase<> {
public:
    Stream<> OnClickReviveButton() const;
    void SetActive(bool isActive) { GetNode()->SetActive(isActive); }
    void SetButtonInteractable(bool isInteractable);
    void SetButtonText(std::string text);
    void SetButtonTextColor(Color color);
    void SetSkipAD(bool isSkipped);
    void SetReviveCount(int count);

private:
    Ref<Button> _reviveButton;
    Ref<Text> _reviveButtonText;
    OptionalRef<Node> _reviveCountObject;
    OptionalRef<Text> _reviveCountText;
    OptionalRef<Node> _adIcon;
    FIELDS(_reviveButton, _reviveButtonText, _reviveCountObject, _reviveCountText, _adIcon)
};

/// Stops time after a fall and offers the ways back until its count-down ends. The opener restores the time scale.
class GameReviveDialogView final : public QuorDialogViewBase<GameReviveDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/battle/revive_dialog";

    /// The player may be revived in the way that the parameter's `CostType` says.
    Stream<> RviveObserble() const { return _rviveSubject; }
    Stream<> FinishRviveCountDownObserble() const { return _finishRviveCountDownSubject; }
    /// The player gives up.
    Stream<> OnClickCloseButton() const;
    /// All three in one: true for a revival.
    Stream<bool> OnAnswer() const;

private:
    void Initialize() override;
    void SetParameters(Shared<GameReviveDialogParameter> param) override;
    Task<> OnOpen() override;
    Task<> OnClose() override;
    void Update() override;
    void OnApplicationPause(bool isPaused) override;

    void ShowCrystalPayment();
    void ShowTimeLeft();
    void SetButtonsInteractable(bool isInteractable);
    void Choose(LocalAppConst::RebirthCostType costType);
    void ReviveAtOnce(LocalAppConst::RebirthCostType costType);
    Task<> OnClickAdRecoveryButton();

    Ref<Node> _crystalPaymentArea;
    Ref<Text> _reviveCountNumText;
    Ref<Text> _reviveRemainText;
    Ref<GameReviveButtonView> _reviveStoneUseButton;
    Ref<GameReviveButtonView> _reviveFreeButton;
    Ref<GameReviveButtonView> _reviveViewADButton;
    Ref<Button> _closeButton;
    Ref<UseItemCountCountentView> _useFreeCrystalContent;
    Ref<UseItemCountCountentView> _usePremiumCrystalContent;
    Ref<Image> _countDownRing;
    FIELDS(_crystalPaymentArea, _reviveCountNumText, _reviveRemainText, _reviveStoneUseButton, _reviveFreeButton,
           _reviveViewADButton, _closeButton, _useFreeCrystalContent, _usePremiumCrystalContent, _countDownRing)

    Subject<> _finishRviveCountDownSubject;
    Subject<> _rviveSubject;
    float _revivePossibleTime = 0;
    bool _isCountingDown = false;
    /// False for the first frame after the game was in the background, whose time is not counted.
    bool _isUpdateCountDown = true;
};

} // namespace Quor
