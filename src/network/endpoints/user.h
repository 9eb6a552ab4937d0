#pragma once

#include "network/endpoints/api_task.h"
#include "protocol/models/account.h"
#include "protocol/models/user_data.h"

namespace Quor::Server::User {

ApiTask<Models::GetStartupDataResponse> UserGetStartupDataPost();
ApiTask<Models::CheckTakeOverDataResponse> UserGetUserDataPost();
ApiTask<Models::GetUserProfileResponse> UserGetUserProfilePost(Models::GetUserProfileRequest request);
ApiTask<Models::CheckTakeOverDataResponse> UserRecoverActionPointPost(Models::RecoverActionPointRequest request);
ApiTask<Models::SetBirthDateResponse> UserSetBirthDatePost(Models::SetBirthDateRequest request);
ApiTask<> UserSetTriggerTutorialPost(Models::SetTriggerTutorialRequest request);
ApiTask<Models::CheckTakeOverDataResponse> UserSetUserTutorialPost();

} // namespace Quor::Server::User
