// A play from its opening to its end. What each command does is in adv_dialog_presenter_commands.cpp.

#include "scenario/adv_dialog_presenter.h"

#include "app/dialogs/common_dialog.h"
#include "app/input_guard.h"
#include "base/scope_guard.h"
#include "engine/reactive/streams.h"
#include "masterdata/queries/resources.h"
#include "rules/text/text_manager.h"
#include "scenario/adv_dialog_view.h"
#include "scenario/script/adv_dialog_model.h"
#include "sound/sound_manager.h"

namespace Quor {

REGISTER_COMPONENT(AdvDialogPresenter);

namespace {

constexpr const char* LoadSoundAdvTag = "Adv";
constexpr const char* LoadSoundBattleTag = "Battle";
constexpr const char* TestScript = "adv_test";

// Auto mode's reading pace, in seconds after a message is complete.
constexpr double IntervalBase = 0.9;
// A message of 20 characters waits 0.9 + 20 * 0.035 = 1.6 seconds.
constexpr double IntervalCharacters = 0.035;

} // namespace

AdvDialogPresenter::AdvDialogPresenter() = default;
AdvDialogPresenter::~AdvDialogPresenter() = default;

bool AdvDialogPresenter::IsOpened() const {
    // False until the first play or the first call of EndAsObservable has created the model.
    return _model && _model->IsOpened;
}

Stream<> AdvDialogPresenter::EndAsObservable() {
    // Creates the model if need be, so a caller can subscribe before the first play.
    SubInitialize();
    return _model->EndAsObservable();
}

Task<> AdvDialogPresenter::PlayScenarioAdv(const AdvDialogParamater& parameter) {
    return parameter.Scenario.IsValid() ? Play(parameter.Scenario.Script()) : PlayAdv(parameter.ScenarioId);
}

Task<> AdvDialogPresenter::PlayAdv(int scenarioId) {
    const MasterData::Scenario scenario = MasterUtility::GetScenario(scenarioId);
    return Play(scenario.IsValid() ? scenario.Script() : TestScript);
}

Task<> AdvDialogPresenter::PlayBattleAdvPre(MasterData::Stage stage) {
    // Without the check for 0, PlayAdv would fall back to the test script.
    return stage.PreScenarioId() == 0 ? Task<>() : PlayAdv(stage.PreScenarioId());
}

Task<> AdvDialogPresenter::PlayBattleAdvAfter(MasterData::Stage stage) {
    if (stage.PostScenarioId() != 0) {
        PlayAdv(stage.PostScenarioId());
        co_await NextFrame();
    }
}

Task<> AdvDialogPresenter::WaitUntilClosed() {
    co_await WaitUntil([this] { return View()->State() == DialogState::Close; });
}

Task<> AdvDialogPresenter::Play(std::string filePath, std::string startLabel) {
    // Tests and sets the flag in one step. The guard below is made after this return, so a refused
    // call cannot clear the flag or free the back key of the running play.
    if (std::exchange(_isPlaying, true)) {
        co_return;
    }
    _backKeyBlock = InputGuard::BlockBackKey();
    const ScopeGuard endPlay([this] {
        _isPlaying = false;
        _backKeyBlock.Dispose();
    });
    SubInitialize();
    co_await LoadSounds();
    // The screen of an earlier play may still be fading out, and the view must be closed before it
    // is opened again.
    co_await WaitUntilClosed();
    // Read before the script runs, since its commands can change the music that CloseScreen has to
    // bring back.
    const std::string lastBgmName = SoundManager::Instance()->BGM()->CurrentBGMName;

    View()->ResetView();
    co_await View()->Open(MakeShared<AdvDialogParamater>());
    // Must follow ResetView, which closes this screen.
    View()->OpenAdvScreen();
    _advSubject.Send(true);

    co_await RunToEnd(filePath, startLabel);

    co_await CloseScreen(lastBgmName);
    _advSubject.Send(false);
    // _isPlaying stays true during this frame, so a Play called straight from the `false` signal
    // is ignored.
    co_await NextFrame();
}

void AdvDialogPresenter::SubInitialize() {
    // The model is kept across plays. Binding a second time would make one command run its action
    // twice.
    if (_model) {
        return;
    }
    _model = New<AdvDialogModel>();
    _model->EndAsObservable().Subscribe(this, [this] { _isEnd = true; });
    BindMessageCommands();
    BindCharacterCommands();
    BindStageCommands();
    BindSoundCommands();
    // Subscribes to taps before BindEvents does. As long as subscribers are called in that order,
    // a tap is judged before the view's own handler completes the message, so one tap does not
    // both complete a message and go on.
    BindTriggers();
    View()->BindEvents();
}

void AdvDialogPresenter::BindTriggers() {
    const Ref<AdvDialogView> view = View();
    Streams::Merge<Unit>(
        {view->TapScreenAsObservable(), view->EndFaceActionAsObservable(), view->EndFadeAsObservable()})
        .Filter([view] { return view->CanNextCommand(); })
        .Merge(view->EndMoveAsObservable())
        .Subscribe(this, [this] {
            // In auto mode these triggers stand back, because the subscription made in EnableAuto
            // moves the script.
            if (!_model->IsAuto) {
                _model->NextCommand();
            }
        });
    view->EndEventImgFadeAsObservable().Subscribe(this, [this] {
        if (View()->CanNextCommand()) {
            _model->NextCommand();
        }
    });
    view->AutoOnClickAsObservable().Subscribe(this, [this] { DisableAuto(); });
    view->AutoAsObservable().Subscribe(this, [this] { _model->IsAuto ? DisableAuto() : EnableAuto(); });
    view->SkipAsObservable().Subscribe(this, [this] { OpenSkipDialog(); });
    view->OnClickCloseButton().Subscribe(this, [this] { Stop(); });
}

/// The loads get a frame each, and are not waited for.
Task<> AdvDialogPresenter::LoadSounds() {
    SoundManager::Instance()->LoadAudio(false, LoadSoundAdvTag);
    co_await NextFrame();
    SoundManager::Instance()->LoadVoice(false, LoadSoundBattleTag);
    co_await NextFrame();
}

Task<> AdvDialogPresenter::RunToEnd(std::string fileName, std::string startLabel) {
    // Still true from the previous play. It has to be cleared before Run, or an end reported while
    // Run is under way would be lost.
    _isEnd = false;
    _currentTextLengthForWaitTime = 0;
    co_await _model->Run(fileName);
    _model->TutorialLabelJump(startLabel);
    for (; !_isEnd; co_await NextFrame()) {
        // Nobody can tap through a blind, so behind it nothing waits for a tap.
        if (View()->IsWindowCovered() && View()->CanNextCommand()) {
            _model->NextCommand();
        }
    }
    // Keeps auto mode from carrying over into the next scene.
    DisableAuto();
}

Task<> AdvDialogPresenter::CloseScreen(std::string lastBgmName) {
    View()->Close();
    co_await NextFrame(); // A script that was stopped plays one more line.
    const Ref<SoundManager> sound = SoundManager::Instance();
    // An empty name means that there was no track to return to.
    if (!lastBgmName.empty()) {
        sound->BGM()->Play(lastBgmName);
    }
    sound->SE()->Stop();
    View()->ClearCharaViewKey();
}

void AdvDialogPresenter::Stop() {
    // Set here directly, so the loop in RunToEnd stops at its next check.
    _isEnd = true;
    _model->Exit();
}

/// It goes on whenever the view stops being busy, so it halts at a line that never makes the view busy.
void AdvDialogPresenter::EnableAuto() {
    _model->IsAuto = true;
    View()->SetAutoShown(true);
    // DisableAuto cancels the token, so a new round of auto mode needs a fresh one.
    _autoModeCancellation.Renew();
    const Stream<bool> canGoOn = Streams::ValueChanges([view = View()] { return view->CanNextCommand(); });
    _autoMode = canGoOn.Filter([](bool can) { return can; }).Subscribe(this, [this] { CallAutoModeNextCommand(); });
}

void AdvDialogPresenter::DisableAuto() {
    _model->IsAuto = false;
    View()->SetAutoShown(false);
    _autoMode.Dispose();
    // Dropping the subscription stops further steps, and cancelling ends a reading pause already
    // under way, which would otherwise still call NextCommand.
    _autoModeCancellation.Cancel();
}

Task<> AdvDialogPresenter::CallAutoModeNextCommand() {
    // The length is cleared after use, so a message is given its pause once, and steps without new
    // text follow at once.
    if (_currentTextLengthForWaitTime > 0) {
        co_await Delay(IntervalBase + _currentTextLengthForWaitTime * IntervalCharacters,
                       _autoModeCancellation.Token());
    }
    _currentTextLengthForWaitTime = 0;
    _model->NextCommand();
}

/// The scene runs on under the question, which goes away if the scene ends first.
Task<> AdvDialogPresenter::OpenSkipDialog() {
    const auto dialog = co_await CustomDialog<CommonDialogView>::Open(Share(CommonDialogParameter{
        .DialogSize = Size::Small,
        .Title = TextManager::Get("adv_skip_title"),
        .Message = TextManager::Get("adv_skip_text"),
        .NegativeButtonText = TextManager::GetUiText("NoButtonText"),
        .PositiveButtonText = TextManager::GetUiText("YesButtonText"),
    }));
    _backKeyBlock.Dispose();
    const Task<bool> answer = dialog->OnAnswer().ToTask();
    co_await WaitUntil([&] { return answer.IsDone() || _isEnd; });
    // If the play has ended meanwhile, its guard has already run, and a new block would have
    // nobody to release it.
    if (_isPlaying) {
        _backKeyBlock = InputGuard::BlockBackKey();
    }
    co_await dialog->Close();
    // _isEnd is checked first because the wait may have ended without an answer to read.
    if (!_isEnd && answer.Result()) {
        Stop();
        // Clears the holds and effects of the skipped scene. Play itself then carries on to
        // CloseScreen.
        View()->ResetView();
        _skipSubject.Send();
    }
}

} // namespace Quor
