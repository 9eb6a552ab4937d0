/*
 * Drives the tutorial from step to step, with the current one in _currentTutorialType. Screens
 * register their buttons, then OpenTutorial shows the step's content, lifts the button registered
 * for it and waits for one tap. That tap runs through OnTapTarget and GoOnFrom to
 * StartNextTutorial, which opens the following step after a short pause with taps blocked. Steps
 * that hang on a request go on from EquipSuccess or OnEndAbilityProduction instead. Initialize
 * must come first, since it decides whether the tutorial is played and makes the view that the
 * other methods use.
 */
#include "tutorial/tutorial_sequence.h"

#include "app/game_manager.h"
#include "engine/assets/templates.h"
#include "engine/reactive/streams.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/layout/rect_transform.h"
#include "framework/core/events.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/rates.h"
#include "masterdata/queries/tables.h"
#include "outgame/home/home_presenter.h"
#include "outgame/shell/base_home_presenter.h"
#include "persistence/quor_save_utility.h"
#include "persistence/records/local_battle_save_data.h"
#include "persistence/save_keys.h"
#include "persistence/stores/inventory_stores.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/local_app_const.h"
#include "rules/agents/character_utility.h"
#include "scenario/adv_dialog_presenter.h"
#include "tutorial/tutorial_model.h"
#include "tutorial/tutorial_view.h"

