/*
 * Serves the player's own data: the startup records, the profile, action point refills, the birth
 * date and tutorial progress. Handlers that change something check the request first and then
 * write to the player or the account. Several reply with a plain report of the user, under the
 * short name UserReply. The birth date can be set once, and its reply carries the purchase limit
 * that goes with the player's age.
 */
#include "protocol/models/account.h"
#include "server/endpoint.h"
#include "server/rules/player/new_account.h"
#include "server/rules/rewards/deeds.h"
#include "server/rules/shop/purchases.h"

namespace Quor::LocalServer {
namespace {

using namespace Models;
using LocalAppConst::TriggerTutorials;

/// The reply that carries nothing but the user.
using UserReply = CheckTakeOverDataResponse;

constexpr int EarliestBirthYear = 1900;
constexpr int December = 12;

GetStartupDataResponse GetStartupData(Player& player) {
    const Account& account = player.Account;
    return {
        .User = account.User,
        .UserParty = account.Party,
        .UserVeyras = account.Veyras,
        .UserEquipments = account.Equipments,
        .UserAbilities = account.Abilities,
        .UserItems = account.Items,
    };
}

UserReply GetUserData(Player& player) {
    return player.Report<UserReply>();
}

/// Players never meet each other, so only one's own profile is given out.
GetUserProfileResponse GetUserProfile(Player& player, const GetUserProfileRequest& request) {
    const User& user = player.User;
    Require(request.UserId == user.Id, Code::WrongUserid);
    // A player with no login recorded yet is shown with the registration time as the last login.
    return {.UserProfile = Share(UserProfile{
                .UserId = request.UserId,
                .ViewId = user.ViewId,
                .Nickname = user.Nickname,
                .Comment = user.Comment,
                .Level = static_cast<int>(user.Level),
                .LastLoginAt = user.LastLoginAt.value_or(user.RegisteredAt),
            })};
}

UserReply RecoverActionPoint(Player& player, const RecoverActionPointRequest& request) {
    const GameData& data = player.Data;
    const bool isByAd = request.IsUseAd == LocalAppConst::On;
    // The new total is worked out first, so a refill that does not fit is refused before an ad or
    // crystals are used. It is not cut down to fit: with a limit of 100, a player at 80 who would
    // gain 30 is refused.
    const auto total =
        player.User.ActionPoint + data.Int(isByAd ? "staminashop_ad_stamina" : "staminashop_gem_stamina");
    Require(total <= data.Int("ap_limit"), Code::UserActionPointOverflow);
    if (isByAd) {
        player.CheckAdSkip(request.IsSkipAd);
        // Refills by ad come from a stock with its own time stamp on the user, and the interval is
        // given in hours.
        const Stock ads{data.Int("staminashop_ad_limittime"), data.Int("staminashop_ad_interval") * Hour};
        ads.TakeOne(player.Now, player.User.ActionPointAdRecoveredAt, Code::ActionPointAdCountShorten);
    } else {
        player.Spend(LocalAppConst::ItemId::FreeCrystal, data.Int("staminashop_gem_purchase"));
    }
    player.SetActionPoints(total);
    // Both kinds of refill count towards the deed.
    CountDeed(player, Deed::RefillEnergy);
    return player.Report<UserReply>();
}

DateTime CheckedBirthDate(const SetBirthDateRequest& request, DateTime today) {
    const auto& [year, month, day] = std::tie(request.BirthYear, request.BirthMonth, request.BirthDay);
    // Year and month must be checked before DaysInMonth is asked, and the day before the date is
    // built, since both calls need valid parts. For February 2023 the last day accepted is 28, for
    // February 2024 it is 29.
    Require(year >= EarliestBirthYear && year <= today.Year() && month >= 1 && month <= December,
            Code::InvalidArgument);
    Require(day >= 1 && day <= DateTime::DaysInMonth(year, month), Code::InvalidArgument);
    const DateTime birthDate(year, month, day);
    // The year check still lets through a later day of the current year; this one stops it.
    Require(birthDate <= today, Code::InvalidArgument);
    return birthDate;
}

SetBirthDateResponse SetBirthDate(Player& player, const SetBirthDateRequest& request) {
    const DateTime birthDate = CheckedBirthDate(request, ToDate(player.Now));
    // With no date stored, the new one is compared with itself and passes. Sending the stored date
    // again is accepted too, but a different one is refused.
    Require(player.Account.BirthDate.value_or(birthDate) == birthDate, Code::UserBirthDateAlreadySet);
    player.Account.BirthDate = birthDate;
    player.User.IsSetBirth = LocalAppConst::On;
    return {.User = player.Account.User, .AgePurchaseLimit = AgePurchaseLimit(player)};
}

void SetTriggerTutorial(Player& player, const SetTriggerTutorialRequest& request) {
    const auto tip = static_cast<TriggerTutorials>(request.TriggerTutorialId);
    // Only these two tips are accepted; any other id is refused and not stored.
    Require(tip == TriggerTutorials::TutorialTriggerTimeBonus || tip == TriggerTutorials::Achivement,
            Code::InvalidArgument);
    // Each tip is stored once, so a repeated request does not make the list grow.
    if (!player.Account.TriggerTutorialIds.Contains(request.TriggerTutorialId)) {
        player.Account.TriggerTutorialIds.push_back(request.TriggerTutorialId);
    }
}

UserReply SetUserTutorial(Player& player) {
    // Goes straight to the final state, whichever step the player was on.
    player.User.TutorialState = TutorialEnd;
    return player.Report<UserReply>();
}

const Endpoints UserEndpoints{
    {"/user/get_startup_data", GetStartupData},   {"/user/get_user_data", GetUserData},
    {"/user/get_user_profile", GetUserProfile},   {"/user/recover_action_point", RecoverActionPoint},
    {"/user/set_birth_date", SetBirthDate},       {"/user/set_trigger_tutorial", SetTriggerTutorial},
    {"/user/set_user_tutorial", SetUserTutorial},
};

} // namespace
} // namespace Quor::LocalServer
