/*
 * Switches the optional parts that item and equipment icons share. A template may lack any of
 * them, so the helpers test for the part first and do nothing without it.
 */
#include "widgets/icons/marked_icon_view.h"

#include "engine/ui/graphics/text.h"
#include "rules/text/text_manager.h"
#include "widgets/icons/element_icon_view.h"

namespace Quor {

MarkedIconView::MarkedIconView() = default;

bool MarkedIconView::SetMark(Ref<Node> mark, bool isActive) {
    // A state that is already set counts as no change, so callers can tie follow-up work to a real
    // switch.
    if (!mark || mark->IsActiveSelf() == isActive) {
        return false;
    }
    mark->SetActive(isActive);
    return true;
}

void MarkedIconView::HideMarks() {
    SetMark(_checkIcon, false);
    SetMark(_lockIcon, false);
    SetMark(_canSynthesisIcon, false);
}

void MarkedIconView::ShowElement(Attribute attribute) {
    if (!_elementIconView) {
        return;
    }
    _elementIconView->GetNode()->SetActive(attribute.has_value());
    if (attribute) {
        _elementIconView->Refresh(*attribute);
    }
}

void MarkedIconView::ShowName(const std::string& key) {
    if (_nameText) {
        _nameText->SetText(TextManager::Get(key));
        _nameText->GetNode()->SetActive(true);
    }
}

} // namespace Quor
