#pragma once

#include "network/endpoints/endpoint.h"
#include "protocol/models/rune.h"

namespace Quor::Server::Rune {

constexpr Endpoint<Models::ApplyForgedRuneResponse, Models::ApplyForgedRuneRequest> RuneApplyForgedRunePost{
    "/rune/apply_forged_rune"};
constexpr Endpoint<Models::ForgeRuneResponse, Models::ForgeRuneRequest> RuneForgeRunePost{"/rune/forge_rune"};
constexpr Endpoint<Models::GetRuneListResponse> RuneGetRuneListPost{"/rune/get_rune_list"};

} // namespace Quor::Server::Rune
