/*
 * Edits one line of UTF-8 text with the keystrokes that Update takes each frame while the input
 * has focus. Apply sends text to Type and keys to Erase, the caret or Unfocus, and each edit ends
 * in Store, which shows and announces real changes. The caret and the length limit count
 * characters while the string is indexed in bytes, so OffsetOf must translate before any cut or
 * insertion.
 */
#include "engine/ui/controls/text_input.h"

#include "engine/input/input.h"
#include "engine/loop/time.h"
#include "engine/ui/controls/current_value.h"
#include "engine/ui/graphics/text.h"

#include <algorithm>
#include <cctype>
#include <cmath>

namespace Quor {

REGISTER_COMPONENT(TextInput);

namespace {

constexpr double BlinkSeconds = 1;
constexpr std::string_view SecretMark = "•";

// UTF-8 continuation bytes have the form 10xxxxxx, so any other byte begins a character: "é" is C3
// A9, and only C3 counts.
bool StartsCharacter(char byte) {
    constexpr unsigned ContinuationMask = 0xC0;
    constexpr unsigned Continuation = 0x80;
    return (static_cast<unsigned char>(byte) & ContinuationMask) != Continuation;
}

int CountCharacters(std::string_view text) {
    return static_cast<int>(std::ranges::count_if(text, StartsCharacter));
}

/// The byte at which a character starts, or the text's size past its last.
std::size_t OffsetOf(std::string_view text, int character) {
    // The countdown moves only on starting bytes. For character 2 of "aéb", 'a' lowers it to 1 and
    // C3 to 0, A9 is skipped, and 'b' matches at byte 3.
    for (std::size_t offset = 0; offset < text.size(); ++offset) {
        if (StartsCharacter(text[offset]) && character-- == 0) {
            return offset;
        }
    }
    return text.size();
}

// Takes an unsigned byte because the ctype functions are undefined for negative values other than
// EOF.
bool Passes(InputFilter filter, unsigned char byte) {
    switch (filter) {
    case InputFilter::Alphanumeric:
        return std::isalnum(byte) != 0;
    case InputFilter::Digits:
        return std::isdigit(byte) != 0;
    case InputFilter::Any:
        break;
    }
    return std::iscntrl(byte) == 0;
}

} // namespace

void TextInput::SetText(std::string text) {
    if (MaxLength > 0) {
        // The offset never exceeds the size, so this can only shorten the text, and it cuts
        // between characters.
        text.resize(OffsetOf(text, MaxLength));
    }
    _caretIndex = CountCharacters(text);
    Store(std::move(text));
}

Stream<std::string> TextInput::Value() const {
    return WithCurrentValue(OnValueChanged(), this, &TextInput::GetText);
}

void TextInput::Focus() {
    _hasFocus = true;
    _caretIndex = CountCharacters(_value);
    _blinkStartedAt = Time::UnscaledNow();
}

void TextInput::Unfocus() {
    // The exchange makes a repeated call do nothing, so callers need not check for focus first.
    if (std::exchange(_hasFocus, false)) {
        _caret->GetNode()->SetActive(false);
    }
}

void TextInput::OnPointerClick(PointerEvent& event) {
    if (CanInteract() && !ReadOnly) {
        Focus();
    }
}

void TextInput::OnDisable() {
    Selectable::OnDisable();
    Unfocus();
}

void TextInput::Update() {
    if (!_hasFocus) {
        return;
    }
    const bool isPressedElsewhere = Input::WasPressed() && !GetRect()->ContainsScreenPoint(Input::PointerPosition());
    if (isPressedElsewhere || ReadOnly || !CanInteract()) {
        Unfocus();
    }
    // Strokes are taken even if focus was lost just above. Those that follow an Enter in the same
    // batch are dropped, because focus is checked again for each one.
    for (const Keystroke& stroke : Input::TakeKeystrokes()) {
        if (_hasFocus) {
            Apply(stroke);
        }
    }
    if (_hasFocus) {
        ShowCaret();
    }
}

void TextInput::Apply(const Keystroke& stroke) {
    // Restarting the blink keeps the caret visible while keys are being pressed.
    _blinkStartedAt = Time::UnscaledNow();
    if (!stroke.Text.empty()) {
        Type(stroke.Text);
        return;
    }
    switch (stroke.Pressed) {
    case Key::Back:
    case Key::Enter:
        Unfocus();
        break;
    case Key::Backspace:
        if (_caretIndex > 0) {
            Erase(--_caretIndex);
        }
        break;
    case Key::Delete:
        // At the end of the text both offsets in Erase equal the size, so nothing is cut and Store
        // sees no change.
        Erase(_caretIndex);
        break;
    case Key::Left:
        _caretIndex = std::max(_caretIndex - 1, 0);
        break;
    case Key::Right:
        _caretIndex = std::min(_caretIndex + 1, CountCharacters(_value));
        break;
    case Key::Home:
        _caretIndex = 0;
        break;
    case Key::End:
        _caretIndex = CountCharacters(_value);
        break;
    }
}

void TextInput::Type(std::string_view typed) {
    std::string accepted(typed);
    std::erase_if(accepted, [this](char byte) { return !Passes(Filter, static_cast<unsigned char>(byte)); });
    if (MaxLength > 0) {
        // With a limit of 5 and 3 characters present, 2 more fit. The floor of 0 matters when the
        // text is already over the limit: OffsetOf never matches a negative count and would let
        // everything in.
        accepted.resize(OffsetOf(accepted, std::max(MaxLength - CountCharacters(_value), 0)));
    }
    std::string text = _value;
    text.insert(OffsetOf(text, _caretIndex), accepted);
    _caretIndex += CountCharacters(accepted);
    Store(std::move(text));
}

void TextInput::Erase(int index) {
    const std::size_t start = OffsetOf(_value, index);
    Store(_value.substr(0, start) + _value.substr(OffsetOf(_value, index + 1)));
}

void TextInput::Store(std::string text) {
    if (text != _value) {
        _value = text;
        Show();
        // The display is already up to date when listeners hear of the change.
        _changed.Send(text);
    }
}

void TextInput::Show() {
    std::string shown = Secret ? "" : _value;
    // One mark for each character, not each byte, keeps the glyph positions in step with the caret
    // index.
    for (int i = 0; Secret && i < CountCharacters(_value); ++i) {
        shown += SecretMark;
    }
    _valueText->SetText(std::move(shown));
    _placeholderText->GetNode()->SetActive(_value.empty());
}

void TextInput::ShowCaret() {
    const TextLayout& layout = _valueText->Layout();
    // The caret stands at the first glyph at or after its index, or at the end of the layout when
    // none follows.
    const auto next = std::ranges::find_if(layout.glyphs,
                                           [this](const PlacedGlyph& glyph) { return glyph.character >= _caretIndex; });
    _caret->SetAnchoredPosition({next == layout.glyphs.end() ? layout.end.x : next->position.x, 0});
    // Visible for the first half of each period: 1.3 seconds after the restart leaves 0.3 and
    // shows it, 1.7 leaves 0.7 and hides it.
    _caret->GetNode()->SetActive(std::fmod(Time::UnscaledNow() - _blinkStartedAt, BlinkSeconds) < BlinkSeconds / 2);
}

} // namespace Quor
