#include "platform/services/stand_in.h"

#include "engine/assets/templates.h"
#include "engine/async/wait.h"
#include "engine/ui/graphics/text.h"

#include <cstdlib>

namespace Quor {
namespace {

constexpr double BannerSeconds = 3;

Ref<Node> shownBanner;

Task<> RemoveLater(Ref<Node> banner) {
    co_await DelayUnscaled(BannerSeconds);
    // A newer message may have destroyed this banner during the wait.
    if (banner) {
        banner->Destroy();
    }
}

} // namespace

ServiceSettings ServiceSettings::Load() {
    return *LoadRecord<ServiceSettings>("platform_services.xml");
}

void StandIn::Announce(const std::string& message) {
    if (shownBanner) {
        shownBanner->Destroy();
    }
    shownBanner = Templates::Spawn("ui/stand_in_banner");
    shownBanner->KeepAcrossScenes();
    shownBanner->FindDescendant("standInText")->GetComponent<Text>()->SetText(message);
    RemoveLater(shownBanner);
}

std::string StandIn::AccountName() {
    const char* name = std::getenv("QUOR_STAND_IN_ACCOUNT");
    // A variable that is set but empty counts as unset.
    return name && *name ? name : "player";
}

} // namespace Quor
