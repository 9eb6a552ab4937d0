/*
 * Makes, reads, checks and writes the profile with the secrets that server and clients share.
 * `Read` takes one file, while `ReadTwin` and `WriteTwice` keep a file and its copy. Both readers
 * go through `Parse`, which refuses secrets that do not match their digest.
 */
#include "server/profile.h"

#include "base/crypto.h"
#include "base/twin_file.h"
#include "protocol/wire/envelope.h"
#include "server/json_file.h"
#include "server/secrets.h"

namespace Quor::LocalServer {
namespace {

TwinFile TwinsOf(const std::string& path) {
    return {path, ".copy", Files::FolderOf(path) + "/damaged"};
}

std::string DigestOf(const Profile& profile) {
    return Crypto::Sha256Hex(profile.HashSecret + profile.CryptoCommonKey);
}

Profile Parse(std::string json) {
    auto profile = Json::Deserialize<Profile>(std::move(json));
    // An empty digest passes here, so that `Read` accepts a profile written by hand.
    if (!profile.SecretsDigest.empty() && profile.SecretsDigest != DigestOf(profile)) {
        throw Json::ParseError(
            "the secrets do not match SecretsDigest. Whoever changes them by hand removes SecretsDigest too");
    }
    return profile;
}

} // namespace

Profile Profile::Generate() {
    Profile profile;
    profile.HashSecret = NewToken();
    profile.CryptoCommonKey = NewCipherKey();
    return profile;
}

Profile Profile::Read(const std::string& path) {
    try {
        return Parse(Files::ReadText(path));
    } catch (const Json::ParseError& error) {
        throw FileError(path + ": " + error.what());
    }
}

void Profile::CheckKey() const {
    if (RequestEncryption && CryptoCommonKey.size() < Kestrel::Network::Wire::KeyLength) {
        throw std::runtime_error("the profile's CryptoCommonKey needs at least 16 characters");
    }
}

std::optional<Profile> Profile::ReadTwin(const std::string& path) {
    const TwinFile twins = TwinsOf(path);
    if (!twins.Exists()) {
        return std::nullopt;
    }
    Profile profile;
    const auto read = [&](ByteView content) {
        profile = Parse(std::string(AsText(content)));
        // Stricter than `Read`: content without a digest is not accepted, since `WriteTwice` puts
        // one in.
        return !profile.SecretsDigest.empty();
    };
    const bool isRead = twins.Read(read, TwinFile::IfLost::Leave);
    if (!isRead) {
        throw FileError(path + " and its copy are damaged. Delete both to begin again with other secrets");
    }
    return profile;
}

void Profile::WriteTwice(const std::string& path) const {
    Profile profile = *this;
    // Set on a copy, as this method is const. The digest covers just the two secrets, so a
    // `BaseUri` with another port leaves it unchanged.
    profile.SecretsDigest = DigestOf(profile);
    TwinsOf(path).Write(AsBytes(Json::Serialize(profile)));
}

} // namespace Quor::LocalServer
