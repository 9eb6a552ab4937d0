/*
 * Fills the event tab and lets the player pick another event from a balloon of toggles.
 * `_currentEventManagerId` links the two: the balloon marks its button from it and writes the new
 * choice to it, and the mission list is filtered by it. The running events are worked out anew for
 * the list and for the balloon, so an event may have started or gone between the two.
 */
#include "outgame/achievements/achievement_list_dialog.h"

#include "engine/ui/controls/toggle.h"
#include "engine/ui/graphics/text.h"
#include "framework/extensions/transform_extensions.h"
#include "persistence/stores/api_access_data_store.h"
#include "persistence/stores/progress_stores.h"
#include "protocol/models/achievement.h"
#include "protocol/models/event.h"
#include "protocol/schema/achievements.h"
#include "rules/text/text_manager.h"

#include <algorithm>

namespace Quor {
namespace {

using EventQuest = Shared<Models::EventQuest>;

auto IsOfEvent(int eventManagementId) {
    return [eventManagementId](const EventQuest& quest) { return quest->EventManagementId == eventManagementId; };
}

/// By priority. An event goes by the name of its foremost quest.
SharedList<EventQuest> RunningEvents() {
    // A quest without a start time counts as started. Ids of 0 and below are dropped, which keeps
    // 0 free to mean that no event is shown.
    auto quests = GetDataStore<EventListDataStore>()->GetEventList().Where([](const EventQuest& quest) {
        return quest->EventManagementId > 0 && (!quest->StartAt || *quest->StartAt < ServerClock().ReplyTime());
    });
    // The sort must come before the search below, which keeps the first quest of an event: with
    // priorities 3 and 1 under one event, the quest of priority 1 stays and gives the name.
    std::ranges::stable_sort(quests.Items(), {}, [](const EventQuest& quest) { return quest->Priority; });
    return quests.Where(
        [&](const EventQuest& quest) { return quests.Find(IsOfEvent(quest->EventManagementId)) == quest; });
}

} // namespace

void AchievementListDialogView::EventListDisp() {
    const auto events = RunningEvents();
    // The earlier choice is kept while its event still runs; otherwise the foremost event takes
    // its place.
    EventQuest chosen = events.Find(IsOfEvent(_currentEventManagerId));
    if (!chosen && !events.empty()) {
        chosen = events.front();
    }
    _currentEventManagerId = chosen ? chosen->EventManagementId : 0;
    _eventTitleText->SetText(chosen ? TextManager::Get(chosen->Name.Text()) : "");
    ShowList(_eventList, _param->Response->EventAchievementList.Where([this](const Mission& mission) {
        return UserAchievements::RowOf(mission).EventManagementId() == _currentEventManagerId;
    }));
}

void AchievementListDialogView::OnClickEventTitleButtonArea() {
    if (_eventBallon->IsActiveSelf()) {
        return ResetBallon();
    }
    // The buttons are built anew at each opening, so those of the last opening have to go first or
    // they would pile up.
    TransformExtension::RemoveChildren(_ballonContentArea);
    for (const EventQuest& event : RunningEvents()) {
        const int id = event->EventManagementId;
        const Ref<Toggle> button = Clone(_ballonButtonBase, _ballonContentArea);
        button->GetNode()->Name = Format("event{0}", id);
        for (const Ref<Text>& label : button->GetComponentsInChildren<Text>(Inactive::Include)) {
            label->SetText(TextManager::Get(event->Name.Text()));
        }
        // Set before the subscription below, so that marking the current event does not run the
        // handler and close the balloon.
        button->SetOn(id == _currentEventManagerId);
        button->OnValueChanged().Subscribe(this, [this, id](bool) { SetBallonEvent(id); });
    }
    _eventBallon->SetActive(true);
}

void AchievementListDialogView::SetBallonEvent(int eventManagementId) {
    ResetBallon();
    // Picking the event already shown just closes the balloon; the list is filled again when the
    // id differs.
    if (std::exchange(_currentEventManagerId, eventManagementId) != eventManagementId) {
        EventListDisp();
    }
}

} // namespace Quor
