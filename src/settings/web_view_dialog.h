#pragma once

#include "app/dialogs/quor_dialog_view.h"

namespace Quor {

class QuorButton;
class QuorWebView;
class Text;

struct WebDialogParameterBase : DialogParameterBase {
    std::string Title;
    /// Absolute; the dialog does not open with any other.
    std::string Url;
};

using NewsWebViewDialogParameter = WebDialogParameterBase;
using SettingWebViewDialogParameter = WebDialogParameterBase;

/// One web page under a title, with buttons for its history where the template has them.
class WebDialogViewBase : public QuorDialogViewBase<WebDialogParameterBase> {
public:
    /// The close button, the backdrop or the back key.
    Stream<> OnClickClose() const;

protected:
    WebDialogViewBase();

    Task<> OnOpen() override;

private:
    void Initialize() override;
    void SetParameters(Shared<WebDialogParameterBase> param) override;
    Task<> OnClose() override;
    void OnHide() override;
    void BindHistoryButton(Ref<QuorButton> button, bool (QuorWebView::*canGo)() const, void (QuorWebView::*go)());

    Ref<Text> _titleText;
    Ref<QuorWebView> _webView;
    OptionalRef<QuorButton> _goBackButton;
    OptionalRef<QuorButton> _goNextButton;
    FIELDS(_titleText, _webView, _goBackButton, _goNextButton)
};

/// Shows the news pages.
class NewsWebViewDialogView final : public WebDialogViewBase {
public:
    static constexpr std::string_view PrefabPath = "ui/web/news_web_view_dialog";

private:
    Task<> OnOpen() override;
};

/// Shows the legal and help pages.
class SettingWebViewDialogView final : public WebDialogViewBase {
public:
    static constexpr std::string_view PrefabPath = "ui/web/setting_web_view_dialog";

    /// Shows a page of the asset host under an interface text, until it is closed.
    static Task<> ShowPage(std::string_view titleKey, const std::string& path);
};

} // namespace Quor
