#pragma once

#include "engine/engine.h"
#include "framework/core/view_base.h"

namespace Quor {

class Button;
class Text;

struct ChoiceParam {
    std::string Text;
    /// Where the script goes on.
    std::string Label;
};

/// One answer's button.
class ChoiceView final : public Kestrel::ViewBase<> {
public:
    void SetChoiceParam(const ChoiceParam& param);
    void Show();
    void Hide();
    /// The label.
    Stream<std::string> ChoiceClickeObservable();

private:
    Ref<Button> _choiceButton;
    Ref<Text> _choiceText;
    FIELDS(_choiceButton, _choiceText)

    std::string _labelName;
};

/// Offers answers over a dimmed screen, and hides itself once one is chosen.
class ChoiceWindowView final : public Kestrel::ViewBase<> {
public:
    void Initialize();
    /// Throws for more answers than it has buttons.
    void SetChoice(const std::vector<ChoiceParam>& choices);
    void Hide();
    /// The chosen label.
    Stream<std::string> ChoiceClickeObservable() const { return _choiceClickeSubject; }

private:
    std::vector<Ref<ChoiceView>> _choiceViews;
    Ref<Node> _fillGrayImage;
    FIELDS(_choiceViews, _fillGrayImage)

    Subject<std::string> _choiceClickeSubject;
};

} // namespace Quor
