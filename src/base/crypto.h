#pragma once

#include "base/bytes.h"

#include <stdexcept>
#include <string>
#include <string_view>

namespace Quor {

/// A key has the wrong size, or data does not decrypt with it.
class CryptoError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

namespace Crypto {

constexpr std::size_t AesBlockSize = 16;

/// AES-CBC, padded by PKCS#7. Takes a key of 16, 24 or 32 bytes and a vector of 16.
Bytes AesEncrypt(ByteView plain, ByteView key, ByteView vector);
Bytes AesDecrypt(ByteView cipher, ByteView key, ByteView vector);

/// PBKDF2 with HMAC-SHA1.
Bytes DeriveKey(std::string_view passphrase, ByteView salt, int iterations, std::size_t size);

/// The block before the payload: zeros in files of our own, which thus tell a wrong pass phrase.
enum class Filler { Zeros, Anything };

/// The encrypted file format of saves and master tables, described in docs/framework.md.
Bytes Seal(ByteView payload, std::string_view passphrase);
Bytes Unseal(ByteView file, std::string_view passphrase, Filler filler = Filler::Zeros);

Bytes Sha256(ByteView data);

/// 64 lower-case hexadecimal digits.
std::string Sha256Hex(ByteView data);
std::string Sha256Hex(std::string_view text);

Bytes SecureRandom(std::size_t size);

/// Takes the same time wherever two secrets of one length differ.
bool SecretsEqual(std::string_view left, std::string_view right);

} // namespace Crypto

/// Lower case, without separators.
std::string ToHex(ByteView data);

/// The standard alphabet with padding. Decoding skips white space and throws `FormatError` for other stray characters.
std::string ToBase64(ByteView data);
Bytes FromBase64(std::string_view text);

/// Escapes all but the unreserved characters of RFC 3986. Decoding copies a malformed escape as it stands.
std::string PercentEncode(std::string_view text);
std::string PercentDecode(std::string_view text);

} // namespace Quor
