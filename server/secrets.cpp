/*
 * Draws tokens, keys and codes from the secure random source, and keeps one token in a file across
 * restarts. Reading that file also brings a token stored without a digest into the form with one.
 */
#include "server/secrets.h"

#include "base/crypto.h"
#include "base/files.h"
#include "base/log.h"
#include "base/twin_file.h"

#include <filesystem>

namespace Quor::LocalServer {
namespace {

constexpr std::size_t TokenBytes = 16;
constexpr std::size_t TokenLength = 2 * TokenBytes;
// Base64 turns 3 bytes into 4 characters, so 12 bytes give 16 without padding.
constexpr std::size_t BytesBehindSixteenCharacters = 12;
/// Its size divides 256, so no character is likelier than another.
constexpr std::string_view CodeAlphabet = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";

} // namespace

std::string NewToken() {
    return ToHex(Crypto::SecureRandom(TokenBytes));
}

std::string NewCipherKey() {
    return ToBase64(Crypto::SecureRandom(BytesBehindSixteenCharacters));
}

std::string NewCode(std::size_t length) {
    std::string code;
    for (const std::uint8_t byte : Crypto::SecureRandom(length)) {
        // With 32 characters, each stands for 8 byte values: 1, 33, 65 and so on all give "B".
        code += CodeAlphabet[byte % CodeAlphabet.size()];
    }
    return code;
}

void MakePrivateFolder(const std::string& path) {
    if (Files::FolderExists(path)) {
        return;
    }
    Files::CreateFolder(path);
    std::filesystem::permissions(path, std::filesystem::perms::owner_all);
}

std::string ReadOrCreateToken(const std::string& path) {
    const TwinFile file(path, ".copy", Files::FolderOf(path) + "/damaged");
    std::string token;
    bool hasDigest = false;
    const bool isRead = file.Read([&](ByteView content) {
        // Earlier versions stored the token alone.
        hasDigest = content.size() != TokenLength;
        token = AsText(hasDigest ? CheckDigest(content, DigestPlace::Front) : content);
        return hasDigest;
    });
    // A token read with its digest needs no writing. A bare one is kept and written again below.
    if (isRead && hasDigest) {
        return token;
    }
    try {
        token = isRead ? token : NewToken();
        file.Write(AddDigest(AsBytes(token), DigestPlace::Front));
    } catch (const FileError& error) {
        // A new token that cannot be stored would be lost at the next start, so the error goes on.
        // One that was read is still usable, and a warning is enough.
        if (!isRead) {
            throw;
        }
        Log::Warning(error.what());
    }
    return token;
}

} // namespace Quor::LocalServer
