/*
 * Fills the dialog of lasting effects by cloning a panel for each group, and within it a row for
 * each effect. Rows and panels are only added here, never removed, so `Refresh` expects a fresh
 * clone.
 */
#include "outgame/home/dialogs/constant_skil_dialog.h"

#include "engine/assets/templates.h"
#include "engine/ui/controls/scroll_view.h"
#include "engine/ui/graphics/text.h"

namespace Quor {

REGISTER_COMPONENT(BuffPanelContainer);
REGISTER_COMPONENT(ConstantSkilDialogView);

void BuffPanelContainer::SetBGImage(bool isEnabled) {
    _buffPanelAreaImage->SetEnabled(isEnabled);
}

void BuffPanelContainer::Refresh(const BuffPanel& panel) {
    _limitTime->SetText(panel.LimitTime);
    SetBGImage(!panel.IsSpecial);
    _remainingObject->SetColor(Templates::ThemeValue<Color>(panel.IsSpecial ? "orange" : "blue"));
    // A group without a time text hides the whole plate, not just the text.
    _remainingObject->GetNode()->SetActive(!panel.LimitTime.empty());
    for (const std::string& buff : panel.Buffs) {
        const Ref<Node> row = Clone(_origin, GetNode());
        row->GetComponentInChildren<Text>()->SetText(buff);
        // Switched on explicitly, so the row it is cloned from may stay hidden.
        row->SetActive(true);
    }
}

void ConstantSkilDialogView::SetParameters(Shared<Parameter> param) {
    for (const BuffPanel& panel : param->BuffPanelList) {
        CloneWhileOpen(_orizin, _parent)->Refresh(panel);
    }
    _noSkillText->SetActive(param->BuffPanelList.empty());
    ResetScroll(_scrollRect);
}

} // namespace Quor
