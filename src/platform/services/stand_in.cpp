#include "platform/services/stand_in.h"

#include "base/log.h"
#include "engine/scene/fields.h"

#include <cstdlib>

namespace Quor {

ServiceSettings ServiceSettings::Load() {
    return *LoadRecord<ServiceSettings>("platform_services.xml");
}

void StandIn::Announce(const std::string& message) {
    Log::Info("Stand-in: " + message);
}

std::string StandIn::AccountName() {
    const char* name = std::getenv("QUOR_STAND_IN_ACCOUNT");
    return name && *name ? name : "player";
}

} // namespace Quor
