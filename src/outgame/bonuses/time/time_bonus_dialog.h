#pragma once

#include "app/dialogs/custom_dialog_presenter.h"
#include "app/dialogs/quor_dialog_view.h"
#include "base/date_time.h"
#include "outgame/bonuses/time/time_bonus_rates.h"
#include "protocol/schema/time_bonuses.h"

#include <functional>

namespace Quor {

class BalloonTipView;
class Button;
class CharaIconView;
class CharaReleaseEffect;
class CharacterTextureView;
class Image;
class ItemIconView;
class Text;
class TimeBonusDialogModel;
class TimeBounusIconView;

struct TimeBonusDialogParameter : DialogParameterBase {
    TimeSpan Span;
    bool IsLimit = false;
    bool IsAdReceive = false;
    TimeSpan AdSpan;
};

/// Shows what has piled up, and what raises it. The counts are a preview: the server does its own sums.
class TimeBonusDialogView final : public QuorDialogViewBase<TimeBonusDialogParameter> {
public:
    void SetQuestClearCount(int normal, int hard);
    void SetTimeBonusCountTime(TimeSpan span, bool isLimit);
    void SetAdReceiveIntervalTime(bool isReceive, TimeSpan span);
    void UpdateDialogWhenGetItem();
    /// The home tab's badge: 1 while the bonus can be collected, else 2 while the advertisement is offered, else 0.
    int IsHasNotBeenTakenTimeBonus() const;
    Task<> ShowBonusListDialog();

    Stream<> OnClickGetItemButton() const;
    Stream<> OnClickAdGetItemButton() const;
    Stream<> OnClickBonusButton() const;
    Stream<> OnClickTipsButton() const;

    /// Set by the opener. True when the pass was bought.
    std::function<Task<bool>()> ShowPurchaseBattlePassDialog;

private:
    /// The places in `_abilityLvBonusIconList`.
    enum RateIcon { PlayerIcon, AbilityIcon, QuestIcon, SeasonIcon };

    struct ItemContent {
        MasterData::TimeBonus TimeBonus;
        Ref<ItemIconView> IconView;
    };

    void Initialize() override;
    void SetParameters(Shared<Parameter> param) override;
    Task<> OnOpen() override;
    void OnHide() override;

    void SetTimeGauge(int minutes, bool isLimit);
    void SetReceiveButton(TimeSpan span);
    void SetItemCount(int minutes);
    void ShowAdLabel();

    // The icons and their balloons: time_bonus_dialog_icons.cpp.
    void BindRateIcons();
    void ShowRates();
    void CreateItemIcon();
    void CreateVeyraIcons();
    void ShowRateTip(std::string text, Ref<Component> icon);
    void ShowPlayerTip();
    void ShowQuestTip();
    Task<> OnClickSeasonIcon();
    void OnClickVeyraIcon(Ref<CharaIconView> icon);
    Task<> CheckCharaDetailDialog(int veyraId);

    Ref<Text> _timeCountText;
    Ref<Button> _getButton;
    Ref<Node> _timeButton;
    Ref<Text> _timeButtonText;
    Ref<Button> _adGetButton;
    Ref<Node> _timeAdButton;
    Ref<Text> _timeAdButtonText;
    std::vector<Ref<TimeBounusIconView>> _abilityLvBonusIconList;
    Ref<Node> _charaContentArea;
    Ref<CharaIconView> _charaIconOrigin;
    Ref<CharaReleaseEffect> _charaReleaseEffect;
    Ref<ScrollView> _charaContentScrollRect;
    Ref<Node> _getItemContentArea;
    Ref<ItemIconView> _itemIconOrigin;
    Ref<ScrollView> _itemContentScrollRect;
    Ref<CharacterTextureView> _characterTexture;
    Ref<Button> _bonusButton;
    Ref<BalloonTipView> _balloonTip;
    Ref<Button> _tipsButton;
    Ref<Button> _closeButton;
    Ref<Image> _timeGaugeBody;
    Ref<Node> _gaugeMaxText;
    Ref<Text> _gaugeMaxCountText;
    Ref<Node> _adIcon;
    Ref<Text> _adText;
    FIELDS(_timeCountText, _getButton, _timeButton, _timeButtonText, _adGetButton, _timeAdButton, _timeAdButtonText,
           _abilityLvBonusIconList, _charaContentArea, _charaIconOrigin, _charaReleaseEffect, _charaContentScrollRect,
           _getItemContentArea, _itemIconOrigin, _itemContentScrollRect, _characterTexture, _bonusButton, _balloonTip,
           _tipsButton, _closeButton, _timeGaugeBody, _gaugeMaxText, _gaugeMaxCountText, _adIcon, _adText)

    int _normalQuestClearLv = 0;
    int _hardQuestClearLv = 0;
    TimeBonusRates _rates;
    std::vector<Ref<CharaIconView>> _charaContentList;
    std::vector<ItemContent> _itemContentList;
};

/// Keeps the dialog's clock running, and collects the bonus for it. It lives in the home scene, beside the model.
class TimeBonusDialogPresenter final : public CustomDialogPresenterBase<TimeBonusDialogView> {
public:
    /// Only the first call does anything.
    void SubInitialize();
    /// The bonus as it stands, after `SubInitialize`.
    Shared<TimeBonusDialogParameter> CurrentParameter() const;

private:
    Task<> OnClickReceiveToUpdateData(bool isUseAd);
    static Task<bool> ShowADView();

    Ref<TimeBonusDialogModel> _model;
    FIELDS(_model)

    bool _isSubInitialized = false;
};

} // namespace Quor
