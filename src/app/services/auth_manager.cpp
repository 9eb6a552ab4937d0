/*
 * Routes each request by account type: LINE goes to LineManager, and the other types go to the
 * Firebase manager that this class owns.
 */
#include "app/services/auth_manager.h"

#include "app/services/firebase_authentication_manager.h"
#include "app/services/sign_in_providers.h"
#include "app/services/social_leader_board_manager.h"

namespace Quor {

using LocalAppConst::TakeoverAuthType;

AuthManager::AuthManager() : _firebaseManager(New<FirebaseAuthenticationManager>()) {}

// The flag is set whether or not the sign-ins succeeded, so these steps are not repeated after a
// failure.
Task<> AuthManager::Initialize() {
    if (_isInitialize) {
        co_return;
    }
    LineManager::Initialize();
    co_await SocialLeaderBoardManager::SignInWithLocalAccount();
    co_await _firebaseManager->Initialize();
    _isInitialize = true;
}

Task<std::string> AuthManager::GetAuthenticationIdToken(TakeoverAuthType authType) {
    // Tries again in case the service was unavailable earlier. Once it is available, this returns
    // without another check.
    co_await _firebaseManager->Initialize();
    if (authType == TakeoverAuthType::Line) {
        co_return co_await LineManager::GetLineIDToken();
    }
    co_return co_await _firebaseManager->GetIDToken(authType);
}

Task<bool> AuthManager::UnLinkAuthentication(TakeoverAuthType type) {
    co_await _firebaseManager->Initialize();
    if (type == TakeoverAuthType::Line) {
        co_return co_await LineManager::Logout();
    }
    co_return co_await _firebaseManager->UnlinkAuth(type);
}

} // namespace Quor
