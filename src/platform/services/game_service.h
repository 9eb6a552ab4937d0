#pragma once

#include "engine/async/task.h"

#include <map>
#include <string>

/// Stands in for the platform's game service: a signed-in player and their achievements, for this run.
namespace Quor::GameService {

Task<bool> Authenticate();
bool IsAuthenticated();
void SignOut();

/// A code that the federated sign-in takes as proof of the player. Empty while signed out.
Task<std::string> RequestServerAuthCode();

void ReportProgress(const std::string& achievementId, float percent);
const std::map<std::string, float>& Achievements();
void ShowAchievements();

} // namespace Quor::GameService
