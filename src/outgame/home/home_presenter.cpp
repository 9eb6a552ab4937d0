/*
 * Sets up the home tab and passes calls on to its view and model. Initialize starts both and
 * launches BindWhenReady, which waits until the tab and the model are ready before it binds
 * controls, applies the saved mode and starts the arrival dialogs. Mode changes go through
 * ApplyMode. IsShowedTips and IsSetEvent, which the scene's fade-in waits for, are raised on
 * separate paths.
 */
#include "outgame/home/home_presenter.h"

#include "app/scenes/load_scene.h"
#include "engine/scene/lookup.h"
#include "engine/ui/controls/button.h"
#include "outgame/home/home_model.h"
#include "outgame/home/home_view.h"
#include "outgame/home/season_gauge_view.h"
#include "outgame/shell/footer/footer_model.h"
#include "persistence/records/local_user_data.h"
#include "persistence/records/small_records.h"
#include "protocol/local_app_const.h"

namespace Quor {

REGISTER_COMPONENT(HomePresenter);

HomePresenter::HomePresenter() = default;

void HomePresenter::Initialize() {
    _initializing.Begin();
    _model->Initialize();
    _view->Initialize();
    // Skip(1) passes over the first value delivered and First ends the subscription after the
    // next, so the tips check runs at most once.
    ReactiveTipsReady.Skip(1).First().Subscribe(this, [this] { FailedShowTips(); });
    BindWhenReady();
}

Task<> HomePresenter::BindWhenReady() {
    co_await WaitUntil([this] { return IsReady && _model->IsInitialized; });
    ReturnToEventTab();
    _model->SetUpWatchedNewsDataAsync();
    BindButtons();
    BindBadges();
    BindCallbacks();
    _model->GetAchievementList();

    _view->SetDeckUI(true);
    _view->Season->SetSeasonData();
    // Only a saved 1 starts the tab in hard mode.
    ApplyMode(QuorSaveUtility::TryLoad<int>(SaveKeys::ChapterMode) == 1, true);
    _model->InitializeSeasonPoint();
    EventUpdateContent();

    UpdateCurrentEventManagement();
    EventBanner();
    // Not awaited, so IsInitialized below can turn true while arrival dialogs are still open.
    ShowDialogs();
    IsEndEventPanel();
    EventSubject.Subscribe(this, [this] { EventBind(); });
    IsInitialized = true;
}

void HomePresenter::ReturnToEventTab() {
    // Deleting the record makes the return to the event tab happen once. IsSetEvent is raised here
    // only when there is no event to return to.
    if (LocalRetryChapterData::LoadResumeData()->IsEvent) {
        FindComponent<FooterModel>()->SelectEvent();
        LocalRetryChapterData::DeleteResumeData();
    } else {
        IsSetEvent = true;
    }
}

void HomePresenter::FailedShowTips() {
    const auto failures = LocalUserData::LocalFailureData::LoadResumeData();
    if (!failures->IsShowTips) {
        IsShowedTips = true;
        return;
    }
    const Ref<FooterModel> footer = FindComponent<FooterModel>();
    HomeModel::ShowTips(
        LocalAppConst::TriggerHelpScene::BattleFailed, [footer] { footer->SelectShop(); },
        [footer] { footer->SelectEquip(); }, [footer] { footer->SelectEvent(); },
        [self = Ref<HomePresenter>(this)] { self->IsShowedTips = true; });
    // Saved as soon as the tips are requested, without waiting for the player to finish them.
    failures->SetFailureData(0, true);
    failures->SaveResumeData();
}

Task<> HomePresenter::SwitchMode() {
    if (co_await _model->IsHardChapterRelease()) {
        ApplyMode(!_model->IsHard(), false);
        HomeModel::TipsDisp(_view->ModeSelectButton->GetNode()->Name);
    }
}

void HomePresenter::SetMode(int mode) {
    ApplyMode(mode == static_cast<int>(LocalAppConst::ChapterMode::Hard), false);
}

void HomePresenter::ApplyMode(bool isHard, bool isInitialize) {
    _model->SetSeleceMode(isHard);
    _view->ShowMode(isHard);
    _model->SetSelectChapterId(isInitialize);
    // Sent last, so listeners find both the mode and the chapter already set.
    _model->OnChangeChapter.Send();
}

void HomePresenter::SelectChapterDialogDisp(int chapter) {
    _model->SelectChapter(chapter);
}

void HomePresenter::UpdateUI() {
    _view->SetDeckUI(false);
}

void HomePresenter::StartMoveScroll() {
    _view->StartMoveScroll();
}

void HomePresenter::FinishMoveScroll() {
    _view->FinishMoveScroll();
}

void HomePresenter::SetModeSelectButtonLock(bool isLock) {
    _view->SetModeSelectButtonLock(isLock);
}

void HomePresenter::OnClickSettingsButton() {
    _model->ShowSettings();
    if (_loadSettingsScene) {
        _loadSettingsScene->AddScenes();
    }
}

void HomePresenter::SetActiveCharacter(bool active) {
    if (active) {
        _view->ShowCharacterView();
    } else {
        _view->HideCharacterView();
    }
}

} // namespace Quor
