#pragma once

#include "network/endpoints/api_task.h"
#include "protocol/models/rune.h"

namespace Quor::Server::Rune {

ApiTask<Models::ApplyForgedRuneResponse> RuneApplyForgedRunePost(Models::ApplyForgedRuneRequest request);
ApiTask<Models::ForgeRuneResponse> RuneForgeRunePost(Models::ForgeRuneRequest request);
ApiTask<Models::GetRuneListResponse> RuneGetRuneListPost();

} // namespace Quor::Server::Rune
