#pragma once

#include "base/shared.h"
#include "protocol/models/fwd.h"

#include <optional>

namespace Quor::GachaOffers {

/// The listed gacha of a category with the highest priority, of any event unless one is given; null without one.
Shared<Server::Models::Gacha> GetGachaData(int category, std::optional<int> eventId = {});

} // namespace Quor::GachaOffers
