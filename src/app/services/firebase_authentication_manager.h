#pragma once

#include "platform/services/sign_in.h"
#include "protocol/local_app_const.h"

namespace Quor {

/// Signs in to the federated service through Play Games, Apple or Game Center. Every failure, an unavailable service
/// and any other type give an empty token or false.
class FirebaseAuthenticationManager final : public Object {
public:
    /// Whether the service is available. Until it is, every call checks again.
    Task<bool> Initialize();
    bool IsInitialize() const { return static_cast<bool>(_auth); }

    Task<std::string> GetIDToken(LocalAppConst::TakeoverAuthType type);
    Task<bool> UnlinkAuth(LocalAppConst::TakeoverAuthType type);

    /// With an identity token that is at hand already.
    Task<bool> LoginFirebaseAccountForApple(std::string idToken);
    /// Sixteen random digits and small letters.
    static std::string GeneratePassword();

private:
    using Credential = FederatedAuth::Credential;

    void OnDestroy() override;
    Task<bool> SignIn(LocalAppConst::TakeoverAuthType type);
    Task<bool> SignInWithGooglePlayGames();
    Task<bool> LoginSignInWithAppleForAndroid();
    Task<bool> SignInWithGameCenter();
    Task<bool> PerformSignInWithCredentialAsync(std::optional<Credential> credential);
    Task<bool> UnlinkAsync(std::string providerId);

    Owned<FederatedAuth> _auth;
};

} // namespace Quor
