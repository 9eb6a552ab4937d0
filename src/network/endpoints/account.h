/*
 * Binds the account paths to their request and reply types as constants, so that calling one posts
 * to the server. None is marked repeatable.
 */
#pragma once

#include "network/endpoints/endpoint.h"
#include "protocol/models/account.h"

namespace Quor::Server::Account {

constexpr Endpoint<Models::CheckTakeOverDataResponse, Models::CheckTakeOverDataRequest> AccountCheckTakeOverDataPost{
    "/account/check_take_over_data"};
constexpr Endpoint<Models::ConnectExtAccountResponse, Models::ConnectExtAccountRequest> AccountConnectExtAccountPost{
    "/account/connect_ext_account"};
// The reply type is the common `ApiModel`, as the endpoint has no response type of its own.
constexpr Endpoint<Models::ApiModel, Models::DeleteAccountRequest> AccountDeleteAccountPost{"/account/delete_account"};
// Disconnecting answers with the same type as connecting and listing, so one handler can take all
// three replies.
constexpr Endpoint<Models::ConnectExtAccountResponse, Models::DisconnectExtAccountRequest>
    AccountDisconnectExtAccountPost{"/account/disconnect_ext_account"};
constexpr Endpoint<Models::GetAccountDeleteCodeResponse> AccountGetAccountDeleteCodePost{
    "/account/get_account_delete_code"};
constexpr Endpoint<Models::ConnectExtAccountResponse> AccountGetConnectExtAccountListPost{
    "/account/get_connect_ext_account_list"};
constexpr Endpoint<Models::GetTakeOverCodeResponse> AccountGetTakeOverCodePost{"/account/get_take_over_code"};
constexpr Endpoint<Models::LoginResponse, Models::LoginRequest> AccountLoginPost{"/account/login"};
constexpr Endpoint<Models::ApiModel, Models::SetTakeOverPasswordRequest> AccountSetTakeOverPasswordPost{
    "/account/set_take_over_password"};
constexpr Endpoint<Models::SignUpResponse, Models::SignUpRequest> AccountSignUpPost{"/account/sign_up"};
// Taking over data answers like signing up, so a change to `SignUpResponse` touches both.
constexpr Endpoint<Models::SignUpResponse, Models::TakeOverDataRequest> AccountTakeOverDataPost{
    "/account/take_over_data"};

} // namespace Quor::Server::Account
