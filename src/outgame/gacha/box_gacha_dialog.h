#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "protocol/schema/event_managements.h"

#include <functional>

namespace Quor {

class BalloonTipView;
class BoxLineUpView;
class BoxStock;
class Button;
class GachaPanelView;
class Image;
class Text;
class TreasureBoxData;
class TreasureBoxPlayButtonView;

struct BoxGachaDialogParameter : DialogParameterBase {
    MasterData::EventManagement EventManagement;
    std::function<Task<bool>(Shared<TreasureBoxData> offer, int count)> PlayGachaApi;
    std::function<Task<bool>(int gachaId)> NextBoxGachaApi;
};

/// An event's numbered boxes, which empty as they are drawn: a page to play on, and one with the line-up.
class BoxGachaDialogView final : public QuorDialogViewBase<BoxGachaDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/gacha/box_gacha_dialog";

    /// Shows it until it asks to be closed.
    static Task<> Show(Shared<BoxGachaDialogParameter> parameter);

    /// Asks to be closed. The close button does so only on the box page.
    Stream<> OnClickCloseButton() const { return _closeDialogSubject; }
    /// Off while a draw is presented.
    void SetCamera(bool isActive);

    /// As it was at the opening.
    Shared<TreasureBoxData> BoxGachaData() const { return _boxGachaData; }
    /// The box that it shows. The server may have moved the player on since.
    int CurrentStep() const { return _currentStap; }

private:
    void Initialize() override;
    void SetParameters(Shared<BoxGachaDialogParameter> param) override;

    BoxStock Stock() const;
    void ShowLineUp(bool isShown);
    void RefreshUi();
    void ShowPlayButtons(int drawsLeft);
    void SetGachaPanel();
    void SetTime();
    bool ChackPlayGacha(int count) const;

    /// Whether the next box may be opened.
    bool CanLineUpButton() const;
    Task<> PlayGacha(int count);
    Task<> BoxGachaNextStep();
    Task<> OnClickLineUpButton();
    /// Asks first.
    Task<> OpenNextBox();
    static Task<bool> ShowConfirmCommonDialog();
    Task<> ShowChangeBoxCommonDialog() const;
    Task<> ShowEndDialog() const;
    void OnClickBack();
    static void OnClickTipsButton();

    Ref<Node> _boxGachaContent;
    Ref<BoxLineUpView> _lineUpContent;
    Ref<Image> _banner;
    Ref<Text> _eventTime;
    Ref<Image> _tokenImage;
    Ref<Text> _tokenCountText;
    Ref<GachaPanelView> _gachaPanelView;
    Ref<Text> _boxGachaStepCountText;
    Ref<Text> _boxGachaItemCountText;
    Ref<Image> _boxGachaItemGauge;
    Ref<Text> _middleText;
    Ref<TreasureBoxPlayButtonView> _singleBoxGacha;
    Ref<TreasureBoxPlayButtonView> _tenShotBoxGacha;
    Ref<TreasureBoxPlayButtonView> _multipleBoxGacha;
    /// This one opens the next box.
    Ref<Button> _lineupButton;
    Ref<Node> _lineupNotice;
    Ref<Button> _lineupShowButton;
    Ref<Button> _tipsButton;
    Ref<BalloonTipView> _balloonTip;
    FIELDS(_boxGachaContent, _lineUpContent, _banner, _eventTime, _tokenImage, _tokenCountText, _gachaPanelView,
           _boxGachaStepCountText, _boxGachaItemCountText, _boxGachaItemGauge, _middleText, _singleBoxGacha,
           _tenShotBoxGacha, _multipleBoxGacha, _lineupButton, _lineupNotice, _lineupShowButton, _tipsButton,
           _balloonTip)

    Shared<TreasureBoxData> _boxGachaData;
    int _currentStap = 1;
    /// As many draws as are both left and affordable.
    int _multipleShotCount = 1;
    Subject<> _closeDialogSubject;
};

} // namespace Quor
