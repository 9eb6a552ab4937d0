/*
 * Handles presses on a quest panel's play and lock buttons. A play press checks the event and the
 * remaining challenges, offers a recovery when none is left, and ends in StartLevel, which records
 * the choice in GameManager and passes the chapter to the home model. A lock press gathers the
 * chapters that still bar the quest and shows them in a dialog. The view's _isStarting flag covers
 * the whole play flow, including its waits.
 */
#include "outgame/events/event_view.h"

#include "app/game_manager.h"
#include "base/scope_guard.h"
#include "engine/scene/lookup.h"
#include "masterdata/queries/stages.h"
#include "masterdata/queries/tables.h"
#include "outgame/events/event_content.h"
#include "outgame/home/home_presenter.h"
#include "outgame/shell/base_home_model.h"
#include "protocol/local_app_const.h"
#include "rules/campaign_utility.h"
#include "rules/queries/player_chapters.h"
#include "rules/release_chapter_content.h"
#include "rules/text/text_manager.h"
#include "widgets/dialogs/quor_dialog_utility.h"

namespace Quor {
namespace {

using LocalAppConst::ChapterMode;

// Judged by the first level's chapter, whichever level is chosen, so the level list must not be
// empty. What counts is the cost that CampaignUtility works out, not RequireAp alone.
bool CostsNoActionPoints(const EventContent& event) {
    const MasterData::Chapter first = MasterUtility::GetChapter(event.EventQuestLevelList.at(0).ChapterId());
    return CampaignUtility::GetCalcStaminaValue(first, first.RequireAp()) < 1;
}

std::vector<Shared<ReleaseChapterContent>> UnmetTerms(const MasterData::Chapter& locked) {
    std::vector<Shared<ReleaseChapterContent>> terms;
    for (const int id : MasterUtility::GetDelimitedIntList(locked.UnlockChapterId())) {
        const MasterData::Chapter needed = MasterUtility::GetChapter(id);
        const auto mode = needed.Mode();
        // Chapters outside the normal and hard modes have their own lock check. The flag also goes
        // into the term, so that the dialog can tell the two kinds apart.
        const bool isEvent = mode != ChapterMode::Normal && mode != ChapterMode::Hard;
        const auto isUnmet = isEvent ? ChapterExtensions::CheckEventIdLock : ChapterExtensions::CheckLock;
        // An id without a chapter row is left out, and so is a chapter whose condition is already
        // met.
        if (needed.IsValid() && isUnmet(locked, id)) {
            terms.push_back(Share(ReleaseChapterContent{needed, isEvent}));
        }
    }
    return terms;
}

} // namespace

Task<> EventView::OnClickEventButton(Shared<EventContent> eventContent) {
    // Sets the flag and reads its old value in one step. A second press leaves before the guard
    // below exists, so it cannot clear the flag of the first.
    if (std::exchange(_isStarting, true)) {
        co_return;
    }
    const ScopeGuard endStart([this] { _isStarting = false; });
    // The scene is checked after the wait, because a change may have begun in the meantime.
    if (co_await IslivingEvent() || GameManager::IsChangingScene()) {
        co_return;
    }
    if (eventContent->Challenges().CanPlay()) {
        StartLevel(*eventContent);
        co_return;
    }
    // A quest that costs action points waits for another press, so that they are not spent unasked.
    const bool isRecovered = co_await FindComponent<HomePresenter>()->EventCountRecoveryDialogDisp(eventContent);
    if (isRecovered && CostsNoActionPoints(*eventContent)) {
        StartLevel(*eventContent);
    }
}

void EventView::StartLevel(const EventContent& eventContent) {
    const MasterData::EventQuestLevel row = eventContent.LevelRow();
    // Without a row for the level nothing starts, and GameManager keeps its earlier choice.
    if (row.IsValid()) {
        GameManager::SetEventContent({eventContent.EventQuest->Id, eventContent.Level});
        // A row without a chapter, such as one with id 0, plays the first chapter.
        const int chapterId = row.ChapterId() < 1 ? LocalAppConst::ChapterId::First : row.ChapterId();
        FindComponent<BaseHomeModel>()->StartBattle(MasterUtility::GetChapter(chapterId));
    }
}

void EventView::OnClickLockButton(const EventContent& eventContent) {
    // With no unmet terms the press does nothing, so an empty dialog never opens.
    if (auto terms = UnmetTerms(eventContent.Chapter()); !terms.empty()) {
        QuorDialogUtility::ShowChapterReleaseTermsDialog(
            std::move(terms), TextManager::Get("event_release_terms_title"),
            [home = FindComponent<HomePresenter>()](int chapterId) { home->SelectChapterDialogDisp(chapterId); });
    }
}

Task<bool> EventView::IslivingEvent() {
    return FindComponent<BaseHomeModel>()->IslivingEvent();
}

} // namespace Quor
