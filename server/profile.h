#pragma once

#include "protocol/wire/server_profile.h"

namespace Quor::LocalServer {

/// A server profile that can be made up, read and stored.
struct Profile : Kestrel::ServerProfile {
    /// A profile with fresh random secrets and no address.
    static Profile Generate();
    /// Throws an error that names the file.
    static Profile Read(const std::string& path);
    void Write(const std::string& path) const;
};

} // namespace Quor::LocalServer
