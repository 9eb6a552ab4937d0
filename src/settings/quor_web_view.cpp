/*
 * Shows a page in a newly cloned web view, passes on its load and error events and carries out the
 * requests that the page sends as messages. The first page to load fixes the origin, and messages
 * from another origin are dropped. What remains is checked for its shape and split into scheme and
 * target, which end in a scene change or an opened address.
 */
#include "settings/quor_web_view.h"

#include "app/game_manager.h"
#include "base/date_time.h"
#include "base/enum_names.h"
#include "base/format.h"
#include "base/text.h"
#include "engine/assets/templates.h"
#include "framework/utility/utils.h"
#include "platform/http/address.h"
#include "platform/web/web_view.h"

namespace Quor {
namespace {

constexpr std::string_view SchemeEnd = "://";

bool IsAsciiLetter(char letter) {
    return (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z');
}

template <class Enum>
Enum ParseExactly(const std::string& name, std::string_view enumeration) {
    const auto value = ParseEnum<Enum>(name);
    // The name is compared again so that only the exact spelling passes, whatever else ParseEnum
    // accepts.
    if (!value || EnumName(*value) != name) {
        throw std::invalid_argument(Format("'{0}' is not a member of the {1} enumeration.", name, enumeration));
    }
    return *value;
}

} // namespace

REGISTER_COMPONENT(QuorWebView);

void QuorWebView::Initialize(const std::string& url) {
    DestroyWebView();
    // The origin belongs to the old page, so the next page to load must set it anew.
    _origin.reset();
    _webViewComponent = Clone(Templates::Load<WebView>(WebView::PrefabPath), GetNode());
    if (url.starts_with("http")) {
        // The subscriptions come before LoadURL, so that no event of the load is missed. The test
        // above lets "https" through as well.
        _webViewComponent->OnMessage.Subscribe(this, [this](const PageMessage& message) { Receive(message); });
        _webViewComponent->OnLoaded.Subscribe(this, [this](const std::string& page) {
            // Later pages do not change it. After a link to another site the first origin still
            // stands, and that site's messages are ignored.
            _origin = _origin ? _origin : Http::OriginOf(page);
            CallOnLoad.Send(page);
        });
        _webViewComponent->OnError.Subscribe(this, [this](const std::string& error) { CallOnError.Send(error); });
        _webViewComponent->LoadURL(CreateCacheBustingUrl(url));
    }
}

void QuorWebView::DestroyWebView() {
    if (const Ref<WebView> webView = std::exchange(_webViewComponent, nullptr)) {
        webView->GetNode()->Destroy();
    }
}

bool QuorWebView::CanGoBack() const {
    return _webViewComponent && _webViewComponent->CanGoBack();
}

bool QuorWebView::CanGoForward() const {
    return _webViewComponent && _webViewComponent->CanGoForward();
}

void QuorWebView::GoBack() {
    // Needs a web view, unlike CanGoBack, so ask that first. The same holds for GoForward.
    _webViewComponent->GoBack();
}

void QuorWebView::GoForward() {
    _webViewComponent->GoForward();
}

std::string QuorWebView::CreateCacheBustingUrl(const std::string& url) {
    // The time, to the millisecond, makes the address differ from earlier ones. "news" becomes
    // "news?v=" and the time, and "news?id=3" becomes "news?id=3&v=" and the time.
    const double seconds = (DateTime::UtcNow() - DateTime::UnixEpoch()).TotalSeconds();
    const char* parameter = url.find('?') == std::string::npos ? "?v=" : "&v=";
    return Replace(url, " ", "%20") + parameter + ToText(seconds, "0.###");
}

/// Links may lead to other sites, which must not steer the game.
void QuorWebView::Receive(const PageMessage& message) const {
    // Until a first page has loaded there is no origin, and every message is dropped.
    if (_origin && _origin == Http::OriginOf(message.Sender)) {
        RunPageMessage(message.Text);
    }
}

bool QuorWebView::IsLegalMessage(std::string_view message) {
    for (auto at = message.find(SchemeEnd, 1); at != std::string_view::npos; at = message.find(SchemeEnd, at + 1)) {
        const std::string_view rest = message.substr(at + SchemeEnd.size());
        if (IsAsciiLetter(message[at - 1]) && !rest.empty() && IsAsciiLetter(rest.front())) {
            return true;
        }
    }
    return false;
}

void QuorWebView::RunPageMessage(const std::string& message) {
    if (!IsLegalMessage(message)) {
        return;
    }
    // The legal check accepts a separator further along in the text, so what stands before the
    // first colon may still be no known scheme, and then ParseExactly throws.
    const std::string scheme = message.substr(0, message.find(':'));
    switch (ParseExactly<PageMessageScheme>(scheme, "PageMessageScheme")) {
    case PageMessageScheme::scene:
        OpenScene(message);
        break;
    case PageMessageScheme::http:
    case PageMessageScheme::https:
        Utils::OpenURL(message);
        break;
    // Reached by a message that begins with "None:", since that is a member's name too.
    case PageMessageScheme::None:
        throw std::logic_error(Format("Unknown case: scheme is {0}", scheme));
    }
}

void QuorWebView::OpenScene(const std::string& message) {
    constexpr int ScenePart = 2;
    const std::string name(Split(message, '/').at(ScenePart));
    GameManager::ChangeScene(ParseExactly<SceneName>(name, "GameSceneName"));
}

} // namespace Quor
