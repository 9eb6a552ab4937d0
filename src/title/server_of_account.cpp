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

constexpr std::string_view SecureMark = "https://";

std::string current = Local;

std::string Former() {
    return QuorSaveUtility::LoadOrDefault<std::string>(SaveKeys::ServerOfAccount, current);
}

/// Nobody changes the secret of the local server by hand, and no account goes back from https to a plain line.
bool MayHaveChangedItsSecret() {
    const std::string former = Former();
    return former != Local && current != Local && (!former.starts_with(SecureMark) || current.starts_with(SecureMark));
}

Task<bool> AskWhetherItIsTheSame() {
    CommonDialogParameter question{.DialogSize = Size::Medium,
                                   .IsError = true,
                                   .Title = TextManager::Get("other_server_title"),
                                   .Message = TextManager::Get("other_server_message"),
                                   .NegativeButtonText = TextManager::Get("other_server_back_button")};
    if (MayHaveChangedItsSecret()) {
        question.Message += TextManager::Get("other_server_secret_message");
        question.PositiveButtonText = TextManager::Get("other_server_same_button");
    }
    return CommonDialog::Ask(Share(std::move(question)));
}

} // namespace

std::string IdentityOf(const std::string& address, const std::string& hashSecret) {
    const std::string mark(Http::IsSecure(address) ? SecureMark : "");
    return mark + (hashSecret.empty() ? Http::HostOf(address) : Crypto::Sha256Hex(hashSecret));
}

void Enter(std::string identity) {
    current = std::move(identity);
}

bool IsHere() {
    const std::string former = Former();
    return former == current || std::string(SecureMark) + former == current;
}

Task<bool> Ensure() {
    const auto account = GetDataStore<LocalUserDataStore>();
    const bool hasAccount = account->LocalUserData.Value() || account->IsUnreadable || account->IsDamaged;
    if (hasAccount && !IsHere() && !co_await AskWhetherItIsTheSame()) {
        co_return false;
    }
    QuorSaveUtility::Save(SaveKeys::ServerOfAccount, current);
    co_return true;
}

} // namespace Quor::ServerOfAccount
