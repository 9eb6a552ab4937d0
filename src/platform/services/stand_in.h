#pragma once

#include "base/record.h"

#include <string>

namespace Quor {

/// This game's registrations with outside services, from `content/platform_services.xml`.
struct ServiceSettings {
    std::string AttributionAppToken;
    std::string LineChannelId;
    std::string AppleProviderId;
    RECORD(AttributionAppToken, LineChannelId, AppleProviderId)

    static ServiceSettings Load();
};

/// What the stand-ins for a phone's services have in common. They always answer and contact nobody.
namespace StandIn {

/// Shows for a few seconds, above everything, that a stand-in did what a real service would have.
void Announce(const std::string& message);

/// Whom every sign-in provider takes the player for: `$QUOR_STAND_IN_ACCOUNT`, or "player". It does not depend on the
/// data folder, so an account linked in one folder can be taken over in another.
std::string AccountName();

} // namespace StandIn
} // namespace Quor
