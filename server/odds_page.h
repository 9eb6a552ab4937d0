#pragma once

#include "server/rules/tables/game_data.h"

#include <optional>
#include <string>

namespace Quor::LocalServer {

/// The page at "/webview/gacha/<language>/<ProvideList>": the odds of the gachas that name it, worked out from the
/// tables. Nothing for any other path.
std::optional<std::string> OddsPage(const GameData& data, std::string_view path);

} // namespace Quor::LocalServer
