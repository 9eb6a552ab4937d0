#pragma once

#include "engine/async/task.h"

#include <string>

/// The player's sign-in and achievements at the platform's game service.
namespace Quor::SocialLeaderBoardManager {

bool IsReady();

/// Asks the player at most once a run; later calls only tell whether they are signed in.
Task<bool> SignInWithLocalAccount();

/// Completes the achievement that master data gives the chapter, if any.
void ReportAchievement(int chapterId);

/// False when not signed in.
bool ReportAchievement(const std::string& achievementID, float percent);

void ShowAchievementsUI();

} // namespace Quor::SocialLeaderBoardManager
