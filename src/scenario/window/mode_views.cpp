/*
 * Switches parts of the story screen by turning their nodes on and off. The menu and the display
 * root also remember their state.
 */
#include "scenario/window/mode_views.h"

namespace Quor {

REGISTER_COMPONENT(ModeButtonView);
REGISTER_COMPONENT(AutoModeView);
REGISTER_COMPONENT(MenuView);
REGISTER_COMPONENT(DisplayRootView);

void AutoModeView::ChangeImage(bool isAuto) {
    _images.at(0)->SetActive(!isAuto);
    _images.at(1)->SetActive(isAuto);
}

void MenuView::Initialize() {
    // Each click asks for the opposite of the remembered state, so after the HideMenu below the
    // first one opens the menu.
    OnClick().Subscribe(this, [this] { SetShown(!_isShow); });
    HideMenu();
}

void MenuView::SetShown(bool isShow) {
    _isShow = isShow;
    _menuRoot->SetActive(isShow);
}

void MenuView::SetAvailable(bool isAvailable) {
    _button->GetNode()->SetActive(isAvailable);
    _menuRoot->SetActive(isAvailable);
}

void DisplayRootView::SetShown(bool isShow) {
    _isShow = isShow;
    for (const Ref<Node>& node : _displayList) {
        node->SetActive(isShow);
    }
}

} // namespace Quor
