#pragma once

#include "engine/render/draw_list.h"
#include "engine/render/text/text_layout.h"

#include <map>
#include <set>
#include <string>
#include <variant>

namespace Quor::Web {

/// A page and the files that have been fetched for it, by their address as the page writes it.
struct PageSource {
    std::string Html;
    /// A file that could not be fetched is empty.
    std::map<std::string, std::string> StyleSheets;
    std::map<std::string, Shared<Sprite>> Pictures;
};

/// Neighbouring words of one line that look alike.
struct TextRun {
    std::string Text;
    TextFormat Format;
    Color Ink;
};

struct Link {
    std::string Id;
    std::string Target;
    /// Marked with `data-message`: the target is handed to the game, and the page stays.
    bool IsMessage = false;
};

struct PageItem {
    /// From the page's top left corner, y down.
    Rect Area;
    std::variant<BoxPaint, TextRun, Shared<Sprite>, Link> Content;
};

/// What a page shows at one width.
struct PageLayout {
    /// Back to front.
    std::vector<PageItem> Items;
    float Height = 0;
    /// What the page names and its source does not hold yet.
    std::set<std::string> MissingStyleSheets;
    std::set<std::string> MissingPictures;
};

/// Lays HTML and CSS out in the game's font, one interface unit to the pixel. Scripts are not run.
PageLayout LayOutPage(const PageSource& source, Vector2 viewSize);

} // namespace Quor::Web
