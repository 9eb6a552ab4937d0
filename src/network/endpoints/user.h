#pragma once

#include "network/endpoints/endpoint.h"
#include "protocol/models/account.h"
#include "protocol/models/user_data.h"

namespace Quor::Server::User {

constexpr Endpoint<Models::GetStartupDataResponse> UserGetStartupDataPost{"/user/get_startup_data"};
constexpr Endpoint<Models::CheckTakeOverDataResponse> UserGetUserDataPost{"/user/get_user_data"};
constexpr Endpoint<Models::GetUserProfileResponse, Models::GetUserProfileRequest> UserGetUserProfilePost{
    "/user/get_user_profile"};
constexpr Endpoint<Models::CheckTakeOverDataResponse, Models::RecoverActionPointRequest> UserRecoverActionPointPost{
    "/user/recover_action_point"};
constexpr Endpoint<Models::SetBirthDateResponse, Models::SetBirthDateRequest> UserSetBirthDatePost{
    "/user/set_birth_date"};
constexpr Endpoint<Models::ApiModel, Models::SetTriggerTutorialRequest> UserSetTriggerTutorialPost{
    "/user/set_trigger_tutorial"};
constexpr Endpoint<Models::CheckTakeOverDataResponse> UserSetUserTutorialPost{"/user/set_user_tutorial"};

} // namespace Quor::Server::User
