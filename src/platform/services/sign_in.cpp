#include "platform/services/sign_in.h"

#include "base/crypto.h"
#include "engine/async/wait.h"
#include "platform/services/game_service.h"
#include "platform/services/stand_in.h"

#include <algorithm>

namespace Quor {
namespace {

std::string lineChannelId;

std::string IdentityToken(const std::string& providerId, const std::string& account) {
    return "stand-in:" + providerId + ":" + PercentEncode(account);
}

void AnnounceSignIn(const std::string& account) {
    StandIn::Announce("Signed in as \"" + account + "\". No real account was contacted.");
}

} // namespace

void LineService::SetChannelId(std::string channelId) {
    lineChannelId = std::move(channelId);
}

Task<std::optional<LineService::AccessToken>> LineService::Login(std::vector<std::string> scopes) {
    co_await NextFrame();
    // No channel means no login at all, unlike the empty token below, which is a login without an
    // identity.
    if (lineChannelId.empty()) {
        co_return std::nullopt;
    }
    const std::string account = StandIn::AccountName();
    AnnounceSignIn(account);
    if (std::ranges::find(scopes, "openid") == scopes.end()) {
        co_return AccessToken{};
    }
    co_return AccessToken{R"({"rawString":")" + IdentityToken("line", account) + R"("})"};
}

Task<bool> LineService::Logout() {
    co_await NextFrame();
    co_return true;
}

Task<bool> FederatedAuth::CheckDependencies() {
    co_return true;
}

std::optional<FederatedAuth::Credential> FederatedAuth::PlayGamesCredential(const std::string& serverAuthCode) {
    if (serverAuthCode.empty()) {
        return std::nullopt;
    }
    // The code serves as the account, since `RequestServerAuthCode` hands out the account's name.
    return Credential{PlayGamesProviderId, serverAuthCode};
}

std::optional<FederatedAuth::Credential>
FederatedAuth::OAuthCredential(const std::string& providerId, const std::string& idToken, const std::string& rawNonce) {
    // Both must be present, but their content is not looked at.
    if (idToken.empty() || rawNonce.empty()) {
        return std::nullopt;
    }
    return Credential{providerId, StandIn::AccountName()};
}

Task<std::optional<FederatedAuth::Credential>> FederatedAuth::GameCenterCredential() {
    if (!GameService::IsAuthenticated()) {
        co_return std::nullopt;
    }
    co_return Credential{GameCenterProviderId, StandIn::AccountName()};
}

Task<bool> FederatedAuth::SignIn(Credential credential) {
    co_await NextFrame();
    AnnounceSignIn(credential.Account);
    // Replaces whoever was signed in before.
    _user = std::move(credential);
    co_return true;
}

Task<bool> FederatedAuth::SignInWithProvider(std::string providerId, std::vector<std::string>) {
    // Hands on the task of `SignIn` and is no coroutine itself. The scopes are ignored.
    return SignIn({std::move(providerId), StandIn::AccountName()});
}

Task<std::string> FederatedAuth::GetIdToken() {
    co_return _user ? IdentityToken(_user->ProviderId, _user->Account) : "";
}

bool FederatedAuth::IsLinked(const std::string& providerId) const {
    return _user && _user->ProviderId == providerId;
}

Task<bool> FederatedAuth::Unlink(std::string providerId) {
    if (!IsLinked(providerId)) {
        co_return false;
    }
    // Only one provider is held at a time, so unlinking it leaves no user.
    SignOut();
    co_return true;
}

} // namespace Quor
