/*
 * Works out which stages need a weakness notice and which chapters a first win opens, and shows
 * the matching dialogs. The constructor maps weakness changes by stage id, and an announcement
 * takes its entry out of that map. The unlock side compares the chapter table with the player's
 * stored records, which must still date from before this win, and saves the ids it finds.
 */
#include "battle/flow/story/battle_notices.h"

#include "app/dialogs/custom_dialog.h"
#include "base/text.h"
#include "battle/flow/story/chapter_records.h"
#include "battle/hud/dialogs/game_element_dialog.h"
#include "battle/units/player.h"
#include "framework/extensions/string_extensions.h"
#include "masterdata/queries/stages.h"
#include "masterdata/queries/tables.h"
#include "persistence/quor_save_utility.h"
#include "persistence/save_keys.h"
#include "protocol/schema/chapters.h"
#include "protocol/schema/stages.h"
#include "rules/queries/player_chapters.h"
#include "scenario/comics/in_game_get_comic_dialog.h"

#include <algorithm>

namespace Quor {

BattleNotices::BattleNotices(int chapterId)
    : _chapterId(chapterId), _stageChangeAttributeDic(StageAttributeSwitch(MasterUtility::GetStages(chapterId))) {}

BattleNotices::Attributes BattleNotices::ParseAttributes(const std::string& text) {
    return text.empty() ? Attributes() : QuorStringExtensions::ParseLongToList(Split(text, ';'));
}

std::map<int, BattleNotices::Attributes>
BattleNotices::StageAttributeSwitch(const std::vector<MasterData::Stage>& stages) {
    std::map<int, Attributes> changes;
    Attributes last;
    // Weak and hyper weak attributes count as one list, in any order, and a stage without
    // attributes leaves the last list standing. Stages with 1;2, then 2;1, then none, then 3 give
    // entries for the first and the fourth only.
    for (const MasterData::Stage& stage : stages) {
        Attributes weak = ParseAttributes(stage.WeakAttribute());
        std::ranges::copy(ParseAttributes(stage.HyperWeakAttribute()), std::back_inserter(weak));
        if (!weak.empty() && !std::ranges::is_permutation(weak, last)) {
            changes[stage.Id()] = weak;
            last = weak;
        }
    }
    return changes;
}

void BattleNotices::AnnounceWeakAttributes(const MasterData::Stage& stage, Ref<Player> player) {
    // Extracting the entry means that a stage visited again shows no second dialog.
    if (const auto change = _stageChangeAttributeDic.extract(stage.Id())) {
        ShowGameElementDialog(change.mapped(), player);
    }
}

Task<> BattleNotices::ShowGameElementDialog(Attributes weakAttributes, Ref<Player> player) {
    const auto elements =
        Share(GameElementDialogParameter{.PlayerUnits = player->UnitList(), .WeakAttributes = weakAttributes});
    co_await CustomDialog<GameElementDialogView>::Show(elements, &GameElementDialogView::OnClickAnywhere);
}

Task<> BattleNotices::ShowGetComicDialog(std::vector<MasterData::Comic> comics) {
    return CustomDialog<InGameGetComicDialogView>::Show(
        Share(InGameGetComicDialogParameter{.GetComicList = std::move(comics)}),
        &InGameGetComicDialogView::OnEndEffect);
}

std::vector<int> BattleNotices::ChaptersOpenedByWin() const {
    std::vector<int> openedIds;
    const Shared<Models::UserChapter> record = ChapterRecords::Find(_chapterId);
    // A missing record does not count as a first win, and a stored WinCount of 1 or more means the
    // chapter was won before.
    const bool isFirstWin = record && record->WinCount < 1;
    if (!isFirstWin) {
        return openedIds;
    }
    for (const MasterData::Chapter& chapter : MasterUtility::GetTable<MasterData::Chapters>()) {
        if (IsOpenedByThisWin(chapter)) {
            openedIds.push_back(chapter.Id());
        }
    }
    return openedIds;
}

Task<> BattleNotices::SaveUnLockChapter() {
    const std::vector<int> openedIds = ChaptersOpenedByWin();
    // A list that is already saved is kept, not replaced or extended.
    if (!openedIds.empty() && !QuorSaveUtility::TryLoad<std::vector<int>>(SaveKeys::UnlockChapter)) {
        co_await QuorSaveUtility::SaveAsync(SaveKeys::UnlockChapter, openedIds);
    }
}

bool BattleNotices::IsOpenedByThisWin(const MasterData::Chapter& chapter) const {
    if (chapter.Id() == _chapterId || !ChapterExtensions::IsLock(chapter)) {
        return false;
    }
    // The current chapter passes without a stored win, since its WinCount is still 0. If a chapter
    // needs 5 and 6 and this battle is 6, only 5 must have a WinCount of 1 or more.
    return std::ranges::all_of(MasterUtility::GetDelimitedIntList(chapter.UnlockChapterId()), [this](int requiredId) {
        const Shared<Models::UserChapter> record = ChapterRecords::Find(requiredId);
        return record && (requiredId == _chapterId || record->WinCount >= 1);
    });
}

} // namespace Quor
