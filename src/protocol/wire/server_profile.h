#pragma once

#include "base/record.h"

#include <string>

namespace Quor::Kestrel {

/// Where the game server is and the secrets shared with it. Client and local server read the same JSON file.
struct ServerProfile {
    /// Both give the defaults, whatever the name.
    static ServerProfile GetProfile(std::string_view /*fileName*/) { return {}; }
    static ServerProfile CreateProfile(std::string_view /*fileName*/) { return {}; }

    std::string BaseUri;
    std::string HashSecret;
    std::string CryptoCommonKey;
    bool RequestEncryption = true;
    int TimeoutSeconds = 10;
    RECORD(BaseUri, HashSecret, CryptoCommonKey, RequestEncryption, TimeoutSeconds)
    static constexpr std::string_view JsonKeys = RecordFieldNames;
};

} // namespace Quor::Kestrel
