#pragma once

#include "outgame/shell/home_ui_presenter_base.h"

namespace Quor {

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
    Subject<> OnEventContentPlayButtonUpdate;
};

} // namespace Quor
