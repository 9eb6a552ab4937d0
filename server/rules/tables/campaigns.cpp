#include "server/rules/tables/campaigns.h"

#include "base/numeric.h"
#include "protocol/local_app_const.h"

namespace Quor::LocalServer {
namespace {

using LocalAppConst::HundredRate;

enum class Transition { Rate = 1, Direct = 2 };

int Apply(const Models::Campaign& campaign, int price) {
    switch (static_cast<Transition>(campaign.TransitionType)) {
    case Transition::Rate:
        return SaturateToInt((price * (HundredRate - campaign.TransitionValue) + HundredRate - 1) / HundredRate);
    case Transition::Direct:
        return SaturateToInt(price - campaign.TransitionValue);
    }
    return price;
}

} // namespace

Records<Models::Campaign> RunningCampaigns(const Call& call) {
    auto campaigns = call.Deployment.Campaigns.Copy();
    campaigns.Append(call.Scenario.Campaigns);
    return campaigns.Where([&](const Shared<Models::Campaign>& campaign) {
        const bool hasTerm = campaign->StartAt && campaign->EndAt;
        return campaign->State == LocalAppConst::On && hasTerm &&
               IsInTerm(call.Now, ToUnix(campaign->StartAt), ToUnix(campaign->EndAt));
    });
}

int Discounted(const Call& call, int price, CampaignType type, CampaignTarget target, int eventId) {
    const auto campaign = RunningCampaigns(call).Find([&](const Shared<Models::Campaign>& each) {
        return each->CampaignType == static_cast<int>(type) && each->TargetType == static_cast<int>(target) &&
               (eventId == 0 || each->TargetValue == eventId);
    });
    if (!campaign) {
        return price;
    }
    const int discounted = Apply(*campaign, price);
    if (discounted >= 1) {
        return discounted;
    }
    // A quest may become free; gold and materials never do.
    return type == CampaignType::ActionPoint ? 0 : price;
}

} // namespace Quor::LocalServer
