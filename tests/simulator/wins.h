#pragma once

#include "platform/http/http.h"

/// No battle that was won may get lost on the way to the server, or be offered again.
namespace Quor::Wins {

/// Follows the requests that begin and end a battle.
void Follow(const Http::Request& request, int resultCode);
/// Whoever is at home has heard how his last battle ended.
void JudgeAtHome();
/// The player has heard the outcome, or said that he does not want it.
void Forget();

} // namespace Quor::Wins
