/*
 * Decides whether the server in use is the one the device's account was noted with, and asks the
 * player when it is not. EnterLocal or Enter sets the identity of the current server, and Ensure
 * compares it with the saved one and saves it once the way is clear. An identity is a hash of the
 * server's secret, or its host name when it has none, with a mark in front when the connection is
 * secure.
 */
#include "title/server_of_account.h"

#include "app/dialogs/common_dialog.h"
#include "base/crypto.h"
#include "persistence/quor_save_utility.h"
#include "persistence/save_keys.h"
#include "persistence/stores/local_user_data_store.h"
#include "platform/http/address.h"
#include "rules/text/text_manager.h"

namespace Quor::ServerOfAccount {
namespace {

constexpr const char* Local = "local";
constexpr std::string_view SecureMark = "https://";

std::string current = Local;
/// As earlier versions noted the server, by its name.
std::string currentByName = Local;

std::string Former() {
    // With nothing saved the current identity is returned, so a device without a note counts as
    // being in the right place.
    return QuorSaveUtility::LoadOrDefault<std::string>(SaveKeys::ServerOfAccount, current);
}

/// Nobody changes the secret of the local server by hand, and no account goes back from https to a plain line.
bool MayHaveChangedItsSecret() {
    const std::string former = Former();
    // A note with the https mark and a current identity without it give false, as does the local
    // server on either side.
    return former != Local && current != Local && (!former.starts_with(SecureMark) || current.starts_with(SecureMark));
}

Task<bool> AskWhetherItIsTheSame() {
    CommonDialogParameter question{.DialogSize = Size::Medium,
                                   .IsError = true,
                                   .Title = TextManager::Get("other_server_title"),
                                   .Message = TextManager::Get("other_server_message"),
                                   .NegativeButtonText = TextManager::Get("other_server_back_button")};
    // Otherwise the dialog has no positive button, and offers only the way back.
    if (MayHaveChangedItsSecret()) {
        question.Message += TextManager::Get("other_server_secret_message");
        question.PositiveButtonText = TextManager::Get("other_server_same_button");
    }
    return CommonDialog::Ask(Share(std::move(question)));
}

} // namespace

void EnterLocal() {
    current = currentByName = Local;
}

void Enter(const std::string& address, const std::string& hashSecret) {
    const std::string mark(Http::IsSecure(address) ? SecureMark : "");
    currentByName = mark + Http::HostOf(address);
    // The host is left out when there is a secret, so a server that moves to another name keeps
    // its identity.
    current = hashSecret.empty() ? currentByName : mark + Crypto::Sha256Hex(hashSecret);
}

bool IsHere() {
    const std::string former = Former();
    const auto isNoted = [&](const std::string& identity) {
        // The second comparison accepts a server noted without https that now has it. The reverse
        // does not match.
        return former == identity || std::string(SecureMark) + former == identity;
    };
    return isNoted(current) || isNoted(currentByName);
}

Task<bool> Ensure() {
    const auto account = GetDataStore<LocalUserDataStore>();
    // An account that cannot be read still exists and belongs to some server, so it counts too.
    const bool hasAccount = account->LocalUserData.Value() || account->IsUnreadable || account->IsDamaged;
    if (hasAccount && !IsHere() && !co_await AskWhetherItIsTheSame()) {
        co_return false;
    }
    // Also replaces an older note by name with the current identity. After a refusal this is not
    // reached, and the old note stays.
    QuorSaveUtility::Save(SaveKeys::ServerOfAccount, current);
    co_return true;
}

} // namespace Quor::ServerOfAccount
