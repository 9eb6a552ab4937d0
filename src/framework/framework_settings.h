#pragma once

#include "base/shared_list.h"
#include "protocol/wire/server_profile.h"

#include <optional>

namespace Quor::Kestrel {

/// The secrets of the save files. The table packer seals the local tables with the same pass phrase.
struct SaveCipherSettings {
    std::string Passphrase;
    std::string NameKey;
    std::string NameVector;
    RECORD(Passphrase, NameKey, NameVector)
    static constexpr std::string_view JsonKeys = RecordFieldNames;
};

/// The settings that ship with the game, from `content/framework_settings.json`.
struct FrameworkSettings {
    /// The file names of the master tables that are not downloaded.
    SharedList<std::string> LocalMasters;
    SaveCipherSettings SaveCipher;
    std::optional<ServerProfile> CurrentProfile;
    RECORD(LocalMasters, SaveCipher, CurrentProfile)
    static constexpr std::string_view JsonKeys = RecordFieldNames;

    /// Loaded on first use; empty when the file is missing.
    static FrameworkSettings& Object();
};

} // namespace Quor::Kestrel
