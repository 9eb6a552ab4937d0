#pragma once

#include "base/date_time.h"
#include "base/nullable_text.h"

#include <cstddef>
#include <string>
#include <string_view>

/// The cipher, signature and framing that client and server have to agree on, byte for byte.
namespace Quor::Kestrel::Network::Wire {

inline constexpr const char* SessionIdKey = "X-APPS-SESSIONID";
inline constexpr const char* MasterDataVersionHashKey = "X-APPS-MASTERDATA-VERSIONHASH";
inline constexpr const char* RequestHashKey = "X-APPS-REQUESTHASH";
inline constexpr const char* AssetBundleVersionHashKey = "X-APPS-ASSETBUNDLE-VERSIONHASH";
inline constexpr const char* ClientVersionKey = "X-APPS-CLIENT-VERSION";
inline constexpr const char* PlatformIdKey = "X-APPS-PLATFORM-ID";

inline constexpr const char* JsonContentType = "application/json";

inline constexpr std::size_t IvLength = 16;
inline constexpr std::size_t KeyLength = 16;

/// Base64(vector + Base64(AES-128-CBC of the body)), under the first 16 characters of the key and a fresh vector.
std::string Encrypt(std::string_view body, std::string_view key);
std::string Encrypt(std::string_view body, std::string_view key, std::string_view iv);

/// Takes an envelope whose outer Base64 has been decoded.
std::string Decrypt(std::string_view envelope, std::string_view key);

/// `body` is what is sent, so the envelope when there is one.
std::string CreateHash(std::string_view path, std::string_view body, std::string_view sessionId,
                       std::string_view secret);

/// For the server: the JSON inside an enciphered request body.
std::string OpenRequest(std::string body, std::string_view key);

/// For the server: a whole reply around `payload`, a compact JSON object. It is enciphered unless `key` is null.
std::string MakeReply(int resultCode, DateTime time, std::string_view payload, const NullableText& key);

} // namespace Quor::Kestrel::Network::Wire
