/*
 * Creates accounts, logs players in, moves accounts between devices and deletes them. A device
 * proves itself with a random key of which the account keeps a digest; signing up and taking over
 * both issue a new one through `HandToDevice`. Login checks that key, brings the player's day up
 * to date, collects what is due and binds the account to the calling session. Handlers that take a
 * `Call` save the account themselves, while those that take a `Player` leave this to the endpoint.
 */
#include "protocol/models/account.h"

#include "base/crypto.h"
#include "base/text.h"
#include "server/endpoint.h"
#include "server/rules/player/new_account.h"
#include "server/rules/player/rounds.h"
#include "server/rules/rewards/bonuses.h"
#include "server/rules/rewards/missions.h"
#include "server/rules/rewards/season.h"
#include "server/rules/shop/purchases.h"
#include "server/secrets.h"

#include <algorithm>

namespace Quor::LocalServer {
namespace {

using namespace Models;
using LocalAppConst::TakeoverAuthType;

// Counts bytes and not characters, and limits the language in a login as well as the nickname.
constexpr std::size_t MaxNameBytes = 64;
constexpr std::size_t DeleteCodeLength = 8;
constexpr TakeoverAuthType Providers[] = {TakeoverAuthType::Line, TakeoverAuthType::GooglePlay,
                                          TakeoverAuthType::SignInWithApple, TakeoverAuthType::GameCenter};

/// Binds the account to the calling device, and so locks out any other.
SignUpResponse HandToDevice(Player& player, int platformId) {
    const std::string deviceKey = NewToken();
    // The key itself goes out in the reply alone. Replacing the digest makes the key of the former
    // device fail in `Login`.
    player.Account.DeviceKeyDigest = Crypto::Sha256Hex(deviceKey);
    player.User.PlatformId = platformId;
    // Sign-up and takeover take a `Call`, so no wrapper saves the account after them.
    player.Accounts.SaveForGood(player.Account);
    player.Sessions.LogOut(player.User.Id);
    return {.Uuid = deviceKey, .User = player.Account.User};
}

SignUpResponse SignUp(Call& call, const SignUpRequest& request) {
    // Checked before `Create`, so that a refused name leaves no account behind.
    Require(request.Nickname.size() <= MaxNameBytes, Code::InvalidArgument);
    Player player(call, call.Accounts.Create());
    player.User.Nickname = request.Nickname;
    SetUpNewAccount(player);
    return HandToDevice(player, request.PlatformId);
}

void CountLogin(Player& player) {
    User& user = player.User;
    // Login days and the login deed count once a day: a second login finds `LastLoginAt` at or
    // after `DayStart` and skips this block.
    if (const UnixTime last = ToUnix(user.LastLoginAt); last < player.Account.DayStart) {
        ++user.LoginDays;
        CountDeed(player, Deed::LogIn);
        // The streak goes on if the day of the last login reaches up to the start of today. A
        // streak of 4 then becomes 5, and otherwise it starts again at 1.
        user.ContinuousLoginDays = EndOfDay(last) >= StartOfDay(player.Now) ? user.ContinuousLoginDays + 1 : 1;
    }
    // Written after the comparison above, which needs the old time. `RebirthBattle` also compares
    // this value to tell one login from another.
    user.LastLoginAt = ToDate(player.Now);
}

LoginResponse Welcome(Player& player) {
    StartTimeBonus(player);
    auto reply = player.Report<LoginResponse>();
    reply.AgePurchaseLimit = AgePurchaseLimit(player);
    reply.MonthlyPurchased = MonthlyPurchased(player);
    reply.TriggerTutorialIds = player.Account.TriggerTutorialIds;
    // During the tutorial the home screen shows no bonus, so none is used up.
    if (player.User.TutorialState == TutorialEnd) {
        SettleEndedSeasons(player);
        reply.IsReceiveEventAchievementReward = SettleEndedMissions(player);
        // The exchange empties the account's list as it fills the reply, so a converted item is
        // announced in a single login. The caller has to save afterwards.
        reply.ExchangeFromItems = std::exchange(player.Account.ExpiredItems, {});
        reply.ExchangeToItems = std::exchange(player.Account.ItemsForExpired, {});
        reply.ReceiveEventLoginBonusIds = GiveEventLoginBonuses(player);
        reply.UserEventLoginBonuses = RunningEventLoginBonuses(player);
        if (IsLoginBonusDue(player)) {
            AwardLoginBonus(player);
            reply.ReceiveLoginBonusItems = player.TakeAwards();
        }
    }
    return reply;
}

LoginResponse Login(Call& call, const LoginRequest& request) {
    auto account = call.Accounts.Load(request.UserId);
    Require(account, Code::UserNotFound);
    // The request brings the key and the account holds its digest, so the key is hashed before the
    // two are compared.
    Require(Crypto::SecretsEqual(account->DeviceKeyDigest, Crypto::Sha256Hex(request.Uuid.Text())), Code::WrongUuid);
    Require(!call.Scenario.Banned, Code::UserBanned);
    Require(request.Language.size() <= MaxNameBytes, Code::InvalidArgument);

    Player player(call, std::move(*account));
    player.User.Language = request.Language;
    // The round turns before `CountLogin`, which relies on the account's `DayStart`.
    TurnRound(player);
    CountLogin(player);
    LoginResponse reply = Welcome(player);
    // Saved after `Welcome`, which hands out bonuses and empties lists in the account.
    call.Accounts.Save(player.Account);
    call.Sessions.LogOut(player.User.Id); // What one device agrees to must not depend on what another one does.
    // Set after `LogOut`, which would otherwise find this session among those of the account.
    call.Session->AccountId = player.User.Id;
    // A code shown under an earlier login must not delete the account of this one.
    call.Session->DeleteCode.clear();
    return reply;
}

void CheckPassword(Player& player, std::string_view guess) {
    GuessLimit& guesses = player.Sessions.TakeOverGuesses;
    // The lock comes before the comparison, so even the right password is refused while it lasts.
    Require(!guesses.IsLocked(player.User.Id, player.Now), Code::TakeOverAuthenticationError);
    const std::string password = player.Accounts.Decipher(player.Account.TakeOverPassword);
    // An account without a password cannot be taken over by password; without the first test an
    // empty guess would match it.
    if (password.empty() || !Crypto::SecretsEqual(password, guess)) {
        guesses.CountFailure(player.User.Id, player.Now);
        throw Refusal{Code::TakeOverAuthenticationError};
    }
}

/// One refusal for every cause, so that the answer does not tell which ids exist.
template <class Request>
Player FindForTakeOver(Call& call, const Request& request) {
    // The normal way needs an id and a password. With a provider's link, the token alone finds the
    // account.
    const bool isByCode = request.AuthType == static_cast<int>(TakeoverAuthType::Normal);
    const auto id = isByCode ? call.Accounts.FindByTakeOverId(request.TakeOverId)
                             : call.Accounts.FindByLink(request.AuthType, request.IdToken);
    Require(id, Code::TakeOverAuthenticationError);
    Player player(call, call.Accounts.Load(*id).value());
    if (isByCode) {
        CheckPassword(player, request.TakeOverPass);
    }
    return player;
}

// Takes the same path as the takeover itself, so a wrong password here counts towards the same
// limit.
CheckTakeOverDataResponse CheckTakeOverData(Call& call, const CheckTakeOverDataRequest& request) {
    return FindForTakeOver(call, request).Report<CheckTakeOverDataResponse>();
}

SignUpResponse TakeOverData(Call& call, const TakeOverDataRequest& request) {
    Player player = FindForTakeOver(call, request);
    return HandToDevice(player, request.PlatformId);
}

// The password is stored enciphered and not as a digest, because the player can ask to see it
// again.
GetTakeOverCodeResponse GetTakeOverCode(Player& player) {
    return {
        .TakeOverId = player.Accounts.TakeOverIdOf(player.User.Id),
        .TakeOverPass = player.Accounts.Decipher(player.Account.TakeOverPassword),
    };
}

void SetTakeOverPassword(Player& player, const SetTakeOverPasswordRequest& request) {
    // Length is counted in UTF-16 units, so a character outside the basic plane, such as most
    // emoji, counts as two.
    const int length = Utf16Length(request.TakeOverPass);
    Require(length >= LocalAppConst::TakeOverPassCharacterMin && length <= LocalAppConst::TakeOverPassCharacterMax,
            Code::TakeOverPasswordInvalid);
    player.Account.TakeOverPassword = player.Accounts.Encipher(request.TakeOverPass);
}

ConnectExtAccountResponse ListLinks(Player& player) {
    ConnectExtAccountResponse reply;
    for (const TakeoverAuthType provider : Providers) {
        if (player.Accounts.IsLinked(player.User.Id, static_cast<int>(provider))) {
            reply.ConnectAuthTypeList.push_back(static_cast<int>(provider));
        }
    }
    return reply;
}

/// There is no provider to ask, so the token itself stands for the identity.
ConnectExtAccountResponse Link(Player& player, const ConnectExtAccountRequest& request) {
    // `Providers` leaves out the normal type, so a takeover by password cannot be entered as a
    // link.
    Require(std::ranges::count(Providers, static_cast<TakeoverAuthType>(request.AuthType)), Code::InvalidArgument);
    Require(!request.IdToken.empty(), Code::EmptyArgument);
    const auto owner = player.Accounts.FindByLink(request.AuthType, request.IdToken);
    // A player may link the same token again, but a token that belongs to another account is
    // refused.
    Require(!owner || owner == player.User.Id, Code::UserDuplicated);
    player.Accounts.Link(player.User.Id, request.AuthType, request.IdToken);
    return ListLinks(player);
}

ConnectExtAccountResponse Unlink(Player& player, const DisconnectExtAccountRequest& request) {
    player.Accounts.Unlink(player.User.Id, request.AuthType);
    return ListLinks(player);
}

GetAccountDeleteCodeResponse GetDeleteCode(Player& player) {
    // The code lives in the session and not in the account, and asking again replaces the one
    // before.
    player.Session->DeleteCode = NewCode(DeleteCodeLength);
    return {.DeleteCode = player.Session->DeleteCode};
}

void DeleteAccount(Player& player, const DeleteAccountRequest& request) {
    const std::string& shown = player.Session->DeleteCode;
    // Without the first test, an empty code in the request would match a session in which no code
    // was ever asked for.
    Require(!shown.empty() && Crypto::SecretsEqual(shown, request.DeleteCode), Code::InvalidArgument);
    player.Accounts.Delete(player.User.Id);
    player.Sessions.LogOut(player.User.Id);
}

// Each of these needs a session, the default access. Signing up, logging in and the two takeover
// calls take a `Call`, since no player is logged in yet.
const Endpoints AccountEndpoints{
    {"/account/sign_up", SignUp},
    {"/account/login", Login},
    {"/account/check_take_over_data", CheckTakeOverData},
    {"/account/take_over_data", TakeOverData},
    {"/account/get_take_over_code", GetTakeOverCode},
    {"/account/set_take_over_password", SetTakeOverPassword},
    {"/account/get_connect_ext_account_list", ListLinks},
    {"/account/connect_ext_account", Link},
    {"/account/disconnect_ext_account", Unlink},
    {"/account/get_account_delete_code", GetDeleteCode},
    {"/account/delete_account", DeleteAccount},
};

} // namespace
} // namespace Quor::LocalServer
