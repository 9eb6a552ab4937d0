/*
 * Moves a dialog view from closed through opening, open and closing back to closed. The state
 * changes before each animation is awaited, so a second call meanwhile throws. Hiding can cut in
 * at any point, and an opening or closing that finds the state changed leaves it as it is.
 */
#include "app/dialogs/custom_dialog_view.h"

#include "base/format.h"
#include "engine/ui/canvas.h"

#include <stdexcept>

namespace Quor {

Ref<Canvas> CustomDialogView::RootCanvas() const {
    return GetComponent<Canvas>();
}

void CustomDialogView::PrepareOpening() {
    RequireState(DialogState::Close);
    if (!IsInitialized) {
        Initialize();
        IsInitialized = true;
    }
}

Task<> CustomDialogView::Open() {
    RequireState(DialogState::Close);
    GetNode()->SetActive(true);
    _state = DialogState::OpenAnimation;
    co_await OnOpen();
    if (_state == DialogState::OpenAnimation) { // Unless it was hidden meanwhile.
        _state = DialogState::Open;
    }
}

Task<> CustomDialogView::Close() {
    RequireState(DialogState::Open);
    _state = DialogState::CloseAnimation;
    co_await OnClose();
    if (_state == DialogState::CloseAnimation) {
        Hide();
    }
}

void CustomDialogView::Hide() {
    // The state is swapped first, so `OnHide` sees the view as closed, and hiding a closed view
    // does not run it again.
    if (std::exchange(_state, DialogState::Close) != DialogState::Close) {
        OnHide();
    }
    EndOpening();
    GetNode()->SetActive(false);
}

void CustomDialogView::EndOpening() {
    _whileOpen.Clear();
    // The member is emptied before the loop, which walks a list of its own. A node may already be
    // gone, hence the check.
    for (const Ref<Node>& node : std::exchange(_nodesWhileOpen, {})) {
        if (node) {
            node->SetActive(false); // The view may open again within this frame.
            node->Destroy();
        }
    }
}

void CustomDialogView::RequireState(DialogState state) const {
    if (_state != state) {
        throw std::logic_error(
            Format("{0}以外のStateでメソッドが呼び出されました。 state = {1}", EnumName(state), EnumName(_state)));
    }
}

} // namespace Quor
