#pragma once

#include "engine/async/task.h"

#include <optional>
#include <string>
#include <vector>

namespace Quor {

/// Stands in for LINE's sign-in. Its identity token is "stand-in:line:" and the account's name.
namespace LineService {

struct AccessToken {
    std::string IdTokenJson;
};

void SetChannelId(std::string channelId);

/// Nothing without a channel. The identity token comes only with the scope "openid".
Task<std::optional<AccessToken>> Login(std::vector<std::string> scopes);
Task<bool> Logout();

} // namespace LineService

/// Stands in for a federated sign-in service, which turns any provider's credential into an identity token of its own:
/// "stand-in:", the provider's id, ":" and the account's name.
class FederatedAuth final : public Object {
public:
    static constexpr const char* PlayGamesProviderId = "play-games";
    static constexpr const char* GameCenterProviderId = "game-center";

    struct Credential {
        std::string ProviderId;
        std::string Account;
    };

    /// Whether the service can be used on this device.
    static Task<bool> CheckDependencies();

    static std::optional<Credential> PlayGamesCredential(const std::string& serverAuthCode);
    /// From an identity token that the provider has issued for that nonce.
    static std::optional<Credential> OAuthCredential(const std::string& providerId, const std::string& idToken,
                                                     const std::string& rawNonce);
    static Task<std::optional<Credential>> GameCenterCredential();

    Task<bool> SignIn(Credential credential);
    /// Through the provider's own page.
    Task<bool> SignInWithProvider(std::string providerId, std::vector<std::string> scopes);
    void SignOut() { _user.reset(); }

    /// These concern the user who signed in last, and fail without one.
    Task<std::string> GetIdToken();
    bool IsLinked(const std::string& providerId) const;
    Task<bool> Unlink(std::string providerId);

private:
    std::optional<Credential> _user;
};

} // namespace Quor
