#include "base/scope_guard.h"
#include "platform/http/address.h"
#include "platform/services/links.h"
#include "platform/services/reachability.h"
#include "platform/web/page_layout.h"
#include "platform/web/web_view.h"
#include "settings/news_board.h"
#include "settings/quor_web_view.h"
#include "tests/support/game_test.h"

namespace Quor {
namespace {

using WebViewTest = GameTest;

TEST_F(WebViewTest, AddsTheTimeToAnAddress) {
    EXPECT_TRUE(QuorWebView::CreateCacheBustingUrl("http://a/path?x=1 y").starts_with("http://a/path?x=1%20y&v=1"));
    EXPECT_TRUE(QuorWebView::CreateCacheBustingUrl("http://a/path").starts_with("http://a/path?v=1"));
}

TEST_F(WebViewTest, IgnoresWhatIsNoMessageAndRefusesUnknownNames) {
    for (const char* message : {"", "ua=Browser/1.0", "://x", "https://", "https://1"}) {
        EXPECT_FALSE(QuorWebView::IsLegalMessage(message)) << message;
    }
    for (const char* message : {"scene://home", "Scene://Home", "None://x", "mailto://x", "open:https://a"}) {
        EXPECT_THROW(QuorWebView::RunPageMessage(message), std::logic_error) << message;
    }
}

TEST_F(WebViewTest, ObeysOnlyPagesOfTheSiteThatWasOpened) {
    const auto area = Node::Create()->AddComponent<QuorWebView>();
    area->Initialize("http://127.0.0.1:2/news.html");
    const Ref<WebView> view = area->GetComponentsInChildren<WebView>().at(0);
    view->OnLoaded.Send("http://127.0.0.1:1/news.html"); // After a redirect.
    view->OnMessage.Send({"https://own.example", "http://127.0.0.1:1/news/2.html"});
    for (const char* stranger : {"http://127.0.0.1:2/", "https://127.0.0.1:1/", "http://127.0.0.1:1@other/", ""}) {
        view->OnMessage.Send({"https://stranger.example", stranger});
    }
    EXPECT_EQ(Links::LastOpened(), "https://own.example");
}

TEST_F(WebViewTest, WithoutANetworkTheNewsStayUnread) {
    Reachability::IsReachable = false;
    const ScopeGuard reconnect([] { Reachability::IsReachable = true; });
    const auto board = New<NewsBoard>("/news.html", "news_dialog_title_text");
    const Task<> showing = board->ShowNewsDialog();
    Loop::RunSeconds(1);
    EXPECT_EQ(TextOf("errorTitleText"), TextManager::Get("timeout_dialog_title_text"));
    EXPECT_FALSE(Inspection::Find("news_web_view_dialog"));
    Tap("neutralButton");
    RunUntilDone(showing);
}

TEST_F(WebViewTest, LinksLeadOnlyToWebAddresses) {
    EXPECT_EQ(Http::Resolve("http://a/b/c/d.html?v=1", "../e.css"), "http://a/b/e.css");
    EXPECT_EQ(Http::Resolve("http://a/b", "file:///etc/passwd"), std::nullopt);
}

TEST_F(WebViewTest, ALinkThatWrapsCanBeTappedOnEachOfItsLines) {
    const auto layout = Web::LayOutPage({.Html = "<p>Some</p><p><a href=x>words that need two lines</a>"}, {240, 400});
    std::vector<Rect> lines;
    std::vector<Rect> links;
    for (const Web::PageItem& item : layout.Items) {
        if (std::holds_alternative<Web::TextRun>(item.Content)) {
            lines.push_back(item.Area);
        } else if (std::holds_alternative<Web::Link>(item.Content)) {
            links.push_back(item.Area);
        }
    }
    ASSERT_EQ(lines.size(), 3U);
    ASSERT_EQ(links.size(), 2U);
    EXPECT_TRUE(links[0].Contains(lines[1].Center()));
    EXPECT_TRUE(links[1].Contains(lines[2].Center()));
}

TEST_F(WebViewTest, SurvivesBrokenPages) {
    for (const char* html : {"", "<", "\xff\xfe<table><td><a href>", "<link rel=stylesheet href=loop><img>",
                             "<html style='display: table-cell !important'>"}) {
        EXPECT_GE(Web::LayOutPage({.Html = html, .StyleSheets = {{"loop", "@import url(loop);"}}}, {240, 400}).Height,
                  400);
    }
}

} // namespace
} // namespace Quor
