/*
 * Enciphers and deciphers message bodies, hashes requests, and frames replies. `OpenRequest`
 * strips the JSON and the outer Base64 before it calls `Decrypt`, which expects exactly that form.
 * `MakeReply` goes the other way and either enciphers the payload or splices it into the head.
 */
#include "protocol/wire/envelope.h"

#include "base/crypto.h"
#include "base/text.h"
#include "protocol/wire/api_response.h"
#include "protocol/wire/formatter.h"

#include <algorithm>

namespace Quor::Kestrel::Network::Wire {
namespace {

/// What a plain reply holds beside its payload.
struct PlainReplyHead {
    // `ResponseFormat` would not do here, because every member is written and a plain reply would
    // carry a null `crypt`.
    int ResultCode = 0;
    DateTime Time;
    RECORD(ResultCode, Time)
};

// Characters after the sixteenth are ignored. Sixteen characters make sixteen bytes only if all of
// them are ASCII, hence the second check.
ByteView KeyBytes(std::string_view key) {
    if (key.size() < KeyLength) {
        throw std::invalid_argument("The cipher key is too short");
    }
    const ByteView bytes = AsBytes(key.substr(0, KeyLength));
    constexpr std::uint8_t LastAscii = 0x7f;
    if (std::ranges::max(bytes) > LastAscii) {
        throw CryptoError("The cipher key does not have the size of an AES-128 key");
    }
    return bytes;
}

/// Joins the members of two compact objects, of which the first is not empty.
std::string MergeObjects(std::string first, std::string_view second) {
    // Without this case the result would end in a comma. Otherwise {"a":1} and {"b":2} become
    // {"a":1,"b":2}: the first closing brace turns into the comma, and the second opening brace is
    // dropped.
    if (second.empty() || second == "{}") {
        return first;
    }
    first.back() = ',';
    return first.append(second.substr(1));
}

} // namespace

std::string Encrypt(std::string_view body, std::string_view key) {
    return Encrypt(body, key, AsText(Crypto::SecureRandom(IvLength)));
}

// `iv` must be `IvLength` bytes long, since `Decrypt` splits there. A cipher text of 16 bytes
// becomes 24 characters, 40 with the vector, and 56 after the outer Base64.
std::string Encrypt(std::string_view body, std::string_view key, std::string_view iv) {
    const Bytes cipherText = Crypto::AesEncrypt(AsBytes(body), KeyBytes(key), AsBytes(iv));
    return ToBase64(AsBytes(std::string(iv) + ToBase64(cipherText)));
}

std::string Decrypt(std::string_view envelope, std::string_view key) {
    if (envelope.size() < IvLength) {
        throw FormatError("The envelope is shorter than its vector");
    }
    const Bytes cipherText = FromBase64(envelope.substr(IvLength));
    const Bytes plain = Crypto::AesDecrypt(cipherText, KeyBytes(key), AsBytes(envelope.substr(0, IvLength)));
    return std::string(AsText(plain));
}

// An empty part loses its separator too: path "/a", no body, session "s" and secret "k" are hashed
// as "/a s k".
std::string CreateHash(std::string_view path, std::string_view body, std::string_view sessionId,
                       std::string_view secret) {
    std::string input = std::string(path) + ' ';
    for (const std::string_view part : {body, sessionId}) {
        if (!part.empty()) {
            input.append(part).push_back(' ');
        }
    }
    return Crypto::Sha256Hex(input.append(secret));
}

std::string OpenRequest(std::string body, std::string_view key) {
    const auto request = Json::Deserialize<CryptRequest>(std::move(body));
    return Decrypt(AsText(FromBase64(request.Crypt)), key);
}

std::string MakeReply(int resultCode, DateTime time, std::string_view payload, const NullableText& key) {
    if (key.IsNull()) {
        return MergeObjects(Json::Serialize(PlainReplyHead{resultCode, time}), payload);
    }
    return Json::Serialize(ResponseFormat{resultCode, Encrypt(payload, key), time});
}

} // namespace Quor::Kestrel::Network::Wire
