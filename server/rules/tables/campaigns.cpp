/*
 * Picks out the campaigns that run at the time of the call and lowers prices by them. Prices go
 * through the same filter as the list, so a campaign out of its term changes neither.
 */
#include "server/rules/tables/campaigns.h"

#include "protocol/local_app_const.h"

namespace Quor::LocalServer {

Records<Models::Campaign> RunningCampaigns(const Call& call) {
    // Appends to a copy, so the deployment's own list does not grow. Its campaigns stay ahead of
    // the scenario's and win when both fit.
    auto campaigns = call.Deployment.Campaigns.Copy();
    campaigns.Append(call.Scenario.Campaigns);
    return campaigns.Where([&](const Shared<Models::Campaign>& campaign) {
        // Needed because a term from 0 to 0 counts as open, which missing dates must not.
        const bool hasTerm = campaign->StartAt && campaign->EndAt;
        return campaign->State == LocalAppConst::On && hasTerm &&
               IsInTerm(call.Now, ToUnix(campaign->StartAt), ToUnix(campaign->EndAt));
    });
}

int Discounted(const Call& call, int price, CampaignType type, TargetQuestType target, int eventId) {
    const auto campaign = RunningCampaigns(call).Find([&](const Shared<Models::Campaign>& each) {
        return each->CampaignType == static_cast<int>(type) && each->TargetType == static_cast<int>(target) &&
               (eventId == 0 || each->TargetValue == eventId);
    });
    if (!campaign) {
        return price;
    }
    const int discounted = CampaignPrice::CalcValue(*campaign, price);
    // A quest may become free; gold and materials never do.
    return discounted > 0 || type == CampaignType::AP ? discounted : price;
}

} // namespace Quor::LocalServer
