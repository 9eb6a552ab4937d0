#pragma once

#include "engine/engine.h"
#include "framework/core/view_base.h"
#include "protocol/wire/server_profile.h"

namespace Quor {

class Dropdown;

enum class ServerEnvironment { Dev, Local, Review, QA2 };

/// Lets a tester switch servers, each with an account of its own. No scene of the game holds it, and it does nothing in
/// a build without its template.
class DebugSelectServerSettingsView final : public Kestrel::ViewBase<> {
public:
    /// A build for testers provides this template.
    static constexpr std::string_view PrefabPath = "DebugSelectServerSettings";

    struct ServerSettings {
        ServerEnvironment SettingsValue = ServerEnvironment::Dev;
        std::string SettingsName;
        Kestrel::ServerProfile ServerProfile;
        RECORD(SettingsValue, SettingsName, ServerProfile)
    };

    /// Those of the template; none when the build does not have it.
    static std::vector<ServerSettings> ServersOfBuild();

private:
    void Start() override;
    void ChangeSettings(int index);

    std::vector<ServerSettings> _serverSettingsList;
    Ref<Dropdown> _serverSettingsDropdown;
    FIELDS(_serverSettingsList, _serverSettingsDropdown)
};

} // namespace Quor
