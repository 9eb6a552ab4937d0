/*
 * Shows a story scene and keeps track of what the script must wait for. Work that blocks the
 * script puts an entry in _holds, and CanNextCommand is true once none is left and the window is
 * shown. HoldFor adds the entry, waits for the work, removes the entry and then reports the end,
 * which the presenter uses to go on. Messages have a hold too, released when their text is
 * complete. ResetView drops the holds and must run before a new scene.
 */
#include "scenario/adv_dialog_view.h"

#include "base/log.h"
#include "base/text.h"
#include "engine/ui/graphics/text.h"
#include "engine/ui/layout/rect_transform.h"
#include "rules/text/language_utility.h"
#include "scenario/stage/background_view.h"
#include "scenario/stage/event_root_view.h"
#include "scenario/stage/screen_fade_view.h"
#include "scenario/stage/sound_view.h"
#include "scenario/window/message_view.h"
#include "scenario/window/message_window_view.h"
#include "scenario/window/mode_views.h"

namespace Quor {

REGISTER_COMPONENT(AdvDialogView);

namespace {

// The script passes these as numbers: 0, 1 and 2. EffectShake checks the range by the first and
// last, so a new value belongs between them.
enum ShakeRange { BackgroundOnly, CharactersOnly, Everything };

std::string ChengNewLine(std::string_view message) {
    return Replace(message, "\\n", "<br>");
}

} // namespace

void AdvDialogView::BindEvents() {
    TapScreenAsObservable().Subscribe(this, [this] {
        // A tap completes the running message, releases the event image's hold and brings back a
        // hidden window. While the window is hidden, CanNextCommand is false.
        _messageView->Skip();
        SetEventImgOver(false);
        if (!_displayRootView->IsShow()) {
            _displayRootView->Show();
        }
    });
    _messageView->CompleteMessageAsObservable().Subscribe(this, [this] {
        // Erasing by key removes every Message hold at once, so a message replaced before it was
        // complete leaves none behind.
        _holds.erase(Hold::Message);
        _symbolView->Show();
    });
}

void AdvDialogView::ResetView() {
    // Goes together with clearing the holds: work begun before the reset keeps the old token and
    // must not release a hold afterwards.
    _untilReset.Renew();
    _holds.clear();
    // EffectShake refuses to start while this task is unfinished, so a shake left from the old
    // scene would block the next one.
    _effectShake = {};
    _fadeView->Initialize();
    _charaRootView->Initialize();
    _messageView->Initialize();
    _windowView->Initialize();
    _symbolView->Initialize();
    _eventRootView->Initialize();
    _bgNameArea->SetActive(false);
    SetAutoShown(false);
    CloseAdvScreen();
}

void AdvDialogView::SetScreenShown(bool isShown) {
    _fullScreenDialogBG->SetActive(isShown);
    _advArea->SetActive(isShown);
    _skipView->GetNode()->SetActive(isShown);
}

void AdvDialogView::SetAutoShown(bool isAuto) {
    _autoView->ChangeImage(isAuto);
    _windowView->SetAutoShown(isAuto);
}

Task<> AdvDialogView::OnClose() {
    CloseAdvScreen();
    return QuorDialogViewBase::OnClose();
}

void AdvDialogView::OnHide() {
    _charaRootView->HideObject();
}

bool AdvDialogView::CanNextCommand() const {
    // A hidden window blocks the script even without holds, so the player does not miss lines.
    return _holds.empty() && _displayRootView->IsShow();
}

bool AdvDialogView::IsWindowCovered() const {
    return _fadeView->IsWindowCovered();
}

Task<> AdvDialogView::HoldFor(Hold reason, Task<> work, std::function<void()> end) {
    // Taken before the wait, so that it belongs to the scene in which the work began.
    const CancellationToken reset = _untilReset.Token();
    _holds.insert(reason);
    try {
        co_await work;
    } catch (const std::exception& error) {
        // A failure is logged and then treated like a normal end. Otherwise the hold would stay
        // and the scene would be stuck.
        Log::Error(std::string("A story command failed: ") + error.what());
    }
    // After a reset the hold is gone. Going on would erase an entry that find no longer has, or
    // take one from the next scene.
    reset.ThrowIfCancelled();
    // Removes a single entry: with two fades running, the first to end leaves one Fade hold, and
    // the script waits for the second.
    _holds.erase(_holds.find(reason));
    // Runs after the hold is gone, because the presenter's triggers check CanNextCommand and this
    // work's own hold would make them fail.
    if (end) {
        end();
    }
}

Task<> AdvDialogView::HoldIfSync(bool isSync, Hold reason, Task<> work) {
    // Without sync the work still runs, but the script does not wait for it and HoldFor does not
    // log its failure.
    return isSync ? HoldFor(reason, work) : work;
}

void AdvDialogView::RegisterFade(Task<> fade) {
    HoldFor(Hold::Fade, fade, [this] { _fadeSubject.Send(); });
}

void AdvDialogView::RegisterMove(Task<> move) {
    HoldFor(Hold::Move, move, [this] { _moveSubject.Send(); });
}

void AdvDialogView::SetMessage(const std::string& message) {
    // Inserted before the text is set, so that a message that completes at once still finds its
    // hold to release.
    _holds.insert(Hold::Message);
    _windowView->Show();
    _symbolView->Hide();
    _messageView->SetMessageText(ChengNewLine(message));
}

void AdvDialogView::SetMessageWindow(const std::string& keyName, bool isLight) {
    _windowView->Show();
    _windowView->SetNameText(keyName);
    // With isLight set, the characters are left as they are.
    if (!isLight) {
        _charaRootView->ActiveCharacter(keyName);
    }
}

void AdvDialogView::ClearMessageWindow() {
    _messageView->ClearMessageText();
    _windowView->SetNameText({});
    _symbolView->Hide();
}

void AdvDialogView::SetMessageWaitTime(float waitTime) {
    _messageView->SetWaitTime(waitTime);
}

void AdvDialogView::ShakeMessageWindow(bool sync, float during, int size) {
    if (_windowView->IsShaking()) {
        _windowView->KillShakeWindow();
    } else {
        HoldIfSync(sync, Hold::Shake, _windowView->SetShakeWindow(during, size));
    }
}

void AdvDialogView::ShowOtherMessageWindow() {
    // The background and both layers share one Fade hold, which ends when the last of them is
    // done.
    RegisterFade(WhenAll({_bgView->ShowBg(), _charaRootView->ShowLayer(1), _charaRootView->ShowLayer(2)}));
}

void AdvDialogView::HideOtherMessageWindow() {
    RegisterFade(WhenAll({_bgView->HideBg(), _charaRootView->HideLayer(1), _charaRootView->HideLayer(2)}));
}

bool AdvDialogView::IsFadeOtherMessage() const {
    return _bgView->IsFade || _charaRootView->GetLayerIsFade(1) || _charaRootView->GetLayerIsFade(2);
}

void AdvDialogView::SetBg(const std::string& bgKeyName, float crossFadeTime) {
    _bgView->SetBg(bgKeyName, crossFadeTime);
}

void AdvDialogView::HideBg() {
    _bgView->HideBg();
}

void AdvDialogView::AlphaBg() {
    _bgView->AlphaBg();
}

void AdvDialogView::SetBgNameText(const std::string& lang, const std::string& text) {
    // Lines for other languages are ignored, so they neither replace nor hide the name being
    // shown.
    if (lang != LanguageUtility::GetLanguageCode()) {
        return;
    }
    _bgNameArea->SetActive(!text.empty());
    _bgNameText->SetText(text);
    // Allows one font size per UTF-16 unit: 5 characters at size 24 give a width of 120.
    _bgNameText->GetRect()->SetWidth(_bgNameText->FontSize() * static_cast<float>(Utf16Length(text)));
}

void AdvDialogView::BlindShow(int view, float duration, const std::string& color) {
    RegisterFade(_fadeView->BlindShow(view, duration, color));
}

void AdvDialogView::BlindHide(float duration) {
    RegisterFade(_fadeView->BlindHide(duration));
}

void AdvDialogView::EffectShake(bool sync, float during, float intensity, int range) {
    // A second shake during a running one is ignored, as is a range outside 0 to 2.
    if (_effectShake.IsDone() && range >= BackgroundOnly && range <= Everything) {
        _effectShake = RunEffectShake(during, intensity, range);
        HoldIfSync(sync, Hold::Shake, _effectShake);
    }
}

Task<> AdvDialogView::RunEffectShake(float during, float intensity, int range) {
    std::vector<Task<>> shakes;
    // The two tests overlap on purpose: 0 shakes the background, 1 the characters, and 2 passes
    // both.
    if (range != BackgroundOnly) {
        shakes.push_back(_charaRootView->EffectShake(during, intensity));
    }
    if (range != CharactersOnly) {
        shakes.push_back(_bgView->ShakeBg(during, intensity));
    }
    // The first shake to finish ends the wait, and with it a sync hold.
    co_await WhenAny(shakes);
    _symbolView->Show();
}

void AdvDialogView::ShowCharacter(const CharacterLook& look, CharacterPosition pos) {
    RegisterFade(_charaRootView->ShowCharacter(look, pos));
}

void AdvDialogView::HideCharacter(const std::string& keyName) {
    RegisterFade(_charaRootView->HideCharacter(keyName));
}

void AdvDialogView::FaceAction(const std::string& chara, const std::string& face, const std::string& mouth) {
    _charaRootView->FaceAction(chara, face, mouth);
    // Sent at once, without waiting for the face to change, so the script can go on if nothing
    // else holds it.
    _faceSubject.Send();
}

void AdvDialogView::LineMoveCharacter(const CharacterLook& look, CommandConst::MoveType moveType, float speed) {
    RegisterMove(_charaRootView->LineMoveCharacter(look, moveType, speed, CharacterPosition::Extra1));
}

void AdvDialogView::MoveCharacter(const std::string& keyName, CharacterPosition pos) {
    RegisterMove(_charaRootView->MoveCharacter(keyName, pos));
}

Task<> AdvDialogView::JumpCharacter(const std::string& keyName, bool isSync, int times) {
    return HoldIfSync(isSync, Hold::Move, _charaRootView->JumpCharacter(keyName, times));
}

Task<> AdvDialogView::BowCharacter(const std::string& keyName, bool isSync, int times) {
    return HoldIfSync(isSync, Hold::Move, _charaRootView->BowCharacter(keyName, times));
}

Task<> AdvDialogView::SetEmote(const std::string& charaName, const std::string& iconName) {
    return _charaRootView->SetEmote(charaName, iconName);
}

void AdvDialogView::PlaySe(int id, bool isLoop, bool isSync) {
    // The sound is held whatever isSync says. The flag goes to SoundView, whose task decides how
    // long the hold lasts.
    HoldFor(Hold::Sound, SoundView::PlaySe(id, isLoop, isSync));
}

void AdvDialogView::PlayVoice(int id, bool isSync) {
    HoldFor(Hold::Sound, SoundView::PlayVoice(id, isSync));
}

void AdvDialogView::ShowWait(float second, std::function<void()> end) {
    // The callback runs once the hold has been released, and not at all if the view was reset
    // during the wait.
    HoldFor(Hold::Wait, Delay(second), std::move(end));
}

void AdvDialogView::SetEventImgOver(bool isOver) {
    // Erasing first keeps it to one hold at most, so repeated calls with true are undone by a
    // single false or a tap.
    _holds.erase(Hold::EventImage);
    if (isOver) {
        _holds.insert(Hold::EventImage);
    }
}

void AdvDialogView::MaskComplete() {
    _bgView->SetActiveBg(true);
}

Stream<> AdvDialogView::TapScreenAsObservable() const {
    return _touchView->OnClick();
}

Stream<> AdvDialogView::SkipAsObservable() const {
    return _skipView->OnClick();
}

Stream<> AdvDialogView::AutoAsObservable() const {
    return _autoView->OnClick();
}

Stream<> AdvDialogView::AutoOnClickAsObservable() const {
    // The presenter uses this click to turn auto mode off, while AutoAsObservable switches it on
    // or off.
    return _windowView->AutoOnClickAsObservable();
}

Stream<> AdvDialogView::OnClickCloseButton() const {
    return _closeButton->OnClick();
}

} // namespace Quor
