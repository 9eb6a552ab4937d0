/*
 * Runs the cycle of a dialog view: `Open` takes the parameter and the callback, a click goes to
 * that callback or closes the view, and `Close` drops the callback. `IsAnimating` is set before
 * `PlayOpen` or `PlayClose` runs. The versions here merely switch the canvas's node and clear the
 * flag at once, while an override may hold it longer.
 */
#include "framework/dialogs/dialog_view.h"

#include "engine/ui/canvas.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/text.h"

namespace Quor::Kestrel {

REGISTER_COMPONENT(DialogButton);
REGISTER_COMPONENT(DialogView);

DialogViewBase<>::DialogViewBase() = default;

void DialogViewBase<>::OnCreate() {
    ViewBase::OnCreate();
    // Inactive children count too, so a button that is hidden now still reports once it is shown.
    for (const Ref<DialogButton>& button : GetComponentsInChildren<DialogButton>(Inactive::Include)) {
        button->GetComponent<Button>()->OnClick().Subscribe(this, [this, button] { OnClickDialogButton(button); });
    }
}

void DialogViewBase<>::Open(Shared<DialogParameterBase> parameter, DialogCallback onClick) {
    if (IsAnimating) {
        return;
    }
    // The view is filled before `PlayOpen` shows it, so that the previous texts do not appear.
    TakeParameter(std::move(parameter));
    _onClickCallback = std::move(onClick);
    IsAnimating = true;
    PlayOpen();
}

void DialogViewBase<>::Close() {
    if (IsAnimating) {
        return;
    }
    IsAnimating = true;
    PlayClose();
    _onClickCallback = nullptr;
}

void DialogViewBase<>::OnClickDialogButton(Ref<DialogButton> button) {
    if (IsAnimating) {
        return;
    }
    // A copy, because the callback may close the view.
    if (const DialogCallback onClick = _onClickCallback) {
        onClick(button);
    } else {
        Close();
    }
}

void DialogViewBase<>::PlayOpen() {
    _canvas->GetNode()->SetActive(true);
    IsAnimating = false;
}

void DialogViewBase<>::PlayClose() {
    _canvas->GetNode()->SetActive(false);
    IsAnimating = false;
}

DialogView::DialogView() = default;

void DialogView::SetParameters(Shared<DialogParameter> parameter) {
    // Both texts are optional in the prefab, and without a parameter they keep what they showed
    // before.
    if (parameter && _body) {
        _body->SetText(parameter->Body);
    }
    if (parameter && _title) {
        _title->SetText(parameter->Title);
    }
}

} // namespace Quor::Kestrel
