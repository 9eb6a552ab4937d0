/*
 * Keeps the event tab's panels in step with the quest list in the data store. A refresh runs from
 * UpdateEventListContents to ShowQuests, which fills existing panels by position and clones more
 * when the list has grown. When a panel's time runs out, FetchList asks the server for the list
 * and, on success, starts the same refresh. A box gacha may add one more panel, held apart from
 * the list in _masterPanel, so loops over _eventContentList do not reach it.
 */
#include "outgame/events/event_view.h"

#include "app/game_manager.h"
#include "engine/scene/lookup.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/controls/scroll_view.h"
#include "engine/ui/layout/rect_transform.h"
#include "outgame/events/event_banner_strip.h"
#include "outgame/events/event_content.h"
#include "outgame/events/event_content_view.h"
#include "outgame/events/event_level_select.h"
#include "outgame/shell/base_home_model.h"
#include "persistence/stores/progress_stores.h"
#include "protocol/models/gacha.h"
#include "rules/box_gacha.h"
#include "widgets/balloon_tip_view.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(EventView);

namespace {

RecordList<Models::EventQuest> ListedQuests() {
    return GetDataStore<EventListDataStore>()->GetEventList();
}

// The projection for searches by quest id. It reads the panel's content, so a panel must be given
// its data right after it joins the list.
int QuestIdOf(const Ref<EventContentView>& panel) {
    return panel->Content()->EventQuest->Id;
}

} // namespace

void EventView::Initialize(std::function<Task<bool>()> requestGetEventList, EventApis apis) {
    _requestGetEventList = std::move(requestGetEventList);
    _apis = std::move(apis);
    OnEventContentPlayButtonUpdate.Subscribe(this, [this] { EventContentPlayButtonTextUpdate(); });
}

Stream<> EventView::OnClickTipsButton() const {
    return _tipsButton->OnClick();
}

void EventView::ResetSelectEvent() {
    _levelSelect->Hide();
}

void EventView::UpdateHoldings() {
    for (const Ref<EventContentView>& panel : _eventContentList) {
        panel->UpdateHoldings();
    }
    if (_masterPanel) {
        _masterPanel->UpdateHoldings();
    }
}

Task<> EventView::UpdateEventListContents() {
    // The answer is not used here: the list is drawn either way, but only after the check has
    // finished.
    if (FindComponent<BaseHomeModel>()->LastObjectType() == BaseHomeModel::ObjectType::Event) {
        co_await IslivingEvent();
    }
    _bannerStrip->ChackEvent();
    // Read before ShowQuests fills the list. Only the first filling scrolls to a quest, and later
    // refreshes leave the player's scroll position alone.
    const bool isFirst = _eventContentList.empty();
    ShowQuests();
    if (isFirst) {
        RevealLatestQuest();
    }
}

void EventView::ShowQuests() {
    // Collected in full before any panel changes, because ChosenLevelOf reads the old panels. If
    // they show quests 7 and 8 and the list is now 8, 7, filling the first panel with 8 at once
    // would lose the level chosen for 7.
    std::vector<Shared<EventContent>> contents;
    for (const Shared<Models::EventQuest>& quest : ListedQuests()) {
        contents.push_back(EventContent::Of(quest, ChosenLevelOf(quest->Id)));
    }
    // All are retired first, and the loop below gives data only to those it needs: with five
    // panels and three quests, the last two stay retired.
    for (const Ref<EventContentView>& panel : _eventContentList) {
        panel->Retire();
    }
    _levelSelect->Hide(); // Its panel may come to show another quest.

    // The box gacha's own panel goes before the first permanent quest.
    const auto firstPermanent =
        std::ranges::find_if(contents, [](const auto& content) { return content->EventQuest->EventManagementId < 1; });
    for (std::size_t position = 0; position < contents.size(); ++position) {
        // Without a permanent quest, firstPermanent is the end, which position never reaches, and
        // the master panel is left as it is.
        if (contents.begin() + position == firstPermanent) {
            SetMasterEventContent();
        }
        // The list grows by one panel at a time, so position is at most its size and the index
        // below is valid.
        if (position == _eventContentList.size()) {
            _eventContentList.push_back(CreateEventContent());
        }
        _eventContentList[position]->SetData(contents[position]);
    }
}

