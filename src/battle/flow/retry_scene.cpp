/*
 * Picks the next scene from the saved retry record: a valid chapter leads straight into a new
 * battle, anything else leads home. OnStart reads the record, clears the fade counters and hands
 * the chapter to StartBattle, which stores its id before the scene changes.
 */
#include "battle/flow/retry_scene.h"

#include "app/fade/fade_manager.h"
#include "app/game_manager.h"
#include "masterdata/queries/stages.h"
#include "persistence/records/local_battle_save_data.h"
#include "persistence/records/small_records.h"
#include "protocol/schema/chapters.h"

namespace Quor {

REGISTER_COMPONENT(RetryPresenter);
REGISTER_COMPONENT(RetryScene);

Routine RetryScene::OnStart() {
    co_await WaitUntil([this] { return _presenter->IsInitialized; });
    const int chapterId = LocalRetryChapterData::LoadResumeData()->EventChapter;
    // The record is used up once read, so it cannot start the same retry twice; the id lives on in
    // chapterId.
    if (chapterId > 0) {
        LocalRetryChapterData::DeleteResumeData();
    }
    // The screen stays covered, so no fade-in ends the load that led here.
    FadeManager::Instance()->ResetLoadingCount();
    FadeManager::Instance()->ResetConnectingCount();
    if (MasterUtility::GetChapter(chapterId).IsValid()) {
        StartBattle(chapterId);
    } else {
        GameManager::ChangeScene(SceneName::Home);
    }
}

void RetryScene::StartBattle(int chapterId) {
    if (!QuorSaveUtility::TryLoad<LocalBattleSaveData>(SaveKeys::BattleResume)) {
        LocalBattleUserSaveData::Delete();
    }
    QuorSaveUtility::Save(SaveKeys::BattleChapterId, chapterId);
    GameManager::ChangeScene(SceneName::Battle);
}

} // namespace Quor
