/*
 * Loads a web page and turns it into nodes of the interface. `GoTo` is the one path to a page,
 * whether from `LoadURL`, a followed link or a step through the history: it clears the view,
 * fetches the document, lets `FetchFilesAndLayOut` gather sheets and pictures, and gives the
 * layout to `ShowPage`. `_visit` is the place in `_history`, and `_pageUrl` is empty unless a page
 * is on show. A later load can begin while `GoTo` waits, so the load's number is compared before
 * anything is shown.
 */
#include "platform/web/web_view.h"

#include "engine/assets/templates.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/controls/scroll_view.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "platform/http/address.h"
#include "platform/http/http.h"
#include "platform/web/page_layout.h"
#include "platform/web/trial.h"

namespace Quor {
namespace {

/// The page names style sheets, which name further sheets and pictures.
constexpr int MaxFetchRounds = 3;
/// In bytes, all style sheets and pictures of a page together.
constexpr std::size_t LargestSizeOfFiles = 128U << 20U;
/// Each becomes an object of the interface, which takes its share of every frame.
constexpr std::size_t MostItems = 20'000;

/// Empty after a failure: the page then does without the file.
Task<std::string> FetchFile(std::string pageUrl, std::string address) {
    const auto url = Http::Resolve(pageUrl, address);
    if (!url) {
        co_return {};
    }
    Http::Response file = co_await Http::Get(*url);
    co_return file.Failed() ? std::string() : std::move(file.Body);
}

// Pixels count as well as the file's bytes, since a small file can unfold into a large picture:
// 6000 by 6000 pixels of four bytes are 144,000,000 bytes, over the limit of 134,217,728. A
// picture whose size cannot be read adds nothing. `sizeof` stands first so that the product is
// reckoned in `std::size_t` and not in `int`.
std::size_t SizeOnceDecoded(std::string_view picture) {
    const Vector2Int size = Bitmap::DecodeSize(picture).value_or(Vector2Int{});
    return sizeof(Pixel) * size.x * size.y;
}

} // namespace

REGISTER_COMPONENT(WebView);

void WebView::LoadURL(std::string url) {
    // With four visits and `_visit` at 1, this keeps visits 0 and 1, and the new one becomes
    // number 2. Before the first load `_visit` is -1, so nothing is kept and the new one is number
    // 0.
    _history.resize(_visit + 1);
    _history.push_back({std::move(url)});
    GoTo(_visit + 1);
}

void WebView::GoBack() {
    if (CanGoBack()) {
        GoTo(_visit - 1);
    }
}

void WebView::GoForward() {
    if (CanGoForward()) {
        GoTo(_visit + 1);
    }
}

Task<> WebView::GoTo(int visit) {
    // Only a page on show has an offset worth keeping. During a load or after a failure, the
    // scroll view's offset would overwrite the one saved for that visit.
    if (!_pageUrl.empty()) {
        _history.at(_visit).ScrollOffset = _scroll->Offset();
    }
    _visit = visit;
    _pageUrl.clear();
    _page->DestroyChildren();
    _errorNotice->SetActive(false);
    _loadingNotice->SetActive(true);

    const int load = ++_latestLoad;
    const Http::Response response = co_await Http::Get(_history.at(visit).Url);
    std::optional<Web::PageLayout> layout;
    if (!response.Failed()) {
        layout = co_await FetchFilesAndLayOut(response.Body, response.FinalUrl, _scroll->GetRect()->Size());
    }
    if (load != _latestLoad) {
        co_return;
    }

    _loadingNotice->SetActive(false);
    ShowPage(layout.value_or(Web::PageLayout{}));
    if (layout) {
        _pageUrl = response.FinalUrl;
        OnLoaded.Send(response.FinalUrl);
    } else {
        _errorText->SetKey(response.Failed() ? "WebLoadFailed" : "WebCannotBeShown");
        _errorNotice->SetActive(true);
        OnError.Send(response.Failed() ? response.Error : "The page is more than can be laid out");
    }
}

Task<std::optional<Web::PageLayout>> WebView::FetchFilesAndLayOut(std::string html, std::string pageUrl,
                                                                  Vector2 viewSize) {
    Web::PageSource source{.Html = std::move(html)};
    std::size_t sizeOfFiles = 0;
    for (int round = 0;; ++round) {
        // The copy's layout stays in the copy, so the work is done again here once it has ended
        // well there. Each round needs its own trial, as the files fetched since the last one
        // change the work.
        if (!co_await TryInCopy([&] { Web::LayOutPage(source, viewSize); })) {
            co_return std::nullopt;
        }
        Web::PageLayout layout = Web::LayOutPage(source, viewSize);
        if (layout.Items.size() > MostItems) {
            co_return std::nullopt;
        }
        // Round 0 may find a sheet missing, and round 1 the pictures that the sheet names. Round 3
        // returns its layout even if files are still missing.
        if (round == MaxFetchRounds || (layout.MissingStyleSheets.empty() && layout.MissingPictures.empty())) {
            co_return layout;
        }
        for (const std::string& address : layout.MissingStyleSheets) {
            std::string sheet = co_await FetchFile(pageUrl, address);
            sizeOfFiles += sheet.size();
            if (sizeOfFiles > LargestSizeOfFiles) {
                co_return std::nullopt;
            }
            source.StyleSheets[address] = std::move(sheet);
        }
        for (const std::string& address : layout.MissingPictures) {
            std::string bytes = co_await FetchFile(pageUrl, address);
            sizeOfFiles += bytes.size() + SizeOnceDecoded(bytes);
            // Checked before the decoding below, so that a picture over the limit never takes up
            // memory for its pixels.
            if (sizeOfFiles > LargestSizeOfFiles) {
                co_return std::nullopt;
            }
            source.Pictures[address] = bytes.empty() ? Shared<Sprite>() : Sprite::Decode(std::move(bytes), address);
        }
    }
}

void WebView::ShowPage(const Web::PageLayout& layout) {
    for (const Web::PageItem& item : layout.Items) {
        const Ref<Component> piece = std::visit([this](const auto& content) { return Make(content); }, item.Content);
        const Ref<RectTransform> rect = piece->GetComponent<RectTransform>();
        rect->SetSize(item.Area.Size());
        // The page measures y downwards and the interface upwards: a piece 120 below the top is
        // placed at -120.
        rect->SetAnchoredPosition({item.Area.x, -item.Area.y});
    }
    _scroll->Content()->SetHeight(layout.Height);
    _scroll->StopMovement();
    _scroll->SetOffset(_history.at(_visit).ScrollOffset);
}

Ref<Component> WebView::Make(const BoxPaint& paint) {
    const Ref<Box> box = Clone(_boxOrigin, _page);
    box->Fill = paint.color;
    box->Radius = paint.radius;
    box->Border = paint.borderWidth;
    box->BorderColor = paint.borderColor;
    return box;
}

Ref<Component> WebView::Make(const Web::TextRun& run) {
    const Ref<Text> text = Clone(run.Format.italic ? _italicOrigin : _textOrigin, _page);
    text->SetText(run.Text);
    text->SetFontSize(run.Format.size);
    text->SetBold(run.Format.bold);
    text->SetColor(run.Ink);
    return text;
}

Ref<Component> WebView::Make(const Shared<Sprite>& picture) {
    const Ref<Image> image = Clone(_pictureOrigin, _page);
    image->SetSprite(picture);
    return image;
}

Ref<Component> WebView::Make(const Web::Link& link) {
    const Ref<Button> button = Clone(_linkOrigin, _page);
    button->GetNode()->Name = link.Id;
    // The handler holds its own copy of the link, because the layout is a local of `GoTo` and is
    // gone by the time of a click.
    button->OnClick().Subscribe(this, [this, link] { Follow(link); });
    return button;
}

void WebView::Follow(const Web::Link& link) {
    if (link.IsMessage) {
        OnMessage.Send({link.Target, _pageUrl});
    } else if (const auto url = Http::Resolve(_pageUrl, link.Target)) {
        LoadURL(*url);
    }
}

} // namespace Quor
