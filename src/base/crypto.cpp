/*
 * Wraps OpenSSL's AES-CBC, PBKDF2, SHA-256 and random bytes in functions that throw `CryptoError`
 * when a call fails, and adds hexadecimal, Base64 and percent coding of text. `Seal` and `Unseal`
 * combine these parts: a random header holds the salt and the initialisation vector, the key comes
 * from the pass phrase and that salt, and the encrypted data follows the header. Both take the
 * same path through `RunSealCipher`, so the two directions cannot drift apart in how they split
 * the header or derive the key.
 */
#include "base/crypto.h"

#include "base/text.h"

#include <algorithm>
#include <charconv>
#include <climits>
#include <memory>

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <openssl/sha.h>

namespace Quor {
namespace {

using Crypto::AesBlockSize;

// The header of a sealed file has 16 + 16 = 32 bytes, salt first. None of these values is written
// into the file, so changing one makes existing files unreadable.
constexpr std::size_t SaltSize = 16;
constexpr std::size_t SealHeaderSize = SaltSize + AesBlockSize;
constexpr std::size_t SealKeySize = 16;
constexpr int SealIterations = 1000;

constexpr std::size_t Base64GroupBytes = 3;
constexpr std::size_t Base64GroupDigits = 4;

// The numbers go to `EVP_CipherInit` as its direction argument, where 0 decrypts and 1 encrypts.
enum class Direction { Decrypt = 0, Encrypt = 1 };

void Require(bool succeeded, const char* failure) {
    if (!succeeded) {
        throw CryptoError(failure);
    }
}

// OpenSSL takes lengths as `int`. Below half of its range, output that grows by a cipher block or
// by the third that Base64 adds still fits.
int LengthOf(ByteView data) {
    Require(data.size() < INT_MAX / 2, "the data is too large");
    return static_cast<int>(data.size());
}

// Picks AES-128, AES-192 or AES-256 by a key of 16, 24 or 32 bytes. Any other size throws before
// OpenSSL gets a pointer to the key, which it would read to the cipher's full length.
const EVP_CIPHER* CipherFor(ByteView key) {
    for (const EVP_CIPHER* cipher : {EVP_aes_128_cbc(), EVP_aes_192_cbc(), EVP_aes_256_cbc()}) {
        if (EVP_CIPHER_get_key_length(cipher) == LengthOf(key)) {
            return cipher;
        }
    }
    throw CryptoError("the key has the wrong size");
}

Bytes RunAes(Direction direction, ByteView input, ByteView key, ByteView vector) {
    Require(vector.size() == AesBlockSize, "the initialisation vector has the wrong size");
    // The owner frees the context also when one of the checks below throws.
    const std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> owner(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    EVP_CIPHER_CTX* context = owner.get();
    Require(context != nullptr, "the cipher is not available");
    Require(EVP_CipherInit(context, CipherFor(key), key.data(), vector.data(), static_cast<int>(direction)) == 1,
            "the cipher is not available");

    // Encryption adds 1 to 16 bytes of padding: 20 bytes become 32, and 32 become 48. One spare
    // block is therefore enough.
    Bytes output(input.size() + AesBlockSize);
    int bodySize = 0;
    int tailSize = 0;
    // The update must come first, because its `bodySize` tells where the last block goes. When
    // decrypting, the final call checks the padding and fails if it is wrong or the input is not
    // made of whole blocks.
    Require(EVP_CipherUpdate(context, output.data(), &bodySize, input.data(), LengthOf(input)) == 1 &&
                EVP_CipherFinal_ex(context, output.data() + bodySize, &tailSize) == 1,
            "the data is damaged or the key is wrong");
    output.resize(static_cast<std::size_t>(bodySize) + static_cast<std::size_t>(tailSize));
    return output;
}

// `header` must be exactly the salt and the vector: what follows the salt is taken as the vector,
// and `RunAes` rejects any length but 16.
Bytes RunSealCipher(Direction direction, ByteView input, ByteView header, std::string_view passphrase) {
    const Bytes key = Crypto::DeriveKey(passphrase, header.first(SaltSize), SealIterations, SealKeySize);
    return RunAes(direction, input, key, header.subspan(SaltSize));
}

bool IsUnreserved(char character) {
    const bool isLetter = (character >= 'a' && character <= 'z') || (character >= 'A' && character <= 'Z');
    const bool isDigit = character >= '0' && character <= '9';
    return isLetter || isDigit || Contains("-._~", {&character, 1});
}

// Gives the byte of an escape such as "%2F", or nothing if the text is shorter, as "%4" at the end
// of a text is. Parsing has to reach the end, so "%4G" is refused too.
std::optional<char> ReadEscape(std::string_view escape) {
    constexpr int Hexadecimal = 16;
    if (escape.size() != 3 || escape.front() != '%') {
        return std::nullopt;
    }
    unsigned char byte = 0;
    const char* end = escape.data() + escape.size();
    if (std::from_chars(escape.data() + 1, end, byte, Hexadecimal).ptr != end) {
        return std::nullopt;
    }
    return static_cast<char>(byte);
}

} // namespace

Bytes Crypto::AesEncrypt(ByteView plain, ByteView key, ByteView vector) {
    return RunAes(Direction::Encrypt, plain, key, vector);
}

Bytes Crypto::AesDecrypt(ByteView cipher, ByteView key, ByteView vector) {
    return RunAes(Direction::Decrypt, cipher, key, vector);
}

Bytes Crypto::DeriveKey(std::string_view passphrase, ByteView salt, int iterations, std::size_t size) {
    Bytes key(size);
    Require(PKCS5_PBKDF2_HMAC_SHA1(passphrase.data(), LengthOf(AsBytes(passphrase)), salt.data(), LengthOf(salt),
                                   iterations, LengthOf(key), key.data()) == 1,
            "the key could not be derived");
    return key;
}

// An empty payload gives 16 bytes of filler, 32 after padding and a file of 64 with the header.
// That is the least that `Unseal` accepts.
Bytes Crypto::Seal(ByteView payload, std::string_view passphrase) {
    Bytes plain(AesBlockSize);
    plain.insert(plain.end(), payload.begin(), payload.end());

    // Salt and vector are drawn anew for each call, so sealing one payload twice gives different
    // files. The cipher text may be appended only after `RunSealCipher` has used `file` as the
    // bare header.
    Bytes file = SecureRandom(SealHeaderSize);
    const Bytes cipher = RunSealCipher(Direction::Encrypt, plain, file, passphrase);
    file.insert(file.end(), cipher.begin(), cipher.end());
    return file;
}

Bytes Crypto::Unseal(ByteView file, std::string_view passphrase, Filler filler) {
    // This has to precede the split, since `first` needs a whole header. Two cipher blocks also
    // decrypt to at least 16 bytes, so the filler can be skipped without passing the end.
    Require(file.size() >= SealHeaderSize + 2 * AesBlockSize, "the file is cut short");
    Bytes plain =
        RunSealCipher(Direction::Decrypt, file.subspan(SealHeaderSize), file.first(SealHeaderSize), passphrase);

    // One wrong pass phrase in 256 gives valid padding; the block of zeros tells them all.
    const auto payload = plain.begin() + AesBlockSize;
    Require(filler == Filler::Anything || std::all_of(plain.begin(), payload, [](auto byte) { return byte == 0; }),
            "the data is damaged or the key is wrong");
    plain.erase(plain.begin(), payload);
    return plain;
}

Bytes Crypto::Sha256(ByteView data) {
    Bytes digest(SHA256_DIGEST_LENGTH);
    Require(SHA256(data.data(), data.size(), digest.data()) != nullptr, "SHA-256 is not available");
    return digest;
}

std::string Crypto::Sha256Hex(ByteView data) {
    return ToHex(Sha256(data));
}

std::string Crypto::Sha256Hex(std::string_view text) {
    return Sha256Hex(AsBytes(text));
}

Bytes Crypto::SecureRandom(std::size_t size) {
    Bytes bytes(size);
    Require(RAND_bytes(bytes.data(), LengthOf(bytes)) == 1, "the system has no random bytes");
    return bytes;
}

// The sizes are compared first because `CRYPTO_memcmp` reads the same number of bytes from both
// sides. It does not stop at the first difference.
bool Crypto::SecretsEqual(std::string_view left, std::string_view right) {
    return left.size() == right.size() && CRYPTO_memcmp(left.data(), right.data(), left.size()) == 0;
}

std::string ToHex(ByteView data) {
    constexpr std::string_view Digits = "0123456789abcdef";
    std::string text;
    for (const std::uint8_t byte : data) {
        text += Digits[byte / Digits.size()];
        text += Digits[byte % Digits.size()];
    }
    return text;
}

std::string ToBase64(ByteView data) {
    // Rounds up to whole groups: 4 bytes give (4 + 2) / 3 = 2 groups, hence 8 digits.
    const std::size_t groups = (data.size() + Base64GroupBytes - 1) / Base64GroupBytes;
    std::string text(groups * Base64GroupDigits, '\0');
    // The encoder also writes a zero after the last digit, which falls on the string's own
    // terminator.
    EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()), data.data(), LengthOf(data));
    return text;
}

