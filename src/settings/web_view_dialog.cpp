/*
 * Runs a web page inside a dialog, from address check to teardown. SetParameters rejects a bad
 * address and sets the title, OnOpen loads the page once the base opening has finished, and
 * closing or hiding destroys the web view. The history buttons are bound in Initialize and follow
 * the web view's state from then on.
 */
#include "settings/web_view_dialog.h"

#include "app/controls/quor_button.h"
#include "app/dialogs/custom_dialog.h"
#include "engine/reactive/streams.h"
#include "engine/ui/graphics/text.h"
#include "framework/assets/remote_asset_utility.h"
#include "masterdata/system_voice.h"
#include "rules/text/text_manager.h"
#include "settings/quor_web_view.h"
#include "sound/selectable_click_sound.h"
#include "sound/sound_manager.h"

namespace Quor {
namespace {

// The sound changes with the state, so a disabled button also stays silent.
void ChageButtonView(Ref<QuorButton> button, bool isOn) {
    button->Interactable = isOn;
    button->ClickSound()->SetSESound(isOn ? SoundDefine::SEType::DialogOpen : SoundDefine::SEType::None);
}

} // namespace

REGISTER_COMPONENT(NewsWebViewDialogView);
REGISTER_COMPONENT(SettingWebViewDialogView);

WebDialogViewBase::WebDialogViewBase() = default;

Stream<> WebDialogViewBase::OnClickClose() const {
    return QuorDialogView::OnClickClose().Merge(OnClickModal());
}

void WebDialogViewBase::Initialize() {
    BindHistoryButton(_goBackButton, &QuorWebView::CanGoBack, &QuorWebView::GoBack);
    BindHistoryButton(_goNextButton, &QuorWebView::CanGoForward, &QuorWebView::GoForward);
}

// The two member pointers let one routine serve both directions: canGo decides whether the button
// is enabled, and go is what a click runs.
void WebDialogViewBase::BindHistoryButton(Ref<QuorButton> button, bool (QuorWebView::*canGo)() const,
                                          void (QuorWebView::*go)()) {
    if (!button) {
        return;
    }
    button->OnClick().Subscribe(this, [this, go] { std::invoke(go, *_webView); });
    // Watches the web view itself and not the clicks, so the button also follows moves made by
    // links inside the page.
    Streams::ValueChanges([this, canGo] { return std::invoke(canGo, *_webView); }).Subscribe(this, [button](bool isOn) {
        ChageButtonView(button, isOn);
    });
}

void WebDialogViewBase::SetParameters(Shared<WebDialogParameterBase> param) {
    // A bare path such as /webview/helps/ja/helps.html throws here, before any page is loaded;
    // that is what ShowPage would pass on if RuntimeUrl were empty.
    if (param->Url.find("://") == std::string::npos) {
        throw std::invalid_argument("not an absolute address: " + param->Url);
    }
    _titleText->SetText(param->Title);
}

Task<> WebDialogViewBase::OnOpen() {
    co_await QuorDialogView::OnOpen();
    _webView->Initialize(_param->Url);
}

Task<> WebDialogViewBase::OnClose() {
    // The page goes before the closing starts, so it is not left on screen while the dialog
    // closes.
    _webView->DestroyWebView();
    return QuorDialogView::OnClose();
}

void WebDialogViewBase::OnHide() {
    // Covers a dialog that is hidden without being closed.
    _webView->DestroyWebView();
}

Task<> NewsWebViewDialogView::OnOpen() {
    co_await WebDialogViewBase::OnOpen();
    // The base has to finish first, so the voice comes when the dialog is open and its page has
    // been requested.
    SoundManager::Instance()->PlaySystemVoice(SystemVoiceConstants::SystemVoiceType::NewsVoice);
}

Task<> SettingWebViewDialogView::ShowPage(std::string_view titleKey, const std::string& path) {
    // Host and path are joined as they are, so one of them has to bring the slash between them.
    return CustomDialog<SettingWebViewDialogView>::Show(Share(SettingWebViewDialogParameter{
        .Title = TextManager::GetUiText(titleKey), .Url = Kestrel::RemoteAssetUtility::RuntimeUrl + path}));
}

} // namespace Quor
