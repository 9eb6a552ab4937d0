#pragma once

#include "engine/engine.h"
#include "engine/math/color.h"

namespace Quor {

class Button;
class EventContentView;
class RectTransform;
class ScrollView;
class Text;

/// One level in the choice of levels.
class EventLevelButton final : public Component {
public:
    /// Shows it, without the listeners of its last use.
    void SetData(std::string caption, bool isCurrent);
    Stream<> OnClick() const;

private:
    Ref<Button> _button;
    Ref<Text> _levelText;
    Ref<Node> _currentMark;
    Color _curentSelectColor;
    Color _selectColor;
    FIELDS(_button, _levelText, _currentMark, _curentSelectColor, _selectColor)
};

/// The pop-up beside a panel's level button that lists the quest's open levels, over a mask that closes it. So does the
/// back key.
class EventLevelSelect final : public Component {
public:
    /// Opens it for the panel, or closes it if it is open.
    void OnClickEventLevelSelectButton(Ref<EventContentView> panel);
    void Hide();

private:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override { _backAction.Dispose(); }
    /// Gives the index of the last level that it looked at.
    int ShowLevels(Ref<EventContentView> panel);
    Ref<EventLevelButton> ButtonAt(int index);
    void SetSelectLevelTips(Vector3 position);
    void SetScrollRect(int max, int level);

    Ref<Button> _mask;
    Ref<RectTransform> _levelbuttonTips;
    Ref<Node> _levelbuttonTipsTop;
    Ref<Node> _levelbuttonTipsBottom;
    Ref<ScrollView> _scrollRecrt;
    Ref<Node> _buttonArea;
    Ref<EventLevelButton> _originLevelButton;
    FIELDS(_mask, _levelbuttonTips, _levelbuttonTipsTop, _levelbuttonTipsBottom, _scrollRecrt, _buttonArea,
           _originLevelButton)

    std::vector<Ref<EventLevelButton>> _questLevelButtonList;
    Subscription _backAction;
};

} // namespace Quor
