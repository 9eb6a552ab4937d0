/*
 * Plays a chapter's story scenes before and after the battle, in a dialog scene that is loaded for
 * the purpose and unloaded afterwards. The constructor looks up the chapter and event records, and
 * both Play methods judge from them whether a story is due. LoadAdvPresenter and
 * UnLoadAdvPresenter frame the playback, and the battle light is off while a story is open.
 */
#include "battle/flow/story/battle_story.h"

#include "app/fade/fade_manager.h"
#include "app/touch/tap_effect_manager.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/battle_scene.h"
#include "battle/flow/story/chapter_records.h"
#include "framework/core/events.h"
#include "masterdata/queries/stages.h"
#include "scenario/adv_dialog_presenter.h"

namespace Quor {

namespace {

template <class Record>
bool IsStartChapterADV(const Shared<Record>& record) {
    return record && record->WinCount <= 0 && record->ChallengeCount <= 0;
}

// The best stage counts as well as the wins: with 10 stages, a record whose BestStageNumber is
// already 10 gets no closing story, even at WinCount 0.
template <class Record>
bool IsEndChapterADV(const Shared<Record>& record, int maxStage) {
    return record && record->WinCount <= 0 && record->BestStageNumber != maxStage;
}

} // namespace

BattleStory::BattleStory(Ref<BattleScene> scene, Ref<Node> battleLight, int chapterId)
    : CurrentChapter(ChapterRecords::Find(chapterId)), CurrentEventChapter(ChapterRecords::FindEvent(chapterId)),
      _battleScene(scene), _battleLight(battleLight) {}

Task<> BattleStory::PlayAdvPreBattle(MasterData::Stage stage) {
    const bool isFirstAttempt = IsStartChapterADV(CurrentChapter) || IsStartChapterADV(CurrentEventChapter);
    const bool isDue = isFirstAttempt && stage.StageNumber() <= BattleManager::FirstStage && stage.PreScenarioId() != 0;
    // If no story is due or its scene fails to load, this is null and only the last FadeIn runs.
    const Ref<AdvDialogPresenter> story = isDue ? co_await LoadAdvPresenter() : nullptr;
    if (story) {
        // Subscribed before playback starts, so that the first signal is not missed and the cover
        // lifts on the story.
        story->AdvAsObservable().First().Subscribe(this, [] { FadeManager::Instance()->FadeIn(); });
        _battleLight->SetActive(false);
        co_await story->PlayBattleAdvPre(stage);
        co_await story->WaitUntilClosed();
        co_await UnLoadAdvPresenter();
    }
    FadeManager::Instance()->FadeIn();
}

Task<> BattleStory::PlayAdvAfterBattle(MasterData::Stage stage) {
    const int maxStage = MasterUtility::GetMaxStage(stage.ChapterId());
    const bool isFirstWin = IsEndChapterADV(CurrentChapter, maxStage) || IsEndChapterADV(CurrentEventChapter, maxStage);
    if (!isFirstWin || stage.PostScenarioId() == 0) {
        co_return;
    }
    if (const Ref<AdvDialogPresenter> story = co_await LoadAdvPresenter()) {
        story->AdvAsObservable().Subscribe(this, [this](bool isOpen) { _battleLight->SetActive(!isOpen); });
        co_await story->PlayBattleAdvAfter(stage);
        // Only a closing signal ends this wait; opening signals are filtered out.
        co_await story->AdvAsObservable().Filter([](bool isOpen) { return !isOpen; });
        co_await story->WaitUntilClosed();
        co_await UnLoadAdvPresenter();
    }
}

Task<Ref<AdvDialogPresenter>> BattleStory::LoadAdvPresenter() {
    co_await _battleScene->AddAdvDialog();
    TapEffectManager::Instance()->Initialize();
    co_return Kestrel::Events::GetReference<AdvDialogPresenter>();
}

Task<> BattleStory::UnLoadAdvPresenter() {
    // The story before the battle relies on this line to get the light back.
    _battleLight->SetActive(true);
    TapEffectManager::Instance()->EndEvent();
    return _battleScene->UnloadAdvDialog();
}

} // namespace Quor
