/*
 * Turns text into a name by way of UTF-16 bytes, AES, Base64 and percent-encoding, and back by the
 * reverse steps. The key and vector come from the settings, not from the call, so changing either
 * one changes the name of every save.
 */
#include "framework/save/encrypt_utility.h"

#include "base/crypto.h"
#include "base/text.h"
#include "framework/framework_settings.h"

#include <climits>

namespace Quor::Kestrel {
namespace {

Bytes ToLittleEndian(std::u16string_view units) {
    Bytes bytes;
    for (const char16_t unit : units) {
        // The low byte goes first: U+3042 becomes 42 30 in hexadecimal.
        bytes.push_back(static_cast<std::uint8_t>(unit));
        bytes.push_back(static_cast<std::uint8_t>(unit >> CHAR_BIT));
    }
    return bytes;
}

std::u16string FromLittleEndian(ByteView bytes) {
    std::u16string units;
    // Adding to the index, not subtracting from the size, keeps empty input from wrapping round.
    // An odd last byte is dropped.
    for (std::size_t index = 0; index + 1 < bytes.size(); index += 2) {
        units += static_cast<char16_t>(bytes[index] | bytes[index + 1] << CHAR_BIT);
    }
    return units;
}

} // namespace

std::string EncryptUtility::Encrypt(std::string_view text) {
    const SaveCipherSettings& settings = FrameworkSettings::Object().SaveCipher;
    const Bytes plain = ToLittleEndian(ToUtf16(text));
    // Base64 can contain "/", which would split a path, so percent-encoding comes last.
    return PercentEncode(ToBase64(Crypto::AesEncrypt(plain, AsBytes(settings.NameKey), AsBytes(settings.NameVector))));
}

std::string EncryptUtility::Decrypt(std::string_view text) {
    const SaveCipherSettings& settings = FrameworkSettings::Object().SaveCipher;
    const Bytes cipher = FromBase64(PercentDecode(text));
    return ToUtf8(
        FromLittleEndian(Crypto::AesDecrypt(cipher, AsBytes(settings.NameKey), AsBytes(settings.NameVector))));
}

std::string EncryptUtility::CalcSha256(ByteView bytes) {
    return Crypto::Sha256Hex(bytes);
}

std::string EncryptUtility::CalcSha256(std::string_view text) {
    return Crypto::Sha256Hex(text);
}

} // namespace Quor::Kestrel
