#pragma once

#include "network/endpoints/api_task.h"
#include "protocol/models/account.h"

namespace Quor::Server::Account {

ApiTask<Models::CheckTakeOverDataResponse> AccountCheckTakeOverDataPost(Models::CheckTakeOverDataRequest request);
ApiTask<Models::ConnectExtAccountResponse> AccountConnectExtAccountPost(Models::ConnectExtAccountRequest request);
ApiTask<> AccountDeleteAccountPost(Models::DeleteAccountRequest request);
ApiTask<Models::ConnectExtAccountResponse> AccountDisconnectExtAccountPost(Models::DisconnectExtAccountRequest request);
ApiTask<Models::GetAccountDeleteCodeResponse> AccountGetAccountDeleteCodePost();
ApiTask<Models::ConnectExtAccountResponse> AccountGetConnectExtAccountListPost();
ApiTask<Models::GetTakeOverCodeResponse> AccountGetTakeOverCodePost();
ApiTask<Models::LoginResponse> AccountLoginPost(Models::LoginRequest request);
ApiTask<> AccountSetTakeOverPasswordPost(Models::SetTakeOverPasswordRequest request);
ApiTask<Models::SignUpResponse> AccountSignUpPost(Models::SignUpRequest request);
ApiTask<Models::SignUpResponse> AccountTakeOverDataPost(Models::TakeOverDataRequest request);

} // namespace Quor::Server::Account
