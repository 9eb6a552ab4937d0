#pragma once

#include "base/shared.h"
#include "protocol/models/fwd.h"
#include "protocol/schema/fwd.h"

/// The box gacha that the event tab shows.
namespace Quor::BoxGacha {

/// Of those on sale, the one with the highest priority; null without any.
Shared<Server::Models::Gacha> Foremost();

/// The quest of the box gacha's event, running or not; the empty row without one.
MasterData::EventQuest Quest();

} // namespace Quor::BoxGacha
