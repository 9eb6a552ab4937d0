#pragma once

#include "protocol/wire/server_profile.h"

#include <optional>

namespace Quor::LocalServer {

/// A server profile that can be made up, read and stored.
struct Profile : Kestrel::ServerProfile {
    /// Tells a wrong byte in the secrets, by which a client knows the server again. Profiles written by hand need none.
    std::string SecretsDigest;
    RECORD(BaseUri, HashSecret, CryptoCommonKey, RequestEncryption, TimeoutSeconds, SecretsDigest)
    static constexpr std::string_view JsonKeys = RecordFieldNames;

    /// A profile with fresh random secrets and no address.
    static Profile Generate();
    /// Throws an error that names the file.
    static Profile Read(const std::string& path);
    /// Throws an error if the key is too short to encipher anything.
    void CheckKey() const;

    /// What `WriteTwice` has stored, and nothing before that. Throws an error that names the file if neither copy is
    /// sound.
    static std::optional<Profile> ReadTwin(const std::string& path);
    void WriteTwice(const std::string& path) const;
};

} // namespace Quor::LocalServer
