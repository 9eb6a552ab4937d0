/*
 * Serves the home screen: its summary with the badges, the running campaigns, the story scenes
 * already seen, and the login and time bonuses. The summary is gathered from the account and from
 * the reward and shop rules on each request. Seen scenes are worked out from the player's chapter
 * progress and reduced to one line for each group of scenes. The bonus handlers let the reward
 * rules make the award and then report the player.
 */
#include "protocol/schema/scenarios.h"
#include "protocol/schema/stages.h"
#include "server/endpoint.h"
#include "server/rules/battle/chapters.h"
#include "server/rules/rewards/bonuses.h"
#include "server/rules/rewards/mail.h"
#include "server/rules/rewards/missions.h"
#include "server/rules/rewards/season.h"
#include "server/rules/rewards/votes.h"
#include "server/rules/shop/purchases.h"
#include "server/rules/shop/shop_packs.h"
#include "server/rules/tables/campaigns.h"

namespace Quor::LocalServer {
namespace {

using namespace Models;
using LocalAppConst::ChapterMode;

/// The values of "badge_time_bonus".
enum TimeBonusBadge { NothingReady, FreeBonusReady, AdBonusReady };

// The client gets a single value, so when both bonuses are ready the free one hides the ad one.
// The ad badge shows only after the free bonus is no longer due.
TimeBonusBadge TimeBonusBadgeOf(const Player& player) {
    if (IsTimeBonusDue(player)) {
        return FreeBonusReady;
    }
    return IsAdTimeBonusDue(player) ? AdBonusReady : NothingReady;
}

GetHomeInfoResponse GetHomeInfo(Player& player) {
    // Chapters must be opened before the list and the current chapters are read, or the reply
    // would lack those that open just now.
    OpenChapters(player);
    const Account& account = player.Account;
    GetHomeInfoResponse reply;
    reply.UserChapters = account.Chapters;
    reply.UserChapter = CurrentChapter(player, ChapterMode::Normal);
    reply.HardUserChapter = CurrentChapter(player, ChapterMode::Hard);
    reply.UserSeason = SeasonRecord(player);
    reply.UserPurchaseBonusCampaigns = RunningPurchaseBonuses(player);
    ReportVotes(player, reply);
    ReportMail(player, reply);
    reply.BadgeSeasonBonus = HasSeasonReward(player);
    reply.BadgeTimeBonus = TimeBonusBadgeOf(player);
    reply.BadgeLoginBonus = IsLoginBonusDue(player);
    reply.BadgeDailyPack = HasFreeDailyPack(player);
    reply.BadgeAchievement = HasMissionReward(player);
    // Stays lit until every comic on the account has been viewed; with no comics it is off.
    reply.BadgeManga = account.Comics.Any([](const auto& comic) { return comic->IsViewed != LocalAppConst::On; });
    return reply;
}

GetCampaignListResponse GetCampaignList(Player& player) {
    return {.CampaignList = RunningCampaigns(player)};
}

// Keeps one line for each pair of attribute and group, holding the highest order seen. If scenes
// with orders 3 and 1 of one group are noted, in either order, the line ends at 3. An id without a
// scenario row adds nothing, so callers can pass a stage's ids unchecked.
void NoteSeen(const Player& player, int scenarioId, Records<UserScenario>& lines) {
    const auto scene = player.Data.Get<MasterData::Scenarios>().Find(scenarioId);
    if (!scene.IsValid()) {
        return;
    }
    auto line = lines.Find(
        [&](const auto& each) { return each->Attribute == scene.Attribute() && each->GroupId == scene.GroupId(); });
    if (!line) {
        // Line ids are made up for this reply, counting from 1 in the order the groups are met, so
        // they can differ between requests.
        line = Share(UserScenario{
            .Id = lines.Count() + 1,
            .UserId = player.User.Id,
            .Attribute = scene.Attribute(),
            .GroupId = scene.GroupId(),
        });
        lines.push_back(line);
    }
    line->MaxOrderId = std::max(line->MaxOrderId, scene.OrderId());
}

/// Nothing is stored for the story: a chapter's opening is seen on the first try, and its ending on the first win.
GetScenarioListResponse GetScenarioList(Player& player) {
    GetScenarioListResponse reply;
    // The tutorial scene counts as seen whatever the player's progress.
    NoteSeen(player, player.Data.Int("tutorial_adv_scenario_id"), reply.UserScenarios);
    for (const auto& stage : player.Data.Get<MasterData::Stages>()) {
        const bool isCleared = IsCleared(player, stage.ChapterId());
        // A chapter that was tried but not won adds only its opening scene; a won one adds both. A
        // win is enough for the opening, whatever WasTried says.
        if (isCleared || WasTried(player, stage.ChapterId())) {
            NoteSeen(player, stage.PreScenarioId(), reply.UserScenarios);
        }
        if (isCleared) {
            NoteSeen(player, stage.PostScenarioId(), reply.UserScenarios);
        }
    }
    return reply;
}

ReceiveTimeBonusResponse ReceiveLoginBonus(Player& player) {
    AwardLoginBonus(player);
    return player.Report<ReceiveTimeBonusResponse>();
}

ReceiveTimeBonusResponse ReceiveTimeBonus(Player& player, const ReceiveTimeBonusRequest& request) {
    if (request.IsUseAd == LocalAppConst::On) {
        // The ad is checked before the award, and only on this path; the free bonus needs no such
        // check.
        player.CheckAdSkip(request.IsSkipAd);
        AwardAdTimeBonus(player);
    } else {
        AwardTimeBonus(player);
    }
    return player.Report<ReceiveTimeBonusResponse>();
}

const Endpoints HomeEndpoints{
    {"/home/get_home_info", GetHomeInfo},           {"/home/get_campaign_list", GetCampaignList},
    {"/home/get_scenario_list", GetScenarioList},   {"/home/receive_login_bonus", ReceiveLoginBonus},
    {"/home/receive_time_bonus", ReceiveTimeBonus},
};

} // namespace
} // namespace Quor::LocalServer
