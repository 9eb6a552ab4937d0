#pragma once

#include "app/dialogs/custom_dialog_presenter.h"
#include "base/disposable.h"
#include "protocol/schema/stages.h"
#include "scenario/adv_dialog_paramater.h"

namespace Quor {

class AdvDialogModel;
class AdvDialogView;

/// Plays story scenes, one at a time, and decides when a script goes on. The home scene has one, and a battle loads
/// one with the scene "AdvDialog". Find it with `Events::GetReference`.
///
/// A play finishes when its scene has ended, was skipped, or turned out to be broken.
class AdvDialogPresenter final : public CustomDialogPresenterBase<AdvDialogView, AdvDialogParamater> {
public:
    AdvDialogPresenter();
    ~AdvDialogPresenter() override;

    Task<> PlayScenarioAdv(const AdvDialogParamater& parameter);
    /// An id without a row plays the test script.
    Task<> PlayAdv(int scenarioId);
    Task<> PlayTestAdv() { return PlayAdv(0); }
    /// These two do nothing for a stage without such a scene. The second only starts it.
    Task<> PlayBattleAdvPre(MasterData::Stage stage);
    Task<> PlayBattleAdvAfter(MasterData::Stage stage);
    /// By script name. Ignored during another play.
    Task<> Play(std::string filePath, std::string startLabel = {});
    /// The screen fades away for a moment after a play.
    Task<> WaitUntilClosed();

    /// True when a story's screen has opened, and false when its play has ended.
    Stream<bool> AdvAsObservable() const { return _advSubject; }
    /// The script has run out or was stopped; the screen is still open.
    Stream<> EndAsObservable();
    /// A skip was confirmed.
    Stream<> SkipAsObservable() const { return _skipSubject; }
    bool IsOpened() const;

private:
    void SubInitialize();
    void BindMessageCommands();
    void BindCharacterCommands();
    void BindStageCommands();
    void BindSoundCommands();
    void BindTriggers();
    template <class Command, class Action>
    void On(Action action);

    Task<> LoadSounds();
    Task<> RunToEnd(std::string fileName, std::string startLabel);
    Task<> CloseScreen(std::string lastBgmName);
    void Stop();

    void EnableAuto();
    void DisableAuto();
    Task<> CallAutoModeNextCommand();
    Task<> OpenSkipDialog();

    Owned<AdvDialogModel> _model;
    bool _isPlaying = false;
    Disposable _backKeyBlock;
    bool _isEnd = false;
    /// Of the message that auto mode has yet to leave time for.
    int _currentTextLengthForWaitTime = 0;
    Subscription _autoMode;
    CancellationSource _autoModeCancellation;
    Subject<bool> _advSubject;
    Subject<> _skipSubject;
};

} // namespace Quor
