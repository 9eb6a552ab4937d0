/*
 * Lets the player page through the chapters of one mode and pick one. Opening builds a page for
 * each listed chapter, sets up the scroll and subscribes to its index; from then on each index
 * change redraws the texts, arrows and rank around the banner. The shared parameter holds the mode
 * and the chapter on show, so paging writes to it and a switch to the other mode reopens the
 * dialog with it.
 */
#include "outgame/home/dialogs/select_chapter_dialog.h"

#include "app/scroll/snap_scroll_rect.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/stages.h"
#include "masterdata/queries/tables.h"
#include "masterdata/system_voice.h"
#include "outgame/home/dialogs/chapter_content_view.h"
#include "outgame/home/home_presenter.h"
#include "protocol/models/home.h"
#include "rules/clear_record.h"
#include "rules/queries/player_chapters.h"
#include "rules/queries/texts.h"
#include "rules/text/text_manager.h"
#include "sound/sound_manager.h"
#include "widgets/dialogs/quor_dialog_utility.h"
#include "widgets/icons/element_icon_view.h"

#include <algorithm>

namespace Quor {
namespace {

using LocalAppConst::ChapterMode;

// The tutorial chapter never gets a page, and `SelectChapter` does not switch modes for it.
bool IsListed(const MasterData::Chapter& chapter) {
    return chapter.IsValid() && chapter.Id() != MasterUtility::GetConstInt("tutorial_chapter_id");
}

} // namespace

REGISTER_COMPONENT(SelectChapterDialogView);

void SelectChapterDialogView::Initialize() {
    _selectLeftButton->OnClick().Subscribe(this, [this] { ChangeChapter(true); });
    _selectRightButton->OnClick().Subscribe(this, [this] { ChangeChapter(false); });
    _tipsButton->OnClick().Subscribe(this,
                                     [] { QuorDialogUtility::ShowTipsDialog(LocalAppConst::TriggerHelpScene::Home); });
    _rankConditionButton->OnClick().Subscribe(
        this, [this] { QuorDialogUtility::ShowRankDialog(_chapterContentList.at(_viewIndex).Master); });
}

void SelectChapterDialogView::SetParameters(Shared<Parameter> param) {
    const bool isHard = param->SelectMode == ChapterMode::Hard;
    _hardModeBadgeRoot->SetActive(isHard);
    _tipsButton->GetNode()->SetActive(isHard);
    _hardModeBg->SetActive(isHard);
    _normalModeBg->SetActive(param->SelectMode == ChapterMode::Normal);
}

Task<> SelectChapterDialogView::OnOpen() {
    CreatePages();
    // The pages must exist before this search. The id is also read before the subscription below,
    // because `ShowPage` overwrites it. An id without a page gives -1, which becomes the first
    // page.
    const int first = std::max(GetChapterIndex(_param->SelectChapterId), 0);
    _snapScrollRect->Setup(static_cast<int>(_chapterContentList.size()));
    _snapScrollRect->ChangeIndex(first);
    _whileOpen += _snapScrollRect->Index().Subscribe(this, [this](int index) { ShowPage(index); });

    co_await QuorDialogViewBase::OnOpen();
    SoundManager::Instance()->PlaySystemVoice(SystemVoiceConstants::SystemVoiceType::QuestSelectVoice);
}

void SelectChapterDialogView::CreatePages() {
    // The dialog can be opened again through `SelectChapter`, so entries from the last opening are
    // dropped first.
    _chapterContentList.clear();
    const auto chapters = MasterUtility::GetTable<MasterData::Chapters>();
    for (const MasterData::Chapter& chapter : chapters) {
        if (IsListed(chapter) && chapter.Mode() == _param->SelectMode) {
            const auto view = CloneWhileOpen(_chapterContentOrigin, _chapterContentArea);
            view->Refresh(chapter, [self = Ref<SelectChapterDialogView>(this)](int id) { self->SelectChapter(id); });
            // The lock state is fixed here; `ShowPage` and `SetClearRank` use this value rather
            // than asking again.
            _chapterContentList.push_back({chapter, view, ChapterExtensions::IsLock(chapter)});
        }
    }
    // An empty mode gets this page too, so there is always at least one for `ShowPage` to read.
    if (_isViewComingSoonChapter || _chapterContentList.empty()) {
        // The extra page borrows the first page's chapter. With chapters 1, 2 and 3 it sits at
        // index 3 but carries id 1, and a search for 1 still finds index 0 because the first match
        // wins.
        ChapterContent last = _chapterContentList.empty() ? ChapterContent() : _chapterContentList.front();
        last.IsComingSoon = true;
        last.View = CloneWhileOpen(_chapterContentOrigin, _chapterContentArea);
        last.View->RefreshComingSoonChapter();
        _chapterContentList.push_back(last);
    }
}

int SelectChapterDialogView::GetChapterIndex(int chapterId) const {
    const auto page =
        std::ranges::find_if(_chapterContentList, [&](const auto& each) { return each.Master.Id() == chapterId; });
    return page == _chapterContentList.end() ? -1 : static_cast<int>(page - _chapterContentList.begin());
}

void SelectChapterDialogView::ChangeChapter(bool isLeft) {
    // Clamping keeps the move inside the pages: left from index 0 gives -1, which becomes 0.
    _snapScrollRect->MoveAt(std::clamp(_viewIndex + (isLeft ? -1 : 1), 0, _snapScrollRect->MaxIndex()));
}

void SelectChapterDialogView::ShowPage(int index) {
    _viewIndex = index;
    const ChapterContent& page = _chapterContentList.at(index);
    // In a mode without chapters the only page has no valid chapter, and the earlier selection is
    // kept.
    if (page.Master.IsValid()) {
        _param->SelectChapterId = page.Master.Id();
    }
    _selectChapterTitleText->SetText(page.IsComingSoon ? TextManager::Get("adv_name_nazo")
                                                       : ChapterExtensions::GetChapterName(page.Master));
    _stageCountRect->SetActive(!page.IsComingSoon);
    _selectChapterCountText->SetText(std::to_string(ChapterExtensions::GetStageCount(page.Master)));
    // Only an open chapter can be selected; a locked page can be looked at but not chosen.
    _selectButtonObject->SetActive(!page.IsComingSoon && !page.IsLock);
    _hardModeHint->SetActive(page.IsComingSoon && _param->SelectMode == ChapterMode::Normal);
    _selectLeftButton->GetNode()->SetActive(index > 0);
    _selectRightButton->GetNode()->SetActive(index < _snapScrollRect->MaxIndex());

    _elementView->GetNode()->SetActive(!page.IsLock && !page.IsComingSoon);
    _elementView->SetStageElementIcon(MasterUtility::GetStageAttributeFromChapter(page.Master.Id()));
    SetClearRank(page);
}

void SelectChapterDialogView::SetClearRank(const ChapterContent& page) {
    _timeArea->SetActive(page.Master.ClearRankInfoId() >= 1);
    _rankConditionButton->Interactable = !page.IsComingSoon;

    const bool hasRecord = !page.IsComingSoon && !page.IsLock;
    // Locked and coming-soon pages skip the lookup. The latter matters because it carries the
    // first chapter's id and would otherwise show that chapter's record.
    const ClearRecord best = hasRecord ? ClearRecord::BestOf(page.Master.Id()).value_or(ClearRecord()) : ClearRecord();
    // `at` requires the sprite list to have an entry for each index that `PictureIndex` gives.
    _clearRankImage->SetSprite(_clearRankSpriteList.at(ClearRank::PictureIndex(best.Rank)));
    _clearRankImage->SetColor(Color::White.WithAlpha(ClearRank::PictureOpacity(best.Rank)));
    _clearRankSEffect->SetActive(best.Rank == ClearRank::RankS);
    _rankBestTimeText->SetText(best.Rank == ClearRank::NoRank ? TextManager::Get("clear_rank_common_notime_text")
                                                              : FormatClearTime(best.Milliseconds));
}

// Receives the chapter chosen in a locked banner's list. One of the same mode is scrolled to; one
// of another mode has no page here, so the dialog is closed and opened anew.
Task<> SelectChapterDialogView::SelectChapter(int selectChapterId) {
    const MasterData::Chapter chapter = MasterUtility::GetChapter(selectChapterId);
    const auto mode = chapter.Mode();
    if (!IsListed(chapter) || mode == _param->SelectMode) {
        // An unlisted chapter ends here as well and leads to the first page.
        _snapScrollRect->MoveAt(std::max(GetChapterIndex(selectChapterId), 0), true);
        co_return;
    }
    co_await Close();
    // Both values must be set before `Open`, since the new pages, the backgrounds and the starting
    // index are all taken from them.
    _param->SelectMode = mode;
    _param->SelectChapterId = selectChapterId;
    FindComponent<HomePresenter>()->SetMode(static_cast<int>(mode));
    co_await Open(_param);
}

} // namespace Quor
