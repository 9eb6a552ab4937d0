#pragma once

#include "engine/engine.h"
#include "framework/core/view_base.h"
#include "outgame/events/event_apis.h"

namespace Quor {

class BalloonTipView;
class Button;
class EventBannerStrip;
class EventContentView;
class EventLevelSelect;
class ScrollView;
struct EventContent;

/// What the event tab shows: the running events' banners, and a panel for each quest that the server lists.
class EventView final : public Kestrel::ViewBase<> {
public:
    void Initialize(std::function<Task<bool>()> requestGetEventList, EventApis apis);
    Task<> UpdateEventListContents();
    void ResetSelectEvent();
    void UpdateHoldings();

    /// The first panel of that event's quests, if the server lists one.
    Ref<EventContentView> GetEventContentView(int eventManagementId) const;
    void ShowBoxGachaEvent(int eventManagementId);
    /// Finishes when every panel has its picture.
    Task<> EndEventPanel();

    Stream<> OnClickTipsButton() const;

    /// The header sends it when what a play costs, or what the player can pay, has changed.
    Subject<> OnEventContentPlayButtonUpdate;

private:
    // The list: event_view.cpp.
    void ShowQuests();
    int ChosenLevelOf(int eventQuestId) const;
    Ref<EventContentView> CreatePanel();
    Ref<EventContentView> CreateEventContent();
    void SetMasterEventContent();
    void RevealLatestQuest();
    Task<> FetchList();
    void EventContentPlayButtonTextUpdate();

    // A panel's buttons: event_view_quests.cpp.
    Task<> OnClickEventButton(Shared<EventContent> eventContent);
    static void StartLevel(const EventContent& eventContent);
    static void OnClickLockButton(const EventContent& eventContent);
    static Task<bool> IslivingEvent();

    Ref<ScrollView> _eventScroll;
    Ref<Node> _eventContentArea;
    Ref<EventContentView> _eventContentOrigin;
    Ref<BalloonTipView> _balloonTip;
    Ref<Button> _tipsButton;
    Ref<EventBannerStrip> _bannerStrip;
    Ref<EventLevelSelect> _levelSelect;
    FIELDS(_eventScroll, _eventContentArea, _eventContentOrigin, _balloonTip, _tipsButton, _bannerStrip, _levelSelect)

    std::function<Task<bool>()> _requestGetEventList;
    EventApis _apis;
    /// Reused by position, and hidden when the list is shorter.
    std::vector<Ref<EventContentView>> _eventContentList;
    /// That of a box gacha which has outlasted its event.
    Ref<EventContentView> _masterPanel;
    bool _isStarting = false;
};

} // namespace Quor
