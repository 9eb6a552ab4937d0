#pragma once

#include "base/record.h"

#include <string>

namespace Quor::LocalServer {

/// What a client and its server agree on beforehand. Both read the same JSON file.
struct Profile {
    static constexpr int DefaultTimeoutSeconds = 10;

    /// A profile with fresh random secrets and no address.
    static Profile Generate();
    /// Throws an error that names the file.
    static Profile Read(const std::string& path);
    void Write(const std::string& path) const;

    std::string BaseUri;
    std::string HashSecret;
    std::string CryptoCommonKey;
    bool RequestEncryption = true;
    int TimeoutSeconds = DefaultTimeoutSeconds;
    RECORD(BaseUri, HashSecret, CryptoCommonKey, RequestEncryption, TimeoutSeconds)
    static constexpr std::string_view JsonKeys = RecordFieldNames;
};

} // namespace Quor::LocalServer