// 0 means that no panel holds this quest, as on the first filling or for a newly listed quest.
int EventView::ChosenLevelOf(int eventQuestId) const {
    const auto panel = std::ranges::find(_eventContentList, eventQuestId, QuestIdOf);
    return panel != _eventContentList.end() ? (*panel)->Content()->Level : 0;
}

Ref<EventContentView> EventView::CreatePanel() {
    const Ref<EventContentView> panel = Clone(_eventContentOrigin, _eventContentArea);
    panel->Initialize(_balloonTip, _apis);
    return panel;
}

Ref<EventContentView> EventView::CreateEventContent() {
    const Ref<EventContentView> panel = CreatePanel();
    // The content is read at the press and not captured, since a refresh may have given this panel
    // another quest.
    panel->OnClickPlayButton().Subscribe(this, [this, panel] { OnClickEventButton(panel->Content()); });
    panel->OnClickLockButton().Subscribe(this, [panel] { OnClickLockButton(*panel->Content()); });
    panel->OnClickSelectLevelButton().Subscribe(this,
                                                [this, panel] { _levelSelect->OnClickEventLevelSelectButton(panel); });
    panel->OnEventTimeLimit.Subscribe(this, [this] { FetchList(); });
    return panel;
}

void EventView::SetMasterEventContent() {
    const Shared<Models::Gacha> gacha = BoxGacha::Foremost();
    if (!gacha || !gacha->EndAt) {
        if (_masterPanel) {
            // The member is emptied in the same step, so that UpdateHoldings and the next refresh
            // do not meet a destroyed panel.
            std::exchange(_masterPanel, nullptr)->GetNode()->Destroy();
        }
        return;
    }
    const MasterData::EventQuest quest = BoxGacha::Quest();
    // A quest that the server lists already has a panel of its own. The test of _masterPanel keeps
    // repeated refreshes from cloning a second one.
    const bool isListed = ListedQuests().Any([&](const auto& listed) { return listed->Id == quest.Id(); });
    if (quest.IsValid() && !isListed && !_masterPanel) {
        _masterPanel = CreatePanel();
        _masterPanel->SetEventMasterContent(EventContent::Of(quest, 1), *gacha->EndAt);
    }
}

// Looks for the quest that StartLevel last recorded in GameManager. If no panel holds it, the
// scroll view stays where it is.
void EventView::RevealLatestQuest() {
    const auto panel =
        std::ranges::find(_eventContentList, GameManager::Instance()->EventContent.EventQuestId, QuestIdOf);
    if (panel != _eventContentList.end()) {
        _eventScroll->Reveal((*panel)->GetComponent<RectTransform>());
    }
}

// Several panels can run out of time together. The model answers false at once while a request is
// under way, so the calls that come in meanwhile do not redraw.
Task<> EventView::FetchList() {
    if (co_await _requestGetEventList()) {
        UpdateEventListContents();
    }
}

Ref<EventContentView> EventView::GetEventContentView(int eventManagementId) const {
    const auto panel = std::ranges::find(_eventContentList, eventManagementId, [](const Ref<EventContentView>& each) {
        return each->Content()->EventQuest->EventManagementId;
    });
    return panel != _eventContentList.end() ? *panel : nullptr;
}

void EventView::ShowBoxGachaEvent(int eventManagementId) {
    // Goes by the panel's own event row, which must be valid before its id is read, and not by the
    // id in the quest as GetEventContentView does.
    const auto panel = std::ranges::find_if(_eventContentList, [&](const Ref<EventContentView>& each) {
        return each->EventManagement().IsValid() && each->EventManagement().Id() == eventManagementId;
    });
    if (panel != _eventContentList.end()) {
        (*panel)->ShowBoxGachaEvent();
    }
}

Task<> EventView::EndEventPanel() {
    // With no panels all_of is true, so this finishes without waiting. The master panel is not
    // waited for.
    co_await WaitUntil([this] {
        return std::ranges::all_of(_eventContentList, [](const auto& panel) { return panel->GetEndBanner(); });
    });
}

void EventView::EventContentPlayButtonTextUpdate() {
    for (const Ref<EventContentView>& panel : _eventContentList) {
        panel->PlayButtonTextUpdate();
    }
}

} // namespace Quor
