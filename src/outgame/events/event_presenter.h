#pragma once

#include "outgame/shell/home_ui_presenter_base.h"

namespace Quor {

class EventContentView;

/// The event tab.
// TODO(outgame/events): the event list and its quests.
class EventPresenter final : public HomeUIPresenterBase {
public:
    void Initialize() override { IsInitialized = true; }
    void UpdateUI() override {}

    void UpdateContent() {}
    void ResetEventSelect() {}
};

/// What the event tab shows.
// TODO(outgame/events): the list, and the start button that listens to this.
class EventView final : public Component {
public:
    // What the shop tab asks for a pack that costs event tickets.
    Ref<EventContentView> GetEventContentView(int eventManagementId) const { return nullptr; }
    Task<> UpdateEventListContents() { return {}; }
    void ShowBoxGachaEvent(int eventManagementId) {}

    Subject<> OnEventContentPlayButtonUpdate;
};

} // namespace Quor
