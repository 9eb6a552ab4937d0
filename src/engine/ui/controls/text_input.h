#pragma once

#include "engine/reactive/stream.h"
#include "engine/ui/controls/selectable.h"

#include <string>

namespace Quor {

struct Keystroke;
class Text;

/// Which characters a text input takes from the keyboard.
enum class InputFilter { Any, Alphanumeric, Digits };

/// One line of text that the player types. A tap gives it the keyboard; Enter, Escape or a tap elsewhere takes that
/// away.
class TextInput : public Selectable, public IPointerClickHandler {
public:
    /// Before everyone else who listens to keys.
    static constexpr int ExecutionOrder = -1;

    std::string GetText() const { return _value; }
    /// Cut to the length limit.
    void SetText(std::string text);
    /// The present text at subscription, and then every change.
    Stream<std::string> Value() const;
    Stream<std::string> OnValueChanged() const { return _changed; }

    void Focus();
    void Unfocus();

    void OnPointerClick(PointerEvent& event) override;

    /// In characters; 0 is no limit.
    int MaxLength = 0;
    InputFilter Filter = InputFilter::Any;
    bool ReadOnly = false;
    /// Shows a dot for each character.
    bool Secret = false;

protected:
    void OnCreate() override { Show(); }
    void OnDisable() override;

private:
    void Update() override;
    void Apply(const Keystroke& stroke);
    void Type(std::string_view typed);
    void Erase(int index);
    void Store(std::string text);
    void Show();
    void ShowCaret();

    std::string _value;
    Ref<Text> _valueText;
    Ref<Text> _placeholderText;
    Ref<RectTransform> _caret;
    FIELDS(_value, MaxLength, Filter, ReadOnly, Secret, _valueText, _placeholderText, _caret)

    bool _hasFocus = false;
    /// In characters.
    int _caretIndex = 0;
    double _blinkStartedAt = 0;
    Subject<std::string> _changed;
};

} // namespace Quor
