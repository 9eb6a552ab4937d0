/*
 * Plays a dialog's opening and closing timelines and gathers its ways out: buttons, backdrop and
 * back key. Opening blocks raycasts at once but makes the group interactable only after the
 * animation, and closing takes the two back in reverse order. The back key runs through a subject
 * that is cleared at each opening; its first new subscriber presses the close button, and
 * `OnClickModal` merges it with the backdrop taps. Subscriptions made during an opening go into
 * `_whileOpen`, so hiding ends them.
 */
#include "app/dialogs/quor_dialog_view.h"

#include "app/android_back_key_manager.h"
#include "app/dialogs/dialog_const.h"
#include "engine/animation/timeline_player.h"
#include "engine/reactive/streams.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/controls/pointer_trigger.h"
#include "engine/ui/controls/scroll_view.h"
#include "masterdata/queries/constants.h"
#include "sound/sound_manager.h"

#include <algorithm>

namespace Quor {

namespace {

constexpr std::string_view StandardOpenTimeline = "ui/timelines/dialog_open.xml";
constexpr std::string_view StandardCloseTimeline = "ui/timelines/dialog_close.xml";

/// For this long after the opening, a tap on the backdrop is the second half of the one that opened the dialog.
constexpr double BackdropDelaySeconds = 0.3;

bool IsCloseButton(const Ref<DialogButton>& button) {
    return button->ButtonType == DialogButtonType::Close;
}

} // namespace

QuorDialogView::QuorDialogView() = default;
QuorDialogView::~QuorDialogView() = default;

Ref<Canvas> QuorDialogView::RootCanvas() const {
    return _rootCanvas;
}

Stream<Ref<DialogButton>> QuorDialogView::OnClickButton() const {
    std::vector<Stream<Ref<DialogButton>>> clicks;
    // Inactive buttons are included, so one that is switched on later is heard too. Each must have
    // a `Button` beside it on its node.
    for (const Ref<DialogButton>& button : GetComponentsInChildren<DialogButton>(Inactive::Include)) {
        clicks.push_back(button->GetComponent<Button>()->OnClick().Map([button] { return button; }));
    }
    return Streams::Merge(clicks);
}

Stream<> QuorDialogView::OnClickClose() const {
    return OnClickButton().Filter(IsCloseButton).AsUnit();
}

Stream<bool> QuorDialogView::OnDecision() const {
    return OnClickButton().Map(
        [](Ref<DialogButton> button) { return button->ButtonType == DialogButtonType::Decision; });
}

Stream<> QuorDialogView::OnClickModal() const {
    const Stream<> backKey = _onClickAndroidBack;
    // Without a backdrop trigger, the back key is all that remains.
    return _modalTrigger ? backKey.Merge(_modalTrigger->Clicked.AsUnit()) : backKey;
}

Stream<bool> QuorDialogView::YesOrNo(Stream<> yes) const {
    return YesOrNo(yes, OnClickClose());
}

Stream<bool> QuorDialogView::YesOrNo(Stream<> yes, Stream<> no) {
    return yes.MapTo(true).Merge(no.MapTo(false));
}

void QuorDialogView::OnClickDialogButton(Ref<DialogButton> button) {
    if (IsAnimating) {
        return;
    }
    if (const Kestrel::DialogCallback callback = OnClickCallback) { // A copy: it may replace itself.
        callback(button);
    } else {
        Close();
    }
}

void QuorDialogView::ResetScroll(Ref<ScrollView> scrollRect) {
    // Any fling is stopped first, since it would carry the list away from its top again.
    scrollRect->StopMovement();
    scrollRect->SetOffset({});
}

Task<> QuorDialogView::OnOpen() {
    GetNode()->SetTag(DialogConst::Tag);
    _rootCanvasGroup->BlocksRaycasts = true;
    _rootCanvasGroup->Interactable = false;
    _rootCanvasGroup->Alpha = 1;
    SetBackdropAnswers(false);
    // `Play` comes before the delay, since it may have to create the player that `DelayOpening`
    // pauses.
    const Task<> animation = Play(_openPlayableAsset, StandardOpenTimeline);
    ListenToBackKey();
    if (_delayOpen) {
        co_await DelayOpening();
    }
    co_await animation;
    _rootCanvasGroup->Interactable = true;
    // The wait counts from the end of the animation. It belongs to `_whileOpen`, so hiding the
    // view within these 0.3 seconds cancels it.
    _whileOpen += Streams::TimerUnscaled(BackdropDelaySeconds).Subscribe(this, [this] { SetBackdropAnswers(true); });
}

void QuorDialogView::SetBackdropAnswers(bool answers) {
    if (_modalTrigger) {
        _modalTrigger->SetEnabled(answers);
    }
}

Task<> QuorDialogView::OnClose() {
    // Input to the dialog ends before the animation, but raycasts stay blocked until it is over,
    // so taps do not reach what lies behind.
    _rootCanvasGroup->Interactable = false;
    co_await Play(_closePlayableAsset, StandardCloseTimeline);
    _rootCanvasGroup->BlocksRaycasts = false;
}

Task<> QuorDialogView::Play(Shared<Timeline> timeline, std::string_view standardPath) {
    // A player made here is kept for later openings and runs on unscaled time, so a stopped game
    // clock does not hold the dialog up. One from the template keeps its own setting.
    if (!_playableDirector) {
        _playableDirector = GetNode()->AddComponent<TimelinePlayer>();
        _playableDirector->IsUnscaled = true;
    }
    _playableDirector->SetTimeline(timeline ? timeline : LoadRecord<Timeline>(standardPath));
    _playableDirector->SetRoot(_rootCanvas->GetNode());
    _playableDirector->Play();
    return _playableDirector->OnStopped().ToTask();
}

// Pauses the timeline that has just started, so the stop that `OnOpen` awaits comes later by the
// same time. A constant of 1500 holds it for 1.5 seconds; zero or less skips the wait.
Task<> QuorDialogView::DelayOpening() {
    const int milliseconds = MasterUtility::GetConstInt("trigger_tips_view_delay");
    if (milliseconds > 0) {
        _playableDirector->Pause();
        co_await DelayUnscaled(milliseconds / 1000.0);
        _playableDirector->Resume();
    }
}

bool QuorDialogView::ValidateAndroidBack() const {
    return AndroidBackKeyManager::DefaultValidate();
}

void QuorDialogView::ListenToBackKey() {
    // Drops the subscribers of earlier openings. This is why `OnClickModal` has to be subscribed
    // after the opening: an earlier subscription to the back key would be lost here.
    _onClickAndroidBack.ClearSubscribers();
    _whileOpen += _onClickAndroidBack.Subscribe(this, [this] { PressCloseButton(); });
    // The state `Open` rules out both animations. Subclasses can set further conditions through
    // `ValidateAndroidBack`.
    const auto isListening = [this] {
        return State() == DialogState::Open && _rootCanvasGroup->BlocksRaycasts && ValidateAndroidBack();
    };
    _whileOpen += AndroidBackKeyManager::AddAction(_rootCanvas, [this] { _onClickAndroidBack.Send(); }, isListening);
}

void QuorDialogView::PressCloseButton() {
    const std::vector<Ref<DialogButton>> buttons = GetComponentsInChildren<DialogButton>();
    // The first close button found decides: if it is not interactable, neither sound nor click
    // follows, even when another one could be pressed.
    const auto found = std::find_if(buttons.begin(), buttons.end(), IsCloseButton);
    const Ref<Button> button = found != buttons.end() ? (*found)->GetComponent<Button>() : nullptr;
    if (button && button->Interactable) {
        SoundManager::Instance()->SE()->Play(SoundDefine::SEType::Ng);
        button->Click();
    }
}

} // namespace Quor
