/*
 * Decides which chapters to announce, and in what order, and walks one dialog through them. The
 * ids come from a saved list that is deleted as it is used; they are grouped by mode, dropped if
 * their term is closed, and then shown in turn by changing the chapter in the open dialog. The
 * release-terms and rank dialogs are shown directly from what the caller gives.
 */
#include "widgets/dialogs/quor_dialog_utility.h"

#include "app/dialogs/custom_dialog.h"
#include "masterdata/queries/events.h"
#include "masterdata/queries/stages.h"
#include "masterdata/queries/tables.h"
#include "persistence/quor_save_utility.h"
#include "persistence/save_keys.h"
#include "protocol/local_app_const.h"
#include "protocol/schema/event_managements.h"
#include "protocol/schema/event_quest_levels.h"
#include "protocol/schema/event_quests.h"
#include "rules/queries/terms.h"
#include "widgets/dialogs/event_release_dialog.h"
#include "widgets/dialogs/open_chapter_dialog.h"
#include "widgets/dialogs/rank_requirement_dialog.h"

#include <algorithm>

namespace Quor {

namespace {

using LocalAppConst::ChapterMode;

// Modes are gathered in this order. Event must stay first, because GetChaptersToAnnounce sorts the
// whole list right after it. A chapter whose mode is missing here is not announced.
constexpr ChapterMode AnnouncementOrder[] = {ChapterMode::Event, ChapterMode::Normal, ChapterMode::Hard,
                                             ChapterMode::Expedition};

/// When a chapter can be played. One that belongs to no event is always open.
struct Term {
    bool IsOpen = true;
    std::int64_t StartAt = 0;
};

// Looks for the first event quest level that names the chapter; without one the default term
// applies, open and starting at 0.
Term TermOf(const MasterData::Chapter& chapter) {
    const MasterData::EventQuestLevel level = MasterUtility::GetTable<MasterData::EventQuestLevels>().First(
        &MasterData::EventQuestLevel::ChapterId, chapter.Id());
    if (!level.IsValid()) {
        return {};
    }
    const MasterData::EventQuest quest = MasterUtility::GetEventQuest(level.EventQuestId());
    // A quest tied to no event management, with an id below 1, is judged by its own dates.
    // Otherwise the event's dates count, and its country check as well.
    if (quest.EventManagementId() < 1) {
        return {MasterUtility::IsLimitTimeClear(quest.StartAt(), quest.EndAt()), quest.StartAt()};
    }
    const MasterData::EventManagement event = MasterUtility::GetEventManagement(quest.EventManagementId());
    return {MasterUtility::IsCheckLimitTimeAndCountry(event.StartAt(), event.EndAt(), event.Id()), event.StartAt()};
}

bool StartsLater(const MasterData::Chapter& first, const MasterData::Chapter& second) {
    return TermOf(first).StartAt > TermOf(second).StartAt;
}

} // namespace

std::vector<MasterData::Chapter> QuorDialogUtility::GetChaptersToAnnounce(const std::vector<int>& chapterIds) {
    std::vector<MasterData::Chapter> chapters;
    for (const ChapterMode mode : AnnouncementOrder) {
        // Ids keep their saved order within a mode, and an id saved twice is listed twice.
        for (const int id : chapterIds) {
            const MasterData::Chapter chapter = MasterUtility::GetChapter(id);
            if (chapter.IsValid() && chapter.Mode() == mode && TermOf(chapter).IsOpen) {
                chapters.push_back(chapter);
            }
        }
        // Only event chapters are in the list at this point, so the sort leaves the other modes
        // alone. Saved as normal 3, event 7 starting at 100 and event 9 starting at 200, the
        // result is 9, 7, 3. Equal starts keep their saved order.
        if (mode == ChapterMode::Event) {
            std::ranges::stable_sort(chapters, StartsLater);
        }
    }
    return chapters;
}

Task<> QuorDialogUtility::ShowUnLockChapterDialog() {
    const auto chapterIds = QuorSaveUtility::TryLoad<std::vector<int>>(SaveKeys::UnlockChapter);
    if (!chapterIds) {
        co_return;
    }
    // Deleted before anything is shown, so the announcement is not repeated if the app stops
    // midway. Chapters that are closed now are forgotten along with the rest.
    QuorSaveUtility::Delete(SaveKeys::UnlockChapter);
    const std::vector<MasterData::Chapter> chapters = GetChaptersToAnnounce(*chapterIds);
    if (chapters.empty()) {
        co_return;
    }
    const auto dialog = co_await CustomDialog<OpenChapterDialogView>::Open(
        Share(OpenChapterDialogParameter{.Chapter = chapters.front()}));
    for (std::size_t i = 0; i < chapters.size(); ++i) {
        // The first chapter came with the parameter. For three chapters the dialog opens once, is
        // given new data twice, fades out three times and closes once.
        if (i > 0) {
            dialog->SetChapterData(chapters[i]);
        }
        co_await dialog->OnClickCloseButton();
        co_await dialog->EndProduction();
    }
    co_await dialog->Close();
}

Task<> QuorDialogUtility::ShowChapterReleaseTermsDialog(std::vector<Shared<ReleaseChapterContent>> termsList,
                                                        std::string titleText, std::function<void(int)> onClick) {
    const auto parameter = Share(EventReleaseDialogParameter{
        .ChapterList = std::move(termsList), .OnClickAction = std::move(onClick), .TitleText = std::move(titleText)});
    return CustomDialog<EventReleaseDialogView>::Show(parameter, &EventReleaseDialogView::OnFinished);
}

Task<> QuorDialogUtility::ShowRankDialog(MasterData::Chapter chapter) {
    return CustomDialog<RankRequirementDialogView>::Show(Share(RankRequirementDialogParameter{.Chapter = chapter}));
}

} // namespace Quor
