/*
 * Seals and unseals whole files in memory. Both directions share one fallback, so a file written
 * without a password also reads back without one while the pass phrase stays the same.
 */
#include "framework/save/crypto_file_stream.h"

#include "base/crypto.h"
#include "framework/framework_settings.h"

namespace Quor::Kestrel {
namespace {

std::string_view OrDefault(std::string_view password) {
    // The result is a view and must not outlive the string behind it.
    return password.empty() ? FrameworkSettings::Object().SaveCipher.Passphrase : password;
}

} // namespace

Bytes CryptoFileStream::Write(ByteView payload, std::string_view password) {
    return Crypto::Seal(payload, OrDefault(password));
}

Bytes CryptoFileStream::Read(ByteView file, std::string_view password) {
    return Crypto::Unseal(file, OrDefault(password));
}

} // namespace Quor::Kestrel
