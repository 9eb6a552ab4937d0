/*
 * Keeps the sign-in state and the reported achievements in memory. Signing out clears both, and
 * also serves as the loop system's callback.
 */
#include "platform/services/game_service.h"

#include "engine/async/wait.h"
#include "engine/loop/loop.h"
#include "platform/services/stand_in.h"

namespace Quor::GameService {
namespace {

bool isAuthenticated = false;
std::map<std::string, float> achievements;

const Loop::System system(Loop::Phase::Input, nullptr, SignOut);

} // namespace

Task<bool> Authenticate() {
    co_await NextFrame();
    isAuthenticated = true;
    co_return true;
}

bool IsAuthenticated() {
    return isAuthenticated;
}

void SignOut() {
    isAuthenticated = false;
    achievements.clear();
}

Task<std::string> RequestServerAuthCode() {
    co_await NextFrame();
    // Read after the wait, so signing out during that frame yields an empty code.
    co_return isAuthenticated ? StandIn::AccountName() : "";
}

void ReportProgress(const std::string& achievementId, float percent) {
    // The latest report replaces the earlier one, even if it is lower.
    achievements[achievementId] = percent;
}

const std::map<std::string, float>& Achievements() {
    return achievements;
}

void ShowAchievements() {
    StandIn::Announce("Achievements reported since the game started: " + std::to_string(achievements.size()));
}

} // namespace Quor::GameService
