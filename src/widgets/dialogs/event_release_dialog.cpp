/*
 * Pages through a list of chapters with two arrows that wrap round at the ends, and offers a
 * button to go to the chapter on show. `ShowChapter` keeps `_currentIndex` in step with the view,
 * and the button reads that index to know which chapter is meant.
 */
#include "widgets/dialogs/event_release_dialog.h"

#include "app/assets/icon_loader.h"
#include "app/game_manager.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/stages.h"
#include "rules/queries/texts.h"

namespace Quor {

REGISTER_COMPONENT(StageChapterView);
REGISTER_COMPONENT(EventReleaseDialogView);

void StageChapterView::Show(const MasterData::Chapter& chapter, int index, int count) {
    GameManager::IconLoader().LoadChapterIcon(_chapterImage, chapter.IconModel());
    _chapterText->SetText(ChapterExtensions::GetChapterName(chapter));
    _chapterStageNumText->SetText(std::to_string(ChapterExtensions::GetStageCount(chapter)));
    // The index counts from zero and the label from one: index 0 of 3 reads as 1 of 3. A lone
    // chapter hides both the counter and the arrows.
    _releaseCountText->SetText(std::to_string(index + 1));
    _releaseMaxCountText->SetText(std::to_string(count));
    _releaseCountArea->SetActive(count > 1);
    _switchingArrowArea->SetActive(count > 1);
}

Stream<> EventReleaseDialogView::OnFinished() const {
    // The button ends the dialog for an event chapter too, although `OnClickGoToButton` then calls
    // no action.
    return OnClickClose().Merge(_goToButton->OnClick());
}

void EventReleaseDialogView::Initialize() {
    _stageChapter->SwitchingArrowLeft->OnClick().Subscribe(this, [this] { ShowChapter(_currentIndex - 1); });
    _stageChapter->SwitchingArrowRight->OnClick().Subscribe(this, [this] { ShowChapter(_currentIndex + 1); });
    _goToButton->OnClick().Subscribe(this, [this] { OnClickGoToButton(); });
}

void EventReleaseDialogView::SetParameters(Shared<Parameter> param) {
    _titleText->SetText(param->TitleText);
    ShowChapter(0);
}

void EventReleaseDialogView::ShowChapter(int index) {
    const int count = static_cast<int>(_param->ChapterList.size());
    // With 3 chapters, -1 becomes 2 and 3 becomes 0. An empty list gives 0, and `at` below then
    // throws.
    _currentIndex = index < 0 ? count - 1 : index < count ? index : 0;
    _stageChapter->Show(_param->ChapterList.at(_currentIndex)->Chapter, _currentIndex, count);
}

void EventReleaseDialogView::OnClickGoToButton() const {
    const ReleaseChapterContent& shown = *_param->ChapterList.at(_currentIndex);
    if (!shown.IsEvent && _param->OnClickAction) {
        _param->OnClickAction(shown.Chapter.Id());
    }
}

} // namespace Quor
