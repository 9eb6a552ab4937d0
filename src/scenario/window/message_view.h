#pragma once

#include "engine/engine.h"
#include "framework/core/view_base.h"
#include "scenario/script/adv_const.h"

namespace Quor {

class Text;

/// Types a line out. A rich-text tag appears whole.
class MessageView final : public Kestrel::ViewBase<> {
public:
    /// Takes over from a line that is still being typed.
    Task<> SetMessageText(const std::string& text);
    /// Also stops the typing, without reporting its end.
    void Initialize();
    void ClearMessageText();
    void SetWaitTime(float waitTime) { _waitTime = waitTime; }
    /// Shows the rest at once.
    void Skip();

    bool IsDisplayComplete() const { return _currentCount >= std::ssize(_text); }
    Stream<> CompleteMessageAsObservable() const { return _completeSubject; }

private:
    Task<> ShowMessage(CancellationToken token);
    void TypeNext();
    void ShowTyped();

    Ref<Text> _messageText;
    /// Seconds after each character.
    float _waitTime = AdvConst::MessageShowSpeed;
    FIELDS(_messageText, _waitTime)

    std::u16string _text;
    int _currentCount = -1;
    CancellationSource _typing;
    Subject<> _completeSubject;
};

} // namespace Quor
