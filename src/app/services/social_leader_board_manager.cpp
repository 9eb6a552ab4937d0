/*
 * Stands between the game and the platform's game service, so that achievements are reported or
 * shown only while the player is signed in. SignInWithLocalAccount is the one place that prompts,
 * and `hasAskedPlayer` is shared by all its callers.
 */
#include "app/services/social_leader_board_manager.h"

#include "engine/loop/loop.h"
#include "masterdata/queries/constants.h"
#include "platform/services/game_service.h"

#include <algorithm>

namespace Quor::SocialLeaderBoardManager {
namespace {

constexpr const char* AchievementAndroidKey = "android_achievement_chapter";
constexpr float MaxPercent = 100;

bool hasAskedPlayer = false;

// Registered only for its last callback, which clears the flag so that another run in the same
// process can ask again.
const Loop::System system(Loop::Phase::Input, nullptr, [] { hasAskedPlayer = false; });

} // namespace

bool IsReady() {
    return GameService::IsAuthenticated();
}

Task<bool> SignInWithLocalAccount() {
    if (hasAskedPlayer) {
        co_return IsReady();
    }
    const bool isSignedIn = IsReady() || co_await GameService::Authenticate();
    // Set whatever the answer was, so a refusal is not followed by a second prompt.
    hasAskedPlayer = true;
    co_return isSignedIn;
}

void ReportAchievement(int chapterId) {
    if (!IsReady()) {
        return;
    }
    // For chapter 3 the key is "android_achievement_chapter3".
    const std::string id = MasterUtility::GetConstString(AchievementAndroidKey + std::to_string(chapterId));
    if (!id.empty()) {
        ReportAchievement(id, MaxPercent);
    }
}

bool ReportAchievement(const std::string& achievementID, float percent) {
    if (!IsReady()) {
        return false;
    }
    GameService::ReportProgress(achievementID, std::min(percent, MaxPercent));
    return true;
}

void ShowAchievementsUI() {
    if (IsReady()) {
        GameService::ShowAchievements();
    }
}

} // namespace Quor::SocialLeaderBoardManager
