/*
 * Types a line by raising the number of visible characters in a text that is already set whole.
 * SetMessageText starts the ShowMessage loop, which steps and waits until the count reaches the
 * end, and then reports completion.
 */
#include "scenario/window/message_view.h"

#include "base/text.h"
#include "engine/ui/graphics/text.h"

namespace Quor {

REGISTER_COMPONENT(MessageView);

void MessageView::Initialize() {
    _typing.Cancel();
    ClearMessageText();
}

Task<> MessageView::SetMessageText(const std::string& text) {
    _text = ToUtf16(text);
    // Below zero even an empty text counts as incomplete, so the loop runs once and replaces the
    // old line.
    _currentCount = -1;
    return ShowMessage(_typing.Renew());
}

Task<> MessageView::ShowMessage(CancellationToken token) {
    while (!IsDisplayComplete()) {
        TypeNext();
        if (_waitTime > 0) {
            co_await Delay(_waitTime, token);
        } else {
            Skip();
        }
    }
    _completeSubject.Send();
}

void MessageView::TypeNext() {
    ++_currentCount;
    // Loops because tags can follow each other. In "<b>Hi" the first step moves from -1 to 0 and
    // on to 3, past the tag; the next reaches 4 and shows "H". An unclosed tag runs to the end.
    while (!IsDisplayComplete() && _text[_currentCount] == u'<') {
        const std::size_t tagEnd = _text.find(u'>', _currentCount);
        _currentCount = static_cast<int>(tagEnd == std::u16string::npos ? _text.size() : tagEnd + 1);
    }
    ShowTyped();
}

void MessageView::Skip() {
    if (!_text.empty() && !IsDisplayComplete()) {
        _currentCount = static_cast<int>(_text.size());
        ShowTyped();
    }
}

void MessageView::ShowTyped() {
    const std::string text = ToUtf8(_text);
    const std::string typed = StripTags(Utf16Substring(text, 0, _currentCount));
    // The whole text is laid out from the start, so that no word jumps to the next line while it is typed.
    _messageText->SetText(text);
    _messageText->VisibleCharacters = static_cast<int>(ToUtf16(typed).size());
}

void MessageView::ClearMessageText() {
    _text.clear();
    _messageText->SetText({});
}

} // namespace Quor
