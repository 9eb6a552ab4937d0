/*
 * Decides what becomes of a battle left in the resume record. A record without an EndLog is still
 * in play: it can be resumed or given up, and for event chapters the event's term is checked
 * first. With an EndLog the battle is over and its outcome is owed, so ShowBattleOutcome asks the
 * server, shows the rewards and clears the record. CanBeginBattle puts the same question before a
 * new battle, which keeps an unsettled one from being passed over unasked.
 */
#include "outgame/shell/base_home_presenter.h"

#include "app/dialogs/common_dialog.h"
#include "app/game_manager.h"
#include "masterdata/queries/events.h"
#include "masterdata/queries/stages.h"
#include "persistence/quor_save_utility.h"
#include "persistence/records/local_battle_save_data.h"
#include "protocol/models/event.h"
#include "protocol/schema/chapters.h"
#include "protocol/schema/event_managements.h"
#include "rules/queries/terms.h"
#include "rules/text/text_manager.h"
#include "widgets/dialogs/quor_dialog_utility.h"

namespace Quor {
namespace {

enum class EventState { Running, Over, Unknown };

EventState StateOfEvent(const MasterData::Chapter& chapter, DateTime enteredAt) {
    const auto quest = CampaignUtility::FindEventQuest(chapter);
    if (!quest) {
        return EventState::Over;
    }
    // Without an event management, the term is held against the time the battle was entered. For a
    // term from 10:00 to 12:00, a battle entered at 11:59 may still be resumed at 13:00. A missing
    // start or end leaves that side open.
    if (quest->EventManagementId == 0) {
        const bool wasInTerm =
            (!quest->StartAt || *quest->StartAt < enteredAt) && (!quest->EndAt || enteredAt < *quest->EndAt);
        return wasInTerm ? EventState::Running : EventState::Over;
    }
    const auto event = MasterUtility::GetEventManagement(quest->EventManagementId);
    // The table has no such event, so its term cannot be judged. The caller then drops the record
    // without a dialog.
    if (!event.IsValid()) {
        return EventState::Unknown;
    }
    return MasterUtility::IsLimitTimeClear(event.StartAt(), event.EndAt()) ? EventState::Running : EventState::Over;
}

std::optional<LocalBattleSaveData> LoadBattle() {
    return QuorSaveUtility::TryLoad<LocalBattleSaveData>(SaveKeys::BattleResume);
}

/// Only the buttons answer, since one of them may give a battle up, with all that it won.
Task<bool> AskToGoOn(const char* titleKey, const char* messageKey) {
    const auto dialog = co_await CommonDialog::OpenConfirmDialog(TextManager::Get(titleKey),
                                                                 TextManager::Get(messageKey), {}, {}, {}, Size::Small);
    const bool goesOn = co_await dialog->OnAnswer(false);
    co_await dialog->Close();
    co_return goesOn;
}

} // namespace

MasterData::Chapter BaseHomePresenter::InterruptedChapter() {
    const auto chapterId = QuorSaveUtility::TryLoad<int>(SaveKeys::BattleChapterId);
    // Both saves are needed, since the chapter id alone does not show that a battle is pending.
    return chapterId && LoadBattle() ? MasterUtility::GetChapter(*chapterId) : MasterData::Chapter();
}

Task<> BaseHomePresenter::BattleResumeDialog() {
    const MasterData::Chapter chapter = InterruptedChapter();
    if (!chapter.IsValid()) {
        co_return;
    }
    // The value is there, because a valid chapter from InterruptedChapter means that the record
    // has just been loaded.
    const LocalBattleSaveData battle = LoadBattle().value();
    // A battle that has ended no longer depends on the event's term, and its outcome is asked for
    // even after the event is over.
    const bool dependsOnEvent = !battle.EndLog && CampaignUtility::IsEventChapter(chapter);
    switch (dependsOnEvent ? StateOfEvent(chapter, battle.QuestEnterDateTime) : EventState::Running) {
    case EventState::Running:
        co_await OpenBattleResumeDialog(chapter);
        break;
    case EventState::Over:
        co_await OpenFinishEventDialog();
        break;
    case EventState::Unknown:
        QuorSaveUtility::Delete(SaveKeys::BattleResume);
        break;
    }
}

Task<bool> BaseHomePresenter::OpenBattleResumeDialog(MasterData::Chapter chapter) {
    if (LocalBattleSaveData::LoadResumeData()->EndLog) {
        if (co_await ShowBattleOutcome(chapter)) { // Even if the tables no longer have the chapter.
            co_return true;
        }
        // Yes means trying again by way of the title. No keeps the record and stays here, so the
        // question can come back later.
        const bool asksAgain = co_await AskToGoOn("battle_outcome_missing_title_text", "battle_outcome_missing_text");
        if (asksAgain) {
            GameManager::ChangeScene(SceneName::Title); // The refusal may have been about the session.
        }
        co_return asksAgain;
    }
    if (!chapter.IsValid()) {
        co_return false;
    }
    const bool resumes = co_await AskToGoOn("battle_resume_dialog_title_text", "battle_resume_dialog_message_text");
    if (resumes) {
        // Not awaited, so true is returned while the start is still under way. StartBattle asks
        // CanBeginBattle first, which passes at once because there is no EndLog.
        _model->StartBattle(chapter);
    } else {
        // Declining gives the battle up for good, as nothing is left to resume from.
        LocalBattleSaveData::DeleteResumeData();
    }
    co_return resumes;
}

Task<bool> BaseHomePresenter::CanBeginBattle() {
    if (!LocalBattleSaveData::LoadResumeData()->EndLog) {
        co_return true;
    }
    if (co_await ShowBattleOutcome(InterruptedChapter())) {
        // Showing the outcome has already begun a change of scene, so the requested battle must
        // not start as well.
        co_return false;
    }
    // The record stays until the server has begun the next battle, which may not come to pass.
    co_return co_await AskToGoOn("battle_outcome_missing_title_text", "battle_outcome_lost_text");
}

Task<bool> BaseHomePresenter::ShowBattleOutcome(MasterData::Chapter chapter) {
    const auto outcome = co_await _model->RequestBattleOutcome();
    if (!outcome) {
        // Without an outcome, this is true just when a scene change is under way, as after a final
        // refusal that leads to the title. Otherwise the caller goes on to ask the player.
        co_return GameManager::IsChangingScene();
    }
    if (!outcome->Items.empty()) {
        co_await QuorDialogUtility::ShowExchangeDialog(
            outcome->Items, TextManager::Get(outcome->IsWin ? "battle_outcome_win_text" : "battle_outcome_text"),
            TextManager::Get("battle_outcome_items_text"));
    }
    co_await QuorDialogUtility::ShowUserLevelDialog(); // Which the rewards have done, if there were any.
    co_await GameManager::ShowUnlockEquipDialog();
    if (outcome->IsWin) {
        // The opened chapters are read from the record, so this has to come before its deletion
        // below.
        QuorSaveUtility::Save(SaveKeys::UnlockChapter, LocalBattleSaveData::LoadResumeData()->OpenedChapterIds);
    }
    LocalBattleSaveData::DeleteResumeData();
    GameManager::SetChapterIdClearedInLatest(chapter.Id(), true);
    GameManager::ChangeScene(SceneName::Home); // As after every battle, so that all of it is up to date.
    co_return true;
}

Task<> BaseHomePresenter::OpenFinishEventDialog() {
    // Deleted at the call, before the dialog is shown, so closing the game at the message does not
    // bring the battle back.
    QuorSaveUtility::Delete(SaveKeys::BattleResume);
    return CommonDialog::ShowErrorDialog(TextManager::Get("confirm"), TextManager::Get("out_of_term_quest_message"));
}

} // namespace Quor
