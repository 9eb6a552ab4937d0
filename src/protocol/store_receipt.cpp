/*
 * Hashes its input to SHA-256 hex; user 7, for instance, is hashed as the text "user_id=7".
 */
#include "protocol/store_receipt.h"

#include "base/crypto.h"

namespace Quor {

std::string StoreSignatureOf(std::string_view receipt) {
    return Crypto::Sha256Hex(receipt);
}

std::string ObfuscatedAccountIdOf(std::int64_t userId) {
    return Crypto::Sha256Hex("user_id=" + std::to_string(userId));
}

} // namespace Quor
