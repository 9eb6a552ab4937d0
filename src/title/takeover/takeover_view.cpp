/*
 * Gives the dialogs that list account routes their common behaviour. Initialize collects the rows,
 * hides those that do not belong to the platform and ties each button to its route. A press goes
 * through OnClickRoute, which locks the buttons, awaits the derived class's RunRoute and unlocks
 * them again. The static helpers supply those dialogs with texts, messages and the sign-in.
 */
#include "title/takeover/takeover_view.h"

#include "app/dialogs/common_dialog.h"
#include "app/services/auth_manager.h"
#include "base/scope_guard.h"
#include "engine/ui/controls/button.h"
#include "framework/utility/utility.h"
#include "rules/text/text_manager.h"

namespace Quor {
namespace {

bool IsOnThisPlatform(TakeoverAuthType type) {
    constexpr bool IsIos = Utility::GetPlatformId() == LocalAppConst::IosPlatformId;
    switch (type) {
    case TakeoverAuthType::GooglePlay:
        return !IsIos;
    case TakeoverAuthType::SignInWithApple:
    case TakeoverAuthType::GameCenter:
        return IsIos;
    // Routes without a case, such as Line and the code, are shown on every platform. A new route
    // that is tied to one platform needs a case above.
    default:
        return true;
    }
}

} // namespace

REGISTER_COMPONENT(TakeoverObject);

TakeoverObject::TakeoverObject() = default;

TakeoverView::TakeoverView() = default;

std::string TakeoverView::GetPlatformName(TakeoverAuthType type) {
    switch (type) {
    case TakeoverAuthType::Line:
        return LocalAppConst::LineText;
    case TakeoverAuthType::GooglePlay:
        return LocalAppConst::GooglePlayText;
    case TakeoverAuthType::SignInWithApple:
        return LocalAppConst::SignInWithAppleText;
    case TakeoverAuthType::GameCenter:
        return LocalAppConst::GameCenterText;
    default:
        return {};
    }
}

void TakeoverView::Initialize() {
    // Rows that are switched off must be found too, or the loop could not switch them on.
    _rows = GetComponentsInChildren<TakeoverObject>(Inactive::Include);
    for (const Ref<TakeoverObject>& row : _rows) {
        row->GetNode()->SetActive(IsOnThisPlatform(row->Route));
        // The route is copied when subscribing, so changing the row's Route later would not change
        // what its button starts.
        row->TakeoverButton->OnClick().Subscribe(this, [this, type = row->Route] { OnClickRoute(type); });
    }
}

Task<> TakeoverView::OnClickRoute(TakeoverAuthType type) {
    // Happens before the first wait, so a second press cannot start another route alongside this
    // one.
    SetButtonsInteractable(false);
    // The guard also runs when RunRoute throws. The dialog may have been destroyed during the
    // wait, in which case its buttons are left alone.
    const ScopeGuard restore([this] {
        if (!IsDestroyed()) {
            SetButtonsInteractable(true);
        }
    });
    co_await RunRoute(type);
}

void TakeoverView::SetButtonsInteractable(bool isInteractable) {
    _closeButton->Interactable = isInteractable;
    for (const Ref<TakeoverObject>& row : _rows) {
        row->TakeoverButton->Interactable = isInteractable;
    }
}

void TakeoverView::ShowLinkMarks(const std::function<bool(TakeoverAuthType)>& isLinked) {
    // Hidden rows are asked about as well, so the predicate has to cope with routes of the other
    // platform.
    for (const Ref<TakeoverObject>& row : _rows) {
        row->TakeoverLinkageImage->SetActive(isLinked(row->Route));
    }
}

std::string TakeoverView::TextAbout(std::string_view key, TakeoverAuthType type) {
    // Two lookups: the route gives a name constant, whose fixed text is then put into the text
    // found under the key.
    return TextManager::Format(key, TextManager::GetFixedText(GetPlatformName(type)));
}

Task<> TakeoverView::OpenTakeOverCommonDialog(std::string title, std::string message) {
    return CommonDialog::Ask(
        Share(CommonDialogParameter{.Title = std::move(title),
                                    .Message = std::move(message),
                                    .PositiveButtonText = TextManager::GetUiText("OKButtonText")}));
}

Task<std::string> TakeoverView::SignIn(TakeoverAuthType type) {
    return AuthManager::Instance()->GetAuthenticationIdToken(type);
}

} // namespace Quor
