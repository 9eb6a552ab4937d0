#pragma once

#include "engine/engine.h"

namespace Quor {

class Box;
class Button;
class Image;
class ScrollView;
class Text;
struct BoxPaint;
class Sprite;

namespace Web {
struct Link;
struct PageLayout;
struct TextRun;
} // namespace Web

/// What a page tells the game through a marked link.
struct PageMessage {
    std::string Text;
    /// The address that the page came from.
    std::string Sender;
};

/// A small browser that fills its parent: pages, scrolling, links and history. A page becomes interface nodes.
class WebView final : public Component {
public:
    static constexpr std::string_view PrefabPath = "ui/web/web_view";

    /// Forgets the pages ahead of the present one.
    void LoadURL(std::string url);
    bool CanGoBack() const { return _visit > 0; }
    bool CanGoForward() const { return _visit + 1 < std::ssize(_history); }
    void GoBack();
    void GoForward();

    Subject<PageMessage> OnMessage;
    /// The page's address.
    Subject<std::string> OnLoaded;
    Subject<std::string> OnError;

private:
    struct Visit {
        std::string Url;
        Vector2 ScrollOffset;
    };

    Task<> GoTo(int visit);
    /// Empty when the page is too much to be shown.
    static Task<std::optional<Web::PageLayout>> FetchFilesAndLayOut(std::string html, std::string pageUrl,
                                                                    Vector2 viewSize);
    void ShowPage(const Web::PageLayout& layout);
    Ref<Component> Make(const BoxPaint& paint);
    Ref<Component> Make(const Web::TextRun& run);
    Ref<Component> Make(const Shared<Sprite>& picture);
    Ref<Component> Make(const Web::Link& link);
    void Follow(const Web::Link& link);

    Ref<ScrollView> _scroll;
    Ref<Node> _page;
    Ref<Node> _loadingNotice;
    Ref<Node> _errorNotice;
    Ref<Text> _errorText;
    Ref<Box> _boxOrigin;
    Ref<Text> _textOrigin;
    Ref<Text> _italicOrigin;
    Ref<Image> _pictureOrigin;
    Ref<Button> _linkOrigin;
    FIELDS(_scroll, _page, _loadingNotice, _errorNotice, _errorText, _boxOrigin, _textOrigin, _italicOrigin,
           _pictureOrigin, _linkOrigin)

    std::vector<Visit> _history;
    int _visit = -1;
    /// Counts the loads, so that one which a later one has overtaken shows nothing.
    int _latestLoad = 0;
    std::string _pageUrl;
};

} // namespace Quor
