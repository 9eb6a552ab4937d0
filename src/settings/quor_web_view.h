#pragma once

#include "engine/engine.h"

namespace Quor {

class WebView;
struct PageMessage;

/// The first word of a page's message, spelled as pages write it.
enum class PageMessageScheme { None, scene, http, https };

/// Shows a web page in its node's rectangle, and does what the page's messages ask.
class QuorWebView final : public Component {
public:
    /// Makes a new web view. It stays empty unless the address begins with "http".
    void Initialize(const std::string& url);
    void DestroyWebView();

    /// False while there is no web view.
    bool CanGoBack() const;
    bool CanGoForward() const;
    void GoBack();
    void GoForward();

    static std::string CreateCacheBustingUrl(const std::string& url);
    static bool IsLegalMessage(std::string_view message);
    /// Changes the scene or opens the browser. Throws for a legal message that names no scheme or no scene.
    static void RunPageMessage(const std::string& message);

    /// The address of a page that has loaded, and the complaint about one that has not.
    Subject<std::string> CallOnLoad;
    Subject<std::string> CallOnError;

private:
    void Receive(const PageMessage& message) const;
    static void OpenScene(const std::string& message);

    /// Where the first page came from. It may have been redirected there.
    std::optional<std::string> _origin;
    Ref<WebView> _webViewComponent;
};

} // namespace Quor
