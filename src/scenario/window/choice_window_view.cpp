/*
 * Fills a fixed set of buttons with a script's answers and passes on the label of the one that is
 * clicked. Initialize subscribes to the buttons once, and SetChoice then only changes what they
 * hold.
 */
#include "scenario/window/choice_window_view.h"

#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/text.h"

namespace Quor {

REGISTER_COMPONENT(ChoiceView);
REGISTER_COMPONENT(ChoiceWindowView);

void ChoiceView::SetChoiceParam(const ChoiceParam& param) {
    _choiceText->SetText(param.Text);
    _labelName = param.Label;
}

void ChoiceView::Show() {
    _choiceButton->GetNode()->SetActive(true);
}

void ChoiceView::Hide() {
    _choiceButton->GetNode()->SetActive(false);
}

Stream<std::string> ChoiceView::ChoiceClickeObservable() {
    // The label is read at the click, not at the subscription, so a button that was filled again
    // sends its newest label.
    return _choiceButton->OnClick().Map([self = Ref<ChoiceView>(this)] { return self->_labelName; });
}

void ChoiceWindowView::Initialize() {
    Hide();
    for (const Ref<ChoiceView>& choice : _choiceViews) {
        choice->ChoiceClickeObservable().Subscribe(this, [this](const std::string& label) {
            _choiceClickeSubject.Send(label);
            Hide();
        });
    }
}

void ChoiceWindowView::SetChoice(const std::vector<ChoiceParam>& choices) {
    // Clears what a longer list left behind: after three answers, a list of two keeps the third
    // button hidden.
    Hide();
    for (std::size_t i = 0; i < choices.size(); ++i) {
        _choiceViews.at(i)->SetChoiceParam(choices[i]);
        _choiceViews[i]->Show();
    }
    _fillGrayImage->SetActive(true);
}

void ChoiceWindowView::Hide() {
    for (const Ref<ChoiceView>& choice : _choiceViews) {
        choice->Hide();
    }
    _fillGrayImage->SetActive(false);
}

} // namespace Quor
