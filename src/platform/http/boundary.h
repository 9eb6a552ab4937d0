#pragma once

#include <string>

/// Keeps servers from reaching, through the game, for machines that only the player can reach.
namespace Quor::Http::Boundary {

/// The player has chosen this server. What it names may be as near to the player as itself, or farther away.
void SetServer(const std::string& url);

/// Whether the game may go on at an address that the server names. It may be on any other host, but leads neither from
/// https to http nor nearer to the player, and has no query, which would swallow the paths that are put behind it.
bool Allows(const std::string& url);

/// Whether `url` may be asked for at this IP address, which the name of its host has turned out to stand for. Any
/// thread.
bool AllowsConnection(const std::string& url, const std::string& ip);

} // namespace Quor::Http::Boundary
