#pragma once

#include "server/service.h"

namespace Quor::LocalServer {

constexpr const char* BinaryContentType = "application/octet-stream";
constexpr const char* HtmlContentType = "text/html; charset=utf-8";

/// Answers a GET from `root`: the catalogue and bundles from its folder "assets", anything else from "web". A page may
/// be asked for without ".html" or "/index.html".
Response ServeFile(const std::string& root, std::string_view path);

} // namespace Quor::LocalServer
