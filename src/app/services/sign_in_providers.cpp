/*
 * Gets from LINE and Google Play Games the proofs of identity that the authentication managers
 * need. LINE's login delivers JSON from which the token is parsed, while Play Games first makes
 * sure of the player's sign-in and then requests a code.
 */
#include "app/services/sign_in_providers.h"

#include "app/services/social_leader_board_manager.h"
#include "platform/services/game_service.h"
#include "platform/services/sign_in.h"
#include "platform/services/stand_in.h"
#include "protocol/wire/formatter.h"

namespace Quor {
namespace {

struct LineIdToken {
    // The key in the JSON starts with a small letter, unlike the field.
    static constexpr std::string_view JsonKeys = "rawString";

    std::string RawString;
    RECORD(RawString)
};

} // namespace

void LineManager::Initialize() {
    LineService::SetChannelId(ServiceSettings::Load().LineChannelId);
}

Task<std::string> LineManager::GetLineIDToken() {
    const auto accessToken = co_await LineService::Login({"profile", "openid"});
    // No access token means that the login did not succeed.
    co_return accessToken ? GetIdTokenToJson(accessToken->IdTokenJson) : "";
}

std::string LineManager::GetIdTokenToJson(const std::string& json) {
    try {
        return Json::Deserialize<LineIdToken>(json).RawString;
    } catch (const Json::ParseError&) {
        // Malformed JSON ends up like a failed login: the caller sees an empty token.
        return {};
    }
}

Task<bool> LineManager::Logout() {
    return LineService::Logout();
}

Task<std::optional<std::string>> GooglePlayGamesManager::GetAuthCode() {
    if (!co_await SocialLeaderBoardManager::SignInWithLocalAccount()) {
        co_return std::nullopt;
    }
    co_return co_await GameService::RequestServerAuthCode();
}

} // namespace Quor
