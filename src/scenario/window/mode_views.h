#pragma once

// The buttons of the story screen.

#include "engine/engine.h"
#include "engine/ui/controls/button.h"
#include "framework/core/view_base.h"

namespace Quor {

/// A view that is little more than its button.
class ModeButtonView : public Kestrel::ViewBase<> {
public:
    Stream<> OnClick() const { return _button->OnClick(); }

protected:
    Ref<Button> _button;
    FIELDS(_button)
};

using ScreenTouchView = ModeButtonView;
using SkipView = ModeButtonView;
using LogModeView = ModeButtonView;
using SettingView = ModeButtonView;
using DisplayModeView = ModeButtonView;

/// The button that switches auto mode, with a look for each state.
class AutoModeView final : public ModeButtonView {
public:
    void ChangeImage(bool isAuto);

private:
    /// Off, then on.
    std::vector<Ref<Node>> _images;
    FIELDS(_images)
};

/// A button that folds a menu out and in.
class MenuView final : public ModeButtonView {
public:
    void Initialize();
    void ShowMenu() { SetShown(true); }
    void HideMenu() { SetShown(false); }
    /// These switch the button along with the menu.
    void EnableMenu() { SetAvailable(true); }
    void DisableMenu() { SetAvailable(false); }

private:
    void SetShown(bool isShow);
    void SetAvailable(bool isAvailable);

    Ref<Node> _menuRoot;
    FIELDS(_menuRoot)

    bool _isShow = false;
};

/// What can be hidden to look at the picture.
class DisplayRootView final : public Kestrel::ViewBase<> {
public:
    void Show() { SetShown(true); }
    void Hide() { SetShown(false); }
    bool IsShow() const { return _isShow; }

private:
    void SetShown(bool isShow);

    std::vector<Ref<Node>> _displayList;
    FIELDS(_displayList)

    bool _isShow = true;
};

} // namespace Quor
