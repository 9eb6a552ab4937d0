#pragma once

#include "network/endpoints/api_task.h"
#include "protocol/models/gacha.h"

namespace Quor::Server::Gacha {

ApiTask<Models::PlayGachaResponse> GachaPlayGachaPost(Models::PlayGachaRequest request);
ApiTask<Models::UnlockNextBoxGachaResponse> GachaUnlockNextBoxGachaPost(Models::UnlockNextBoxGachaRequest request);

} // namespace Quor::Server::Gacha