Bytes FromBase64(std::string_view text) {
    std::string digits(text);
    std::erase_if(digits, [](char character) { return Contains(" \t\r\n", {&character, 1}); });
    // Everything from the first "=" on. Without one, `find` gives `npos`, which `substr` would
    // reject, hence the `min`.
    const std::string_view padding = std::string_view(digits).substr(std::min(digits.find('='), digits.size()));
    // Only nothing, "=" and "==" are beginnings of "==", so a third "=" or a digit after the
    // padding fails.
    const bool isPadded = digits.size() % Base64GroupDigits == 0 && std::string_view("==").starts_with(padding);

    Bytes data(digits.size() / Base64GroupDigits * Base64GroupBytes);
    const ByteView input = AsBytes(digits);
    // The decoder counts padding as data and returns -1 for stray characters. "TQ==" therefore
    // decodes to 3 bytes, of which the two that stand for padding are cut off below.
    if (!isPadded || EVP_DecodeBlock(data.data(), input.data(), LengthOf(input)) != LengthOf(data)) {
        throw FormatError("the text is not Base64");
    }
    data.resize(data.size() - padding.size());
    return data;
}

std::string PercentEncode(std::string_view text) {
    std::string escaped;
    for (const char character : text) {
        if (IsUnreserved(character)) {
            escaped += character;
        } else {
            // Works byte by byte, so a character of several UTF-8 bytes becomes several escapes:
            // "é" gives "%C3%A9".
            escaped += "%" + ToUpper(ToHex(AsBytes({&character, 1})));
        }
    }
    return escaped;
}

std::string PercentDecode(std::string_view text) {
    std::string plain;
    while (!text.empty()) {
        const std::string_view escape = text.substr(0, 3);
        const auto byte = ReadEscape(escape);
        plain += byte.value_or(text.front());
        // After a malformed escape only one character is passed, because a valid escape may start
        // at the next one: "%%41" becomes "%A".
        text.remove_prefix(byte ? escape.size() : 1);
    }
    return plain;
}

} // namespace Quor
