/*
 * Opens a list of a quest's levels beside the panel's button and hands the picked level back
 * through SetLevelEventData. Opening fills the buttons, places the pop-up and then scrolls to the
 * current level, which needs the index that ShowLevels returns. The buttons are made on demand and
 * kept for later openings, whichever panel asks, so each opening hides them all before it sets up
 * those it needs.
 */
#include "outgame/events/event_level_select.h"

#include "app/android_back_key_manager.h"
#include "base/format.h"
#include "engine/input/input.h"
#include "engine/render/screen.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/controls/scroll_view.h"
#include "engine/ui/graphics/text.h"
#include "engine/ui/layout/rect_transform.h"
#include "outgame/events/event_content.h"
#include "outgame/events/event_content_view.h"

namespace Quor {

REGISTER_COMPONENT(EventLevelButton);
REGISTER_COMPONENT(EventLevelSelect);

namespace {

/// From the level button to the pop-up.
constexpr float TipsPosX = -260;
constexpr float TipsBelow = -200;
constexpr float TipsAbove = 250;
/// A level this near an end of the list scrolls the list to that end.
constexpr int TipsSelectCount = 3;

} // namespace

void EventLevelButton::SetData(std::string caption, bool isCurrent) {
    _levelText->SetText(std::move(caption));
    _levelText->SetColor(isCurrent ? Color::White : _curentSelectColor);
    _levelText->OutlineColor = isCurrent ? _selectColor : Color::Clear;
    _currentMark->SetActive(isCurrent);
    // A reused button would otherwise still call the panel of its last use. ShowLevels has to
    // subscribe after SetData, or its new listener would be removed here.
    _button->RemoveAllListeners();
    GetNode()->SetActive(true);
}

Stream<> EventLevelButton::OnClick() const {
    return _button->OnClick();
}

void EventLevelSelect::OnCreate() {
    _mask->OnClick().Subscribe(this, [this] { Hide(); });
}

void EventLevelSelect::OnEnable() {
    // OnDisable disposes of this again, so the back key is taken just while the pop-up is enabled.
    _backAction = AndroidBackKeyManager::AddAction(this, [this] { Hide(); });
}

void EventLevelSelect::OnClickEventLevelSelectButton(Ref<EventContentView> panel) {
    if (GetNode()->IsActiveSelf()) {
        return Hide();
    }
    GetNode()->SetActive(true);
    const int lastIndex = ShowLevels(panel);
    SetSelectLevelTips(panel->LevelButtonPosition());
    // A Level below 1 counts as level 1, and the subtraction turns it into an index from 0.
    SetScrollRect(lastIndex, std::max(panel->Content()->Level, 1) - 1);
}

void EventLevelSelect::Hide() {
    GetNode()->SetActive(false);
}

int EventLevelSelect::ShowLevels(Ref<EventContentView> panel) {
    for (const Ref<EventLevelButton>& button : _questLevelButtonList) {
        button->GetNode()->SetActive(false);
    }
    const EventContent& event = *panel->Content();
    const int count = static_cast<int>(event.EventQuestLevelList.size());
    for (int index = 0; index < count; ++index) {
        const int level = index + 1;
        // Level 1 is listed even without a record. The first later level without one ends the
        // list: with records for levels 1 to 3 of 5, three buttons show and 3 is returned, while
        // five open levels return 4.
        if (level > 1 && !event.ChapterRecord(event.EventQuestLevelList[index].ChapterId())) {
            return index;
        }
        const Ref<EventLevelButton> button = ButtonAt(index);
        button->SetData(event.LevelText(level), level == std::max(event.Level, 1));
        button->OnClick().Subscribe(this, [this, panel, level] {
            panel->SetLevelEventData(level);
            Hide();
        });
    }
    return count - 1;
}

Ref<EventLevelButton> EventLevelSelect::ButtonAt(int index) {
    // Indices are asked for in order from 0, so the list is at most one button short and grows by
    // one at a time.
    if (index == std::ssize(_questLevelButtonList)) {
        _questLevelButtonList.push_back(Clone(_originLevelButton, _buttonArea));
        _questLevelButtonList.back()->GetNode()->Name = Format("level{0}", index + 1);
    }
    return _questLevelButtonList.at(index);
}

void EventLevelSelect::SetSelectLevelTips(Vector3 position) {
    const bool isPointerHigh = Input::PointerPosition().y > static_cast<float>(Screen::Size().y) / 2;
    _levelbuttonTipsTop->SetActive(isPointerHigh);
    _levelbuttonTipsBottom->SetActive(!isPointerHigh);
    // The shift below is added to the anchored position that results from this, so the screen
    // position has to be set first.
    _levelbuttonTips->SetScreenPosition({position.x, position.y});
    // With the pointer in the upper half of the screen the pop-up goes below the button, otherwise
    // above it, which keeps it on the roomier side.
    const Vector2 shift{TipsPosX, isPointerHigh ? TipsBelow : TipsAbove};
    _levelbuttonTips->SetAnchoredPosition(_levelbuttonTips->AnchoredPosition() + shift);
}

void EventLevelSelect::SetScrollRect(int max, int level) {
    // Here 1 is the top and 0 the bottom. With max 10, index 2 gives 1, index 4 gives 0.6 and
    // index 7 gives 0. The division is reached just when max is above 6, so an empty list with max
    // -1 does not get there.
    _scrollRecrt->SetVerticalPosition(level < TipsSelectCount          ? 1
                                      : level >= max - TipsSelectCount ? 0
                                                                       : 1 - static_cast<float>(level) / max);
}

} // namespace Quor
