/*
 * Turns a platform sign-in into a session at the federated service, from which the identity token
 * is read or a provider unlinked. Initialize has to succeed first: it creates `_auth`, whose
 * presence is the only sign that the service is available. The public methods test for it, and the
 * private helpers rely on that test. SignIn picks the provider, and the ones that yield a
 * credential meet in PerformSignInWithCredentialAsync.
 */
#include "app/services/firebase_authentication_manager.h"

#include "app/services/sign_in_providers.h"
#include "app/services/social_leader_board_manager.h"
#include "base/crypto.h"
#include "platform/services/game_service.h"
#include "platform/services/stand_in.h"

namespace Quor {

using LocalAppConst::TakeoverAuthType;

Task<bool> FirebaseAuthenticationManager::Initialize() {
    if (!IsInitialize() && co_await FederatedAuth::CheckDependencies()) {
        _auth = New<FederatedAuth>();
    }
    co_return IsInitialize();
}

Task<std::string> FirebaseAuthenticationManager::GetIDToken(TakeoverAuthType type) {
    // The order matters: SignIn reaches code that uses `_auth`, so the test for it has to come
    // first.
    if (!IsInitialize() || !co_await SignIn(type)) {
        co_return "";
    }
    co_return co_await _auth->GetIdToken();
}

Task<bool> FirebaseAuthenticationManager::UnlinkAuth(TakeoverAuthType type) {
    if (!IsInitialize()) {
        co_return false;
    }
    const bool isSignedIn = co_await SignIn(type);
    if (type == TakeoverAuthType::SignInWithApple) {
        // An earlier sign-in may still stand, so this one need not have succeeded.
        co_return co_await UnlinkAsync(ServiceSettings::Load().AppleProviderId);
    }
    const bool isPlayGames = type == TakeoverAuthType::GooglePlay;
    // Types other than Play Games get the Game Center id here. For a type that SignIn does not
    // know, `isSignedIn` is false, so the id is not used.
    const char* providerId = isPlayGames ? FederatedAuth::PlayGamesProviderId : FederatedAuth::GameCenterProviderId;
    co_return isSignedIn && (co_await UnlinkAsync(providerId));
}

Task<bool> FirebaseAuthenticationManager::LoginFirebaseAccountForApple(std::string idToken) {
    if (!IsInitialize()) {
        co_return false;
    }
    const std::string provider = ServiceSettings::Load().AppleProviderId;
    co_return co_await PerformSignInWithCredentialAsync(
        FederatedAuth::OAuthCredential(provider, idToken, GeneratePassword()));
}

std::string FirebaseAuthenticationManager::GeneratePassword() {
    constexpr std::size_t Length = 16;
    constexpr std::string_view Characters = "0123456789abcdefghijklmnopqrstuvwxyz";
    // Higher bytes would favour the first characters.
    constexpr std::size_t FairBytes = 256 - 256 % Characters.size();
    std::string password;
    while (password.size() < Length) {
        // With 36 characters FairBytes is 252: the bytes 0 to 251 cover each character exactly
        // seven times, and 252 to 255 are drawn again. Byte 40, for example, gives index 4, the
        // character '4'.
        if (const std::uint8_t byte = Crypto::SecureRandom(1).front(); byte < FairBytes) {
            password += Characters[byte % Characters.size()];
        }
    }
    return password;
}

// The game service is signed out even when `_auth` was never created, because its sign-in does not
// depend on the federated service.
void FirebaseAuthenticationManager::OnDestroy() {
    if (_auth) {
        _auth->SignOut();
    }
    GameService::SignOut();
}

// Call it only after IsInitialize has been tested. LINE has no case here and ends in the default,
// since AuthManager handles it elsewhere.
Task<bool> FirebaseAuthenticationManager::SignIn(TakeoverAuthType type) {
    switch (type) {
    case TakeoverAuthType::GooglePlay:
        co_return co_await SignInWithGooglePlayGames();
    case TakeoverAuthType::SignInWithApple:
        co_return co_await LoginSignInWithAppleForAndroid();
    case TakeoverAuthType::GameCenter:
        co_return co_await SignInWithGameCenter();
    default:
        co_return false;
    }
}

Task<bool> FirebaseAuthenticationManager::SignInWithGooglePlayGames() {
    const std::optional<std::string> code = co_await GooglePlayGamesManager::GetAuthCode();
    if (!code) {
        co_return false;
    }
    co_return co_await PerformSignInWithCredentialAsync(FederatedAuth::PlayGamesCredential(*code));
}

Task<bool> FirebaseAuthenticationManager::LoginSignInWithAppleForAndroid() {
    // This is no coroutine: it hands the service's own task to the caller. The service runs the
    // whole sign-in, so no credential passes through this class.
    return _auth->SignInWithProvider(ServiceSettings::Load().AppleProviderId, {"name"});
}

Task<bool> FirebaseAuthenticationManager::SignInWithGameCenter() {
    // The credential is requested only once the player is signed in at the game service.
    if (!co_await SocialLeaderBoardManager::SignInWithLocalAccount()) {
        co_return false;
    }
    co_return co_await PerformSignInWithCredentialAsync(co_await FederatedAuth::GameCenterCredential());
}

// Takes an optional so that callers can pass on a credential they failed to get, which then counts
// as a failed sign-in.
Task<bool> FirebaseAuthenticationManager::PerformSignInWithCredentialAsync(std::optional<Credential> credential) {
    if (!credential) {
        co_return false;
    }
    co_return co_await _auth->SignIn(*credential);
}

Task<bool> FirebaseAuthenticationManager::UnlinkAsync(std::string providerId) {
    // A provider that is not linked gives false without a request to unlink it.
    if (!_auth->IsLinked(providerId)) {
        co_return false;
    }
    co_return co_await _auth->Unlink(providerId);
}

} // namespace Quor
