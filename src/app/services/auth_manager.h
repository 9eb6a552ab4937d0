#pragma once

#include "framework/core/singleton.h"
#include "protocol/local_app_const.h"

namespace Quor {

class FirebaseAuthenticationManager;

/// Proves to the game server that the player controls an outside account, for linking and take-over.
class AuthManager final : public Singleton<AuthManager> {
public:
    AuthManager();

    Task<> Initialize();

    /// Runs the provider's sign-in. Empty when that failed or was cancelled, and for a type without a provider.
    Task<std::string> GetAuthenticationIdToken(LocalAppConst::TakeoverAuthType authType);

    /// Signs out of, or unlinks, the outside account on this device. The server is not told.
    Task<bool> UnLinkAuthentication(LocalAppConst::TakeoverAuthType type);

private:
    Owned<FirebaseAuthenticationManager> _firebaseManager;
    bool _isInitialize = false;
};

} // namespace Quor
