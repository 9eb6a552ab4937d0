/*
 * Keeps track of which chapter is chosen in each mode, and remembers it in the local save. Normal
 * and hard mode have separate save keys, picked by _isHard, so the mode must be set before a
 * chapter is loaded or stored. SetSelectChapterId restores a choice, and SelectChapter lets the
 * player make one and hands it to AdoptChapter. StartBattle then uses whatever chapter is held.
 */
#include "outgame/home/home_model.h"

#include "app/dialogs/custom_dialog.h"
#include "app/tutorial_manager.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/stages.h"
#include "outgame/home/dialogs/select_chapter_dialog.h"
#include "outgame/shell/base_home_model.h"
#include "outgame/shell/footer/footer_model.h"
#include "persistence/records/small_records.h"
#include "persistence/stores/progress_stores.h"
#include "protocol/local_app_const.h"
#include "rules/queries/player_chapters.h"
#include "rules/release_chapter_content.h"
#include "rules/text/text_manager.h"
#include "widgets/dialogs/quor_dialog_utility.h"

namespace Quor {
namespace {

using LocalAppConst::ChapterMode;

void SelectTabOf(const MasterData::Chapter& chapter) {
    const auto mode = chapter.Mode();
    if (mode == ChapterMode::Event) {
        FindComponent<FooterModel>()->SelectEvent();
    } else if (mode != ChapterMode::Expedition) {
        // An expedition chapter leaves the current tab alone.
        FindComponent<FooterModel>()->SelectHome();
    }
}

} // namespace

const char* HomeModel::ChapterKey() const {
    return _isHard ? SaveKeys::HardChapterId : SaveKeys::ChapterId;
}

void HomeModel::SetSeleceMode(bool isHard) {
    _isHard = isHard;
    QuorSaveUtility::Save(SaveKeys::ChapterMode, isHard ? 1 : 0);
}

int HomeModel::ChapterReached() const {
    const auto record =
        _isHard ? GetDataStore<UserHardChapterDataStore>()->Data : GetDataStore<UserChapterDataStore>()->Data;
    const int chapterId = record ? static_cast<int>(record->ChapterId) : 0;
    const bool isTutorial = !_isHard && chapterId == MasterUtility::GetConstInt("tutorial_chapter_id");
    // A missing record gives 0, which becomes the first chapter. So does the tutorial chapter in
    // normal mode, since it is not one to stay on afterwards.
    return chapterId < 1 || isTutorial ? LocalAppConst::ChapterId::First : chapterId;
}

void HomeModel::SetSelectChapterId(bool isInitialize) {
    const auto tutorial = TutorialManager::Instance();
    int chapterId = 0;
    if (tutorial->IsPlayTutorial() && !tutorial->IsEndTutorialBattle()) {
        chapterId = MasterUtility::GetConstInt("tutorial_chapter_id");
        // Saved under the normal key directly, whatever the mode, as the tutorial chapter belongs
        // to normal mode.
        QuorSaveUtility::Save(SaveKeys::ChapterId, chapterId);
    } else {
        const std::optional<int> lastPick = QuorSaveUtility::TryLoad<int>(ChapterKey());
        chapterId = lastPick && !isInitialize ? *lastPick : ChapterReached();
        // An empty optional differs from every number, so the first run saves too. With a last
        // pick of 5 and progress at 7, set-up chooses and saves 7, while a change of mode keeps 5
        // and writes nothing.
        if (lastPick != chapterId) {
            QuorSaveUtility::Save(ChapterKey(), chapterId);
        }
    }
    _chapterMaster = MasterUtility::GetChapter(chapterId);
}

Task<> HomeModel::SelectChapter(int chapterId) {
    const auto parameter =
        Share(SelectChapterDialogParameter{.SelectChapterId = chapterId < 1 ? _chapterMaster.Id() : chapterId,
                                           .SelectMode = _isHard ? ChapterMode::Hard : ChapterMode::Normal});
    const auto dialog = co_await CustomDialog<SelectChapterDialogView>::Open(parameter);
    if (co_await dialog->OnDecision()) {
        // The dialog updates the shared parameter as the player pages, so the id is read only
        // after the decision.
        AdoptChapter(parameter->SelectChapterId);
    }
    co_await dialog->Close();
}

void HomeModel::AdoptChapter(int chapterId) {
    if (chapterId >= 1 && chapterId != _chapterMaster.Id()) {
        const MasterData::Chapter pick = MasterUtility::GetChapter(chapterId);
        // A locked chapter changes nothing: no save, no signal and no switch of tab. SelectChapter
        // still closes the dialog afterwards.
        if (ChapterExtensions::IsLock(pick)) {
            return;
        }
        QuorSaveUtility::Save(ChapterKey(), chapterId);
        _chapterMaster = pick;
        OnChangeChapter.Send();
    }
    // Also reached when the pick equals the chosen chapter, so deciding on it again still brings
    // its tab to the front.
    SelectTabOf(_chapterMaster);
}

Task<bool> HomeModel::IsHardChapterRelease() {
    // The mere presence of a hard mode progress record counts as released.
    if (GetDataStore<UserHardChapterDataStore>()->Data) {
        co_return true;
    }
    co_await QuorDialogUtility::ShowChapterReleaseTermsDialog(
        {Share(ReleaseChapterContent{MasterUtility::GetChapter(LocalAppConst::ChapterId::HardChapterTerms)})},
        TextManager::Get("hard_mode_release_terms_title"),
        [self = Ref<HomeModel>(this)](int id) { self->SelectChapter(id); });
    co_return false;
}

void HomeModel::StartBattle() const {
    if (const auto shell = FindComponent<BaseHomeModel>()) {
        shell->StartBattle(_chapterMaster);
    }
}

} // namespace Quor
