/*
 * Draws one chapter banner, either for a real chapter with its lock and progress marks or as a
 * coming-soon page. Both ways share the banner drawing, but only a real chapter gets marks and a
 * tap handler, which works out the chapters still to be cleared at the moment of the tap.
 */
#include "outgame/home/dialogs/chapter_content_view.h"

#include "app/assets/icon_loader.h"
#include "app/game_manager.h"
#include "base/text.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/image.h"
#include "masterdata/queries/stages.h"
#include "persistence/stores/progress_stores.h"
#include "rules/queries/player_chapters.h"
#include "rules/release_chapter_content.h"
#include "rules/text/text_manager.h"
#include "widgets/dialogs/quor_dialog_utility.h"

namespace Quor {
namespace {

void ShowReleaseTerms(const MasterData::Chapter& chapter, std::function<void(int)> onClickAction) {
    std::vector<Shared<ReleaseChapterContent>> terms;
    // The ids are separated by semicolons. With "3;5" and chapter 3 already cleared, only chapter
    // 5 is listed. Text that is not a number is looked up as id 0, and an invalid chapter is left
    // out.
    for (const std::string& id : Split(chapter.UnlockChapterId(), ';')) {
        const MasterData::Chapter needed = MasterUtility::GetChapter(TryParseInt(id).value_or(0));
        if (needed.IsValid() && !ChapterExtensions::IsClear(needed)) {
            terms.push_back(Share(ReleaseChapterContent{needed}));
        }
    }
    // With nothing left to clear, no dialog opens.
    if (!terms.empty()) {
        QuorDialogUtility::ShowChapterReleaseTermsDialog(
            std::move(terms), TextManager::Get("chapter_release_terms_title"), std::move(onClickAction));
    }
}

} // namespace

REGISTER_COMPONENT(ChapterContentView);

void ChapterContentView::Refresh(MasterData::Chapter chapter, std::function<void(int)> onClickAction) {
    const bool isLock = ChapterExtensions::IsLock(chapter);
    ShowBanner(chapter.IconModel(), isLock);
    SetClearState(chapter);
    _lockedHint->SetActive(isLock);
    _releaseTermsButton->SetEnabled(isLock);
    // The chapter and callback are captured by value, because the tap comes after this call has
    // returned.
    _releaseTermsButton->OnClick().Subscribe(this, [=] { ShowReleaseTerms(chapter, onClickAction); });
}

void ChapterContentView::RefreshComingSoonChapter() {
    ShowBanner("stage_comingsoon", true);
    _commingSoonObject->SetActive(true);
    _releaseTermsButton->SetEnabled(false);
}

void ChapterContentView::ShowBanner(const std::string& iconName, bool isLock) {
    _lockObject->SetActive(isLock);
    _chapterImage->SetColor(isLock ? Color::Gray : Color::White);
    GameManager::IconLoader().LoadChapterIcon(_chapterImage, iconName);
}

void ChapterContentView::SetClearState(const MasterData::Chapter& chapter) {
    const auto record = GetDataStore<UserChaptersDataStore>()->List.Find(
        [&](const auto& each) { return each->ChapterId == chapter.Id(); });
    // With no record, all three marks stay as they were.
    if (!record) {
        return;
    }
    const bool isPerfect = record->IsPerfect == 1;
    _perfect->SetActive(isPerfect);
    _clear->SetActive(!isPerfect && record->WinCount > 0);
    // At most one mark is on. No wins and no attempts show new, two imperfect wins show clear, and
    // no wins after three attempts show nothing.
    _new->SetActive(!isPerfect && record->WinCount < 1 && record->ChallengeCount <= 0);
}

} // namespace Quor