namespace Quor {

REGISTER_COMPONENT(TutorialSequence);

namespace {

using enum TutorialManager::TutorialType;

/// Seconds between two steps, in which a tab slides in or a dialog opens.
constexpr double TutorialDelay = 0.5;

bool IsLeaderArmed() {
    const int leader = GetDataStore<UserPartyDataStore>()->GetVeyraIdByOrder(1);
    return static_cast<bool>(CharacterUtility::GetUserEquipment(leader, LocalAppConst::EquipmentType::Weapon));
}

} // namespace

TutorialSequence::TutorialSequence() = default;

void TutorialSequence::Initialize() {
    IsInitialize = true;
    _isPlayTutorial = GetDataStore<UserDataStore>()->TutorialState.Value() != static_cast<int>(TutorialState::End);
    LoadTutorialType();
    if (!_isPlayTutorial || _currentTutorialType == End) {
        // RequestEndTutorial sends only while _isPlayTutorial is set, and EndTutorial clears it,
        // so this order has to stay. The request matters when the save says End but the user data
        // does not yet.
        RequestEndTutorial();
        EndTutorial();
    } else if (!_view) {
        _view = Templates::Spawn<TutorialView>(TutorialView::PrefabPath, GetNode());
    }
}

void TutorialSequence::LoadTutorialType() {
    if (!QuorSaveUtility::TryLoad<int>(SaveKeys::TutorialSequence) && LocalBattleSaveData::LoadResumeData()->EndLog) {
        SaveTutorialType(GoToEquip); // The game was killed between the battle's last two saves.
    }
    _currentTutorialType = static_cast<TutorialType>(QuorSaveUtility::LoadOrDefault<int>(SaveKeys::TutorialSequence));
}

void TutorialSequence::SaveTutorialType(TutorialType type) {
    QuorSaveUtility::Save(SaveKeys::TutorialSequence, static_cast<int>(type));
}

void TutorialSequence::SetTutorialButtonList(std::vector<TutorialButtonObject> targets) {
    _buttonList.clear();
    for (TutorialButtonObject& target : targets) {
        AddTutorialButton(std::move(target));
    }
}

void TutorialSequence::AddTutorialButton(TutorialButtonObject target) {
    if (!_isPlayTutorial) {
        return;
    }
    // A caller may give a RectTransform without a button. Such a target is still lifted and
    // pointed at, but no tap on it is awaited. A second target of the same type replaces the
    // first.
    if (target.ButtonObject) {
        target.RectTransform = target.ButtonObject->GetComponent<RectTransform>();
    }
    _buttonList[target.Type] = target;
}

Ref<TutorialUIContent> TutorialSequence::CurrentContent() const {
    // The flag also guards _view, which is not made for a player who starts outside the tutorial.
    return _isPlayTutorial ? _view->Content(_currentTutorialType) : nullptr;
}

void TutorialSequence::OpenHomeTutorial() {
    if (!_isPlayTutorial) {
        return;
    }
    _opening.Stop();
    _view->CloseAllTutorial();
    // A routine stopped during its pause never reaches the line that takes the blocker away, so it
    // is taken away here.
    _view->SetActiveRaycastObject(false);
    // Steps held only in memory are dropped in favour of the saved one. OpenNextTutorial saves
    // nothing for SelectEquip, for example, so a player who comes home during it resumes from the
    // last saved step.
    LoadTutorialType();
    if (_currentTutorialType == GoToBattle) {
        // A player who is sent home from the battle had the next chapter chosen for them.
        FindComponent<HomePresenter>()->SetMode(static_cast<int>(LocalAppConst::ChapterMode::Normal));
        _opening = StartRoutine(OpenTutorialADV());
    } else if (_currentTutorialType == GoToEquip || _currentTutorialType == GoToAbility) {
        OpenTutorial(_currentTutorialType);
    }
}

Routine TutorialSequence::OpenTutorialADV() {
    const auto prologue =
        MasterUtility::GetTable<MasterData::Scenarios>().Find(MasterUtility::GetConstInt("tutorial_adv_scenario_id"));
    // Without the scenario's row neither the story nor the GoToBattle step opens.
    if (!prologue.IsValid()) {
        co_return;
    }
    const Ref<BaseHomePresenter> shell = FindComponent<BaseHomePresenter>();
    shell->SetActiveForMainCanvas(false);
    co_await Kestrel::Events::GetReference<AdvDialogPresenter>()->PlayScenarioAdv(AdvDialogParamater(prologue));
    shell->SetActiveForMainCanvas(true);
    OpenTutorial(GoToBattle);
}

void TutorialSequence::OpenBattleTutorial(TutorialType type) {
    if (!_isPlayTutorial) {
        return;
    }
    CloseCurrentTutorial();
    // None means the step after the current one. GoToEquip and later steps belong to the home
    // screen, so reaching them here only records GoToEquip and opens nothing.
    const auto next = type == None ? static_cast<TutorialType>(static_cast<int>(_currentTutorialType) + 1) : type;
    if (next < GoToEquip) {
        OpenTutorial(next);
    } else {
        _currentTutorialType = GoToEquip;
    }
}

void TutorialSequence::OpenTutorial(TutorialType type) {
    _currentTutorialType = type;
    _isTutorialElementEnd = false;
    _finishCloseText = false;
    // A timer left from the previous step would otherwise still run after the new step has opened.
    _textClosing.Dispose();
    const Ref<TutorialUIContent> content = CurrentContent();
    if (!content) {
        return;
    }
    content->Open();
    // The target is looked up once, at opening, so a button registered later is not picked up
    // until the step is opened again.
    if (const auto found = _buttonList.find(type); found != _buttonList.end() && found->second.RectTransform) {
        content->SetMaskData(found->second.RectTransform);
        BindTarget(found->second);
    }
}

void TutorialSequence::BindTarget(const TutorialButtonObject& target) {
    _tap.Dispose();
    if (target.ButtonObject) {
        // The subscription takes a single tap and holds its own copy of the target, so replacing
        // _buttonList does not affect a tap in progress.
        _tap = target.ButtonObject->OnClick().First().Subscribe(this, [this, target] { OnTapTarget(target); });
    }
}

Task<> TutorialSequence::OnTapTarget(TutorialButtonObject target) {
    if (target.WaitFunc) {
        co_await target.WaitFunc();
    }
    _isTutorialElementEnd = true;
    // The step closes before FinishAction runs, so the button is back in its own drawing order by
    // the time the action changes the screen.
    CloseCurrentTutorial();
    if (target.FinishAction) {
        target.FinishAction();
    }
    GoOnFrom(target.Type);
}

/// The battle advances its own steps, and those that send a request wait for its outcome.
void TutorialSequence::GoOnFrom(TutorialType type) {
    switch (type) {
    case GoToEquip:
        // The weapon is on already if only the reply was lost.
        return StartNextTutorial(IsLeaderArmed() ? GoToAbility : SelectEquip);
    case SelectEquip:
        return StartNextTutorial(SetEquip);
    case GoToAbility:
        return StartNextTutorial(GetAbility);
    case GoToHome:
        // The last step does not go through StartNextTutorial, because the closing sequence has
        // more to do once its text is open.
        _opening = StartRoutine(ShowEndTutorialDialog());
        return;
    default:
        return;
    }
}

void TutorialSequence::EquipSuccess() {
    StartNextTutorial(GoToAbility);
}

void TutorialSequence::OnEndAbilityProduction() {
    // A production that ends during another step leaves the tutorial where it is.
    if (_currentTutorialType == GetAbility) {
        StartNextTutorial(GoToHome);
    }
}

void TutorialSequence::RepeatCurrentTutorial() {
    if (_isPlayTutorial && !GameManager::IsChangingScene()) {
        // The piece's dialog has closed, so it has to be picked again.
        StartNextTutorial(_currentTutorialType == SetEquip ? SelectEquip : _currentTutorialType);
    }
}

void TutorialSequence::StartNextTutorial(TutorialType type) {
    if (_isPlayTutorial) {
        // Only one step may be on its way. A second request during the pause replaces the first,
        // so two steps never open one after the other.
        _opening.Stop();
        _opening = StartRoutine(OpenNextTutorial(type));
    }
}

Routine TutorialSequence::OpenNextTutorial(TutorialType type) {
    if (type == GoToAbility) {
        // GoToAbility is a point to resume from, as the weapon is on by then. It is saved before
        // the pause, so that quitting during it loses nothing.
        SaveTutorialType(type);
    }
    // The old content is found through _currentTutorialType, so it must close before that changes.
    CloseCurrentTutorial();
    _currentTutorialType = type;
    _view->SetActiveRaycastObject(true);
    co_await Delay(TutorialDelay);
    _view->SetActiveRaycastObject(false);
    OpenTutorial(type);
}

void TutorialSequence::CloseCurrentTutorial() {
    if (const Ref<TutorialUIContent> content = CurrentContent()) {
        content->Close();
    }
}

void TutorialSequence::CloseCurrentTutorialArrow() {
    if (const Ref<TutorialUIContent> content = CurrentContent()) {
        content->CloseArrow();
    }
}

void TutorialSequence::SetCurrentTutrialTextArrow(bool isOpen) {
    const Ref<TutorialUIContent> content = CurrentContent();
    // Skips calls that change nothing. With the text open _finishCloseText is false, so isOpen =
    // true returns here, while isOpen = false goes on and sets the flag. Reopening before the
    // delay is over cancels the pending close.
    if (!content || isOpen != _finishCloseText) {
        return;
    }
    _finishCloseText = !isOpen;
    _textClosing.Dispose();
    if (isOpen) {
        content->OpenText();
    } else {
        const double delay = MasterUtility::GetConstRate("tutorial_delay_close_text");
        _textClosing = Streams::Timer(delay).Subscribe(content, [content] { content->CloseText(); });
    }
}

} // namespace Quor
