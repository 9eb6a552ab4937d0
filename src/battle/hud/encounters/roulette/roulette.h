#pragma once

#include "engine/engine.h"
#include "engine/loop/time.h"
#include "framework/core/model_base.h"
#include "framework/core/presenter_base.h"
#include "framework/core/view_base.h"
#include "protocol/schema/roulettes.h"

#include <vector>

namespace Quor {

class Button;
class Image;
class Sprite;
class Text;

/// Runs the highlight around a wheel, a step each frame, and brings it to a halt on the slot chosen in advance.
class RouletteModel final : public Kestrel::ModelBase {
public:
    /// From one tick to the next, at least.
    static constexpr double TickSeconds = 0.1666;

    /// Does nothing while the wheel spins.
    void StartRoulette(int hitIndex, int contentsCount);
    void StopRouletteRequest();

    /// These give the slot under the highlight.
    Stream<int> OnChangeselectContents() const { return _changeselectContentsSubject; }
    Stream<int> OnStopedRoulette() const { return _stopedRouletteSubject; }

private:
    Routine Spin(int hitIndex, int contentsCount);
    void Select(int index);

    Subject<int> _changeselectContentsSubject;
    Subject<int> _stopedRouletteSubject;
    RoutineHandle _spin;
    /// Runs from the request to stop.
    Stopwatch _sinceStop;
    int _selectContentsIndex = 0;
    double _nextTickTime = 0;
};

/// One slot of a wheel.
class RouletteContentView final : public Kestrel::ViewBase<> {
public:
    /// The two texts, when given, replace the row's icon and caption. For an item, the icon is named by an item id.
    void RefreshContent(const MasterData::Roulette& row, const std::string& iconName = {},
                        const std::string& info = {});
    void SetLook(Shared<Sprite> panel, Shared<Sprite> frame);
    void SetSelected(bool isSelected);
    void SetIconScale(float scale);

private:
    Ref<Image> _contentIcon;
    Ref<Text> _contentNameText;
    Ref<Image> _panelImage;
    Ref<Image> _selectFrame;
    FIELDS(_contentIcon, _contentNameText, _panelImage, _selectFrame)
};

/// The ring of slots, in its normal or its event look.
class RouletteView final : public Kestrel::ViewBase<> {
public:
    int ContentsCount() const { return static_cast<int>(_rouletteContents.size()); }
    void SetContents(const std::vector<MasterData::Roulette>& rows);
    void SetPanel(bool isEvent);
    void SelectContents(int index);

    /// Lets the slot's icon pulse once, and then sends `OnFinishedRoulette`.
    void Stoped(int index) { StartRoutine(Pulse(index)); }
    Stream<> OnFinishedRoulette() const { return _finishedRouletteSubject; }

private:
    void OnEnable() override { SelectContents(0); }
    Routine Pulse(int index);

    std::vector<Ref<RouletteContentView>> _rouletteContents;
    Ref<Image> _titleImage;
    std::vector<Ref<Node>> _eventEffects;
    Shared<Sprite> _normalPanel;
    /// One for each slot.
    std::vector<Shared<Sprite>> _eventPanels;
    Shared<Sprite> _normalTitle;
    Shared<Sprite> _eventTitle;
    Shared<Sprite> _rouletteNormalFrameSprite;
    Shared<Sprite> _rouletteEventFrameSprite;
    FIELDS(_rouletteContents, _titleImage, _eventEffects, _normalPanel, _eventPanels, _normalTitle, _eventTitle,
           _rouletteNormalFrameSprite, _rouletteEventFrameSprite)

    Subject<> _finishedRouletteSubject;
};

/// One wheel of the roulette dialog, with its buttons.
class RoulettePresenter final : public Kestrel::PresenterBase {
public:
    RoulettePresenter();

    void Initialize() override;
    Ref<RouletteView> View() const { return _view; }
    void SetNpcName(const std::string& key);

    /// Shows the stop button, or else those that ask for an advertisement first.
    void SetPaidFor(bool isPaidFor);
    void SetRewardAdStock(int stock);
    void StartRoulette(int hitIndex);
    void SetEnableButton(bool isEnabled);

    Stream<> OnClickStopButton() const;
    Stream<> OnClickBackButton() const;
    /// The advertisement was watched, or a pass has stood in for it.
    Stream<> OnEndRewardAd() const { return _endRewardAdSubject; }

private:
    Task<> StartRewardAd();
    void SetAdButtonsInteractable(bool isInteractable);

    Ref<RouletteView> _view;
    Ref<RouletteModel> _model;
    Ref<Text> _npcNameText;
    Ref<Button> _stopButton;
    Ref<Button> _rewardAdButton;
    Ref<Button> _backButton;
    Ref<Text> _rewardAdStockText;
    Ref<Node> _adIcon;
    Ref<Text> _adText;
    FIELDS(_view, _model, _npcNameText, _stopButton, _rewardAdButton, _backButton, _rewardAdStockText, _adIcon, _adText)

    Subject<> _endRewardAdSubject;
};

} // namespace Quor
