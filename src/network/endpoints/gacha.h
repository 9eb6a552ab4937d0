#pragma once

#include "network/endpoints/endpoint.h"
#include "protocol/models/gacha.h"

namespace Quor::Server::Gacha {

constexpr Endpoint<Models::PlayGachaResponse, Models::PlayGachaRequest> GachaPlayGachaPost{"/gacha/play_gacha"};
constexpr Endpoint<Models::UnlockNextBoxGachaResponse, Models::UnlockNextBoxGachaRequest> GachaUnlockNextBoxGachaPost{
    "/gacha/unlock_next_box_gacha"};

} // namespace Quor::Server::Gacha
