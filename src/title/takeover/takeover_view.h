#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "protocol/local_app_const.h"

#include <functional>

namespace Quor {

class Button;

using LocalAppConst::TakeoverAuthType;

/// The row of one way to take an account over.
class TakeoverObject final : public Component {
public:
    TakeoverObject();

    TakeoverAuthType Route = TakeoverAuthType::Normal;
    Ref<Button> TakeoverButton;
    /// Says that the route is ready for use.
    Ref<Node> TakeoverLinkageImage;
    FIELDS(Route, TakeoverButton, TakeoverLinkageImage)
};

/// What the dialogs on the old and on the new device share: a row for each route that the platform has.
class TakeoverView : public QuorDialogView {
public:
    /// Empty for the route by code.
    static std::string GetPlatformName(TakeoverAuthType type);

protected:
    TakeoverView();

    /// No other route starts, and the dialog cannot be closed, until this has finished.
    virtual Task<> RunRoute(TakeoverAuthType type) = 0;

    void Initialize() override;
    void ShowLinkMarks(const std::function<bool(TakeoverAuthType)>& isLinked);
    /// A game text filled with the provider's name.
    static std::string TextAbout(std::string_view key, TakeoverAuthType type);
    static Task<> OpenTakeOverCommonDialog(std::string title, std::string message);
    /// Empty when the provider's sign-in failed.
    static Task<std::string> SignIn(TakeoverAuthType type);

private:
    Task<> OnClickRoute(TakeoverAuthType type);
    void SetButtonsInteractable(bool isInteractable);

    Ref<Button> _closeButton;
    FIELDS(_closeButton)

    std::vector<Ref<TakeoverObject>> _rows;
};

template <class TParam>
using TakeoverViewBase = WithDialogParameter<TakeoverView, TParam>;

} // namespace Quor
