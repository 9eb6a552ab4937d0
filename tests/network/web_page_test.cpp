/*
 * Loads pages from a ScriptedServer into a WebView and compares what the player gets to read. Both
 * events of the view write _outcome, and Load runs the game until one of them has. The last test
 * needs no page: it checks that a lock is not kept by work that TryInCopy runs.
 */
#include "engine/assets/templates.h"
#include "engine/render/pictures/bitmap.h"
#include "platform/web/trial.h"
#include "platform/web/web_view.h"
#include "tests/network/scripted_server.h"
#include "tests/support/game_test.h"

#include <thread>

namespace Quor {
namespace {

using namespace std::chrono_literals;
using Testing::ScriptedServer;

/// Loads pages as the player would, in a view that fills the screen.
class WebPageTest : public GameTest {
protected:
    WebPageTest() {
        Provide("web_page.xml", R"(<Canvas><Include template="ui/web/web_view"/></Canvas>)");
        _view = Templates::Spawn("web_page")->GetComponentInChildren<WebView>();
        _view->OnLoaded.Subscribe(_view, [this] { _outcome = "shown"; });
        _view->OnError.Subscribe(_view, [this] { _outcome = TextOf("errorText"); });
    }

    /// What the player reads in place of the page, or "shown".
    std::string Load(const std::string& page, int files = 0, const std::string& file = {}) {
        _server.Queue(ScriptedServer::Reply(page, 200, "text/html"));
        // The page takes the first reply and its files the next ones. The count must equal the
        // requests the page makes, since a reply left over would be served as the next page.
        for (int i = 0; i < files; ++i) {
            _server.Queue(ScriptedServer::Reply(file));
        }
        // Cleared first, or the outcome of the previous page would end the wait at once. If no
        // event comes, the result stays empty and fails the comparison.
        _outcome.clear();
        _view->LoadURL(_server.Address() + "page.html");
        RunUntil([this] { return !_outcome.empty(); });
        return _outcome;
    }

private:
    ScriptedServer _server;
    Ref<WebView> _view;
    std::string _outcome;
};

std::string Repeat(std::string_view text, int count) {
    std::string repeated;
    while (count-- > 0) {
        repeated += text;
    }
    return repeated;
}

TEST_F(WebPageTest, APageThatIsTooMuchSaysSoAndTheNextOneIsShown) {
    // Each page is excessive in its own way: elements nested 100,000 deep, a cell two billion
    // columns wide, 30 tables each inside a cell of the one before, and 30,000 elements side by
    // side.
    const std::string pages[] = {
        Repeat("<div>", 100'000),
        "<table><td colspan=2000000000>x",
        Repeat("<table><td>some words<td>", 30),
        Repeat("<hr>", 30'000),
    };
    for (const std::string& page : pages) {
        EXPECT_EQ(Load(page), "This page cannot be shown.") << page.substr(0, 60);
    }
    // A small file that takes 67 MB once it is decoded.
    const std::string picture = Bitmap({4200, 4000}).EncodePng();
    // At four bytes a pixel, 4200 x 4000 makes 67.2 million bytes, so the two pictures need 134.4
    // million together.
    EXPECT_EQ(Load("<img src=1><img src=2>", 2, picture), "This page cannot be shown.");
    std::string imports = "<style>";
    for (int i = 0; i < 34; ++i) {
        imports += "@import url(" + std::to_string(i) + ");";
    }
    // The 34 sheets hold nothing but spaces, 136 million bytes in all, so only their size can be
    // refused.
    EXPECT_EQ(Load(imports, 34, std::string(4'000'000, ' ')), "This page cannot be shown.");
    // The same view must still work after all the refusals.
    EXPECT_EQ(Load("<p>Hello"), "shown");
}

TEST_F(WebPageTest, AKillWhileAPageIsTriedLeavesNothingLocked) {
    const TemporaryFolder folder;
    const std::string end = folder.Path() + "/end";
    std::optional<LockFile> lock(folder.Path() + "/lock");
    // The work lasts until the end file exists, so the lock is tested while the copy is still
    // running. A copy that held on to the lock would keep it taken after the reset below.
    const Task<bool> trial = TryInCopy([&] {
        while (!Files::Exists(end)) {
            std::this_thread::sleep_for(1ms);
        }
    });
    lock.reset();

    bool isFree = false;
    for (int tries = 0; tries < 2000 && !isFree; ++tries) {
        isFree = LockFile(folder.Path() + "/lock").IsHeld();
        std::this_thread::sleep_for(1ms);
    }
    // Written before the checks, so that the copy ends even if the lock never came free.
    Files::Write(end, "");
    EXPECT_TRUE(isFree);
    EXPECT_TRUE(RunUntilDone(trial));
}

} // namespace
} // namespace Quor
