/*
 * Keeps a chosen index with its caption, and builds the list of options afresh each time it opens.
 * Open clones one row per option, and Close destroys them again. A click on a row closes the list
 * and then goes through SetIndex, while a click on the backdrop just closes it.
 */
#include "engine/ui/controls/dropdown.h"

#include "engine/ui/controls/button.h"
#include "engine/ui/controls/current_value.h"
#include "engine/ui/controls/pointer_trigger.h"
#include "engine/ui/graphics/text.h"

namespace Quor {

REGISTER_COMPONENT(Dropdown);

void Dropdown::OnCreate() {
    SetIndexSilently(_index);
    _optionBackdrop->Clicked.Subscribe(this, [this] { Close(); });
}

void Dropdown::OnDisable() {
    Selectable::OnDisable();
    Close();
}

void Dropdown::SetOptions(std::vector<std::string> options) {
    Close();
    _options = std::move(options);
    SetIndexSilently(_index);
}

void Dropdown::SetIndex(int index) {
    const int before = _index;
    SetIndexSilently(index);
    // The comparison follows the clamping: with three options and index 2, asking for 9 gives 2
    // again and sends nothing.
    if (_index != before) {
        _changed.Send(Index());
    }
}

void Dropdown::SetIndexSilently(int index) {
    // Without the empty case the upper bound would be -1, below the lower one.
    _index = _options.empty() ? 0 : Clamp(index, 0, static_cast<int>(_options.size()) - 1);
    _captionText->SetText(_options.empty() ? "" : _options.at(_index));
}

Stream<int> Dropdown::Value() const {
    return WithCurrentValue(OnValueChanged(), this, &Dropdown::Index);
}

void Dropdown::OnPointerClick(PointerEvent& event) {
    // The list's active switch tells whether it is open. A second Open would add every row twice.
    if (CanInteract() && !_optionList->IsActiveSelf() && !_options.empty()) {
        Open();
    }
}

void Dropdown::Open() {
    for (int index = 0; index < static_cast<int>(_options.size()); ++index) {
        AddRow(index);
    }
    _optionList->SetActive(true);
}

void Dropdown::AddRow(int index) {
    const Ref<Button> row = Clone(_optionOrigin, _optionOrigin->GetNode()->Parent());
    row->GetNode()->Name = "option" + std::to_string(index);
    row->GetNode()->SetActive(true);
    const Ref<Text> label = row->GetComponentInChildren<Text>(Inactive::Include);
    label->SetText(_options.at(index));
    label->SetBold(index == _index);
    row->OnClick().Subscribe(this, [this, index] {
        Close();
        SetIndex(index);
    });
    _rows.push_back(row->GetNode());
}

void Dropdown::Close() {
    _optionList->SetActive(false);
    // The rows are taken out of the field first, so closing again finds none to destroy.
    for (const Ref<Node>& row : std::exchange(_rows, {})) {
        row->Destroy();
    }
}

} // namespace Quor
