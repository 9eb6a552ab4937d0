/*
 * Turns the path of a GET into a file under the root and returns it with a content type chosen by
 * extension. Outer slashes go first, then the path is checked, then the candidates are tried in
 * order until one exists. A path that fails the check and a missing file get the same 404.
 */
#include "server/static_files.h"

#include "base/files.h"

namespace Quor::LocalServer {
namespace {

constexpr std::string_view AssetRoute = "AssetBundles/Android/";
constexpr std::string_view TipsRoute = "webview/tips/";

constexpr std::pair<std::string_view, const char*> ContentTypes[] = {
    {".html", HtmlContentType},    {".css", "text/css"},    {".png", "image/png"},
    {".json", "application/json"}, {".hash", "text/plain"},
};

const char* ContentTypeOf(std::string_view file) {
    for (const auto& [extension, type] : ContentTypes) {
        if (file.ends_with(extension)) {
            return type;
        }
    }
    // Bundles and other files with no listed extension are sent as plain bytes.
    return BinaryContentType;
}

/// Clients put version numbers into the catalogue's name. There is only ever one catalogue here.
std::string AssetFileName(std::string_view name) {
    if (!name.starts_with("catalog_")) {
        return std::string(name);
    }
    // Whatever stands between "catalog_" and the ending is ignored, so "catalog_7.hash" becomes
    // "catalog.hash".
    return name.ends_with(".hash") ? "catalog.hash" : "catalog.json";
}

std::vector<std::string> Candidates(const std::string& root, std::string_view path) {
    if (path.starts_with(AssetRoute)) {
        return {root + "/assets/" + AssetFileName(path.substr(AssetRoute.size()))};
    }
    if (path.starts_with(TipsRoute)) {
        // The pictures hold no words, so one set serves every language's folder.
        return {root + "/web/" + std::string(TipsRoute) + std::string(path.substr(path.rfind('/') + 1))};
    }
    const std::string page = root + "/web/" + std::string(path);
    // The exact name comes first, so "news" is tried as "news", "news.html" and "news/index.html".
    return {page, page + ".html", page + "/index.html"};
}

std::string_view WithoutOuterSlashes(std::string_view path) {
    while (path.starts_with('/')) {
        path.remove_prefix(1);
    }
    while (path.ends_with('/')) {
        path.remove_suffix(1);
    }
    return path;
}

} // namespace

Response ServeFile(const std::string& root, std::string_view path) {
    // The routes are compared without a leading slash, and a page asked for as "/news/" is found
    // like "news".
    const std::string_view relative = WithoutOuterSlashes(path);
    if (Files::IsSafeRelativePath(relative)) {
        for (const std::string& file : Candidates(root, relative)) {
            if (Files::Exists(file)) {
                return {.ContentType = ContentTypeOf(file), .Body = Files::ReadText(file)};
            }
        }
    }
    return {.Status = Response::NotFound};
}

} // namespace Quor::LocalServer
