/*
 * Announces a chapter with an entrance that waits for the chapter's picture. `SetParameters` hides
 * the parts and fills them in, and the icon loader's callback runs `PlayProduction`, which reveals
 * the groups in turn and enables the close button at the end. `EndProduction` plays the way out
 * and restores the hidden state.
 */
#include "widgets/dialogs/open_chapter_dialog.h"

#include "app/assets/icon_loader.h"
#include "app/game_manager.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "engine/ui/layout/rect_transform.h"
#include "engine/ui/ui_tweens.h"
#include "masterdata/queries/stages.h"
#include "protocol/local_app_const.h"
#include "rules/queries/texts.h"

namespace Quor {

REGISTER_COMPONENT(OpenChapterDialogView);

void OpenChapterDialogView::SetParameters(Shared<Parameter> param) {
    InitObject();
    SetChapterData(param->Chapter);
}

void OpenChapterDialogView::InitObject() {
    // The whole area goes back to opaque because `EndProduction` fades it to 0; the groups inside
    // it do the hiding from here on.
    _elementArea->Alpha = 1;
    for (const Ref<CanvasGroup>& group : _groups) {
        group->Alpha = 0;
    }
    _tapText->SetAlpha(0);
    _closeButton->Interactable = false;
}

void OpenChapterDialogView::SetChapterData(MasterData::Chapter chapter) {
    _chapterText->SetText(ChapterExtensions::GetChapterName(chapter));
    _chapterStageNumText->SetText(std::to_string(ChapterExtensions::GetStageCount(chapter)));
    _eventHint->SetActive(chapter.Mode() == LocalAppConst::ChapterMode::Event);
    _hardHint->SetActive(chapter.Mode() == LocalAppConst::ChapterMode::Hard);
    // Comes last, so the texts and hints are in place even if the callback runs at once.
    GameManager::IconLoader().LoadChapterIcon({_chapterImage, [this] { PlayProduction(); }}, chapter.IconModel());
}

Task<> OpenChapterDialogView::PlayProduction() {
    const Sequence production(this);
    for (const Ref<CanvasGroup>& group : _groups) {
        const auto rect = group->GetRect();
        const Vector2 rest = rect->AnchoredPosition();
        // Each group starts `_moveY` below its place and rises back: with a rest of 100 and a move
        // of 30 it goes from 70 to 100.
        rect->SetAnchoredPosition({rest.x, rest.y - _moveY});
        // `Append` waits for the group before, while `Join` runs the rise along with this fade, so
        // the groups appear one by one.
        production.Append(Tweens::Fade(this, group, 1, _time)).Join(Tweens::MoveAnchoredY(this, rect, rest.y, _time));
    }
    co_await production.Append(Tweens::Fade(this, _tapText, 1, _time)).SetUnscaled();
    _closeButton->Interactable = true;
}

Task<> OpenChapterDialogView::EndProduction() {
    // Disabled first, so a second tap cannot land during the way out.
    _closeButton->Interactable = false;
    const auto rect = _elementArea->GetRect();
    const Vector2 rest = rect->AnchoredPosition();
    co_await Sequence(this)
        .Append(Tweens::MoveAnchoredY(this, rect, -_moveY, _time))
        .Join(Tweens::Fade(this, _elementArea, 0, _time))
        .SetUnscaled();
    // Moved back while the area is still at alpha 0, before `InitObject` makes it opaque, so the
    // jump is not seen.
    rect->SetAnchoredPosition(rest);
    InitObject();
}

} // namespace Quor
