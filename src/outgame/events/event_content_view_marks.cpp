/*
 * Sets the marks of a panel for the level row that its content gives: clear state, best rank and
 * time, reward icons and stage element. The methods read _content afresh and keep no copy, so they
 * have to run again when the level changes. Drawing an icon and answering a click on it both go
 * through RewardIcons, so an index means the same reward in both.
 */
#include "outgame/events/event_content_view.h"

#include "base/text.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/controls/scroll_view.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/items.h"
#include "masterdata/queries/stages.h"
#include "masterdata/queries/tables.h"
#include "outgame/events/event_content.h"
#include "rules/clear_record.h"
#include "rules/queries/texts.h"
#include "rules/text/text_manager.h"
#include "widgets/balloon_tip_view.h"
#include "widgets/icons/element_icon_view.h"
#include "widgets/icons/item_icon_view.h"

namespace Quor {
namespace {

constexpr Vector2 BalloonOffset{0, -150};

/// Each is the name of a picture and then the ids of the items that it stands for, or empty.
std::array<std::string, 4> RewardIcons(const MasterData::EventQuestLevel& level) {
    return {level.EventItemicon1(), level.EventItemicon2(), level.EventItemicon3(), level.EventItemicon4()};
}

// Entries without a valid item are dropped, so the result can be shorter than the list or empty,
// and callers have to test for that.
std::vector<MasterData::Item> ItemsOf(const std::string& rewardIcon) {
    std::vector<MasterData::Item> items;
    for (const int id : MasterUtility::GetDelimitedIntList(rewardIcon)) {
        if (const MasterData::Item item = MasterUtility::GetItem(id); item.IsValid()) {
            items.push_back(item);
        }
    }
    return items;
}

/// It takes the frame of its first item.
void SetItemIcon(ItemIconView& view, const std::string& rewardIcon) {
    if (const std::vector<MasterData::Item> items = ItemsOf(rewardIcon); !items.empty()) {
        view.RefreshIcon(items.front().Id(), 0);
    }
    // This has to come second, for it puts the named picture in place of the item's own. From
    // "a;11;12" it takes "a".
    view.RefreshIcon(Split(rewardIcon, ';').front());
}

} // namespace

void EventContentView::SetClearState() {
    // Without a record, or when the event is not playable, this is null and all three marks go
    // off.
    const auto record = IsPlayable() ? _content->ChapterRecord(_content->LevelRow().ChapterId()) : nullptr;
    const bool isPerfect = record && record->IsPerfect == LocalAppConst::On;
    _perfect->SetActive(isPerfect);
    _clear->SetActive(record && !isPerfect && record->WinCount > 0);
    // At most one mark shows. A level that was tried once and lost has a ChallengeCount of 1 and a
    // WinCount of 0, so it is neither new nor clear and shows none.
    _new->SetActive(record && !isPerfect && record->WinCount < 1 && record->ChallengeCount < 1);
}

void EventContentView::SetClearRank() {
    const MasterData::Chapter chapter = _content->Chapter();
    _rankConditionButton->GetNode()->SetActive(chapter.ClearRankInfoId() > 0);
    const auto record = _content->ChapterRecord(chapter.Id());
    const bool isWon = record && record->WinCount > 0;
    // A record can exist without a win. Its rank and time are then passed over for NoRank and the
    // text for no time.
    const int rank = isWon ? record->BestRank : ClearRank::NoRank;
    _clearRankImage->SetSprite(_clearRankSpriteList.at(ClearRank::PictureIndex(rank)));
    _clearRankImage->SetColor(Color::White.WithAlpha(ClearRank::PictureOpacity(rank)));
    _clearTimetext->SetText(isWon ? FormatClearTime(record->BestTime)
                                  : TextManager::Get("clear_rank_common_notime_text"));
}

void EventContentView::IconInitialize() {
    const auto icons = RewardIcons(_content->LevelRow());
    for (std::size_t index = 0; index < icons.size(); ++index) {
        _itemIconList.at(index)->GetNode()->SetActive(!icons[index].empty());
        if (!icons[index].empty()) {
            SetItemIcon(*_itemIconList[index], icons[index]);
        }
    }
    // The last of the four places is filled just when the row is too long to show at once.
    // Otherwise the arrow is hidden and sideways scrolling is locked. The position goes back to 0
    // so that the scroll of an earlier level does not linger.
    const bool overflows = !icons.back().empty();
    _arrowAreaObject->SetActive(overflows);
    _scrollRect->Horizontal = overflows;
    _scrollRect->SetHorizontalPosition(0);
}

void EventContentView::OnclickItemIcon(int index) const {
    const std::vector<MasterData::Item> items = ItemsOf(RewardIcons(_content->LevelRow()).at(index));
    if (items.empty()) {
        return;
    }
    const bool isSingle = items.size() == 1;
    // A single item is described in words. For several, the balloon opens with an empty text and
    // ShowItemIcon then fills it with their icons.
    _balloonTip->Show(isSingle ? ItemExtensions::GetDescription(items.front().Id()) : "",
                      _itemIconList.at(index)->GetNode()->Position(), BalloonOffset,
                      BalloonTipView::TailPosition::Left);
    if (!isSingle) {
        _balloonTip->ShowItemIcon(items);
    }
}

void EventContentView::ShowStageElementIcon() {
    _elementView->GetNode()->SetActive(IsPlayable());
    _elementView->SetStageElementIcon(MasterUtility::GetStageAttributeFromChapter(_content->LevelRow().ChapterId()));
}

} // namespace Quor
