/*
 * Fills a dropdown with the servers listed in the build's own template and points the game at the
 * one chosen. Start first applies the saved choice, or a default that depends on the application's
 * version, and only then listens for changes. Each later choice switches the profile, is saved and
 * has the local user data refreshed. The list and the dropdown share one order, so an index means
 * the same server in both.
 */
#include "title/debug_select_server_settings_view.h"

#include "app/application.h"
#include "engine/assets/templates.h"
#include "engine/ui/controls/dropdown.h"
#include "framework/api_link.h"
#include "network/api.h"
#include "persistence/records/small_records.h"
#include "persistence/stores/local_user_data_store.h"

namespace Quor {
namespace {

ServerEnvironment GetDefaultSettingsValue() {
    constexpr std::pair<std::string_view, ServerEnvironment> DefaultServerEnvironmentDict[] = {
        {"1.2.1", ServerEnvironment::Dev}, {"1.3.0", ServerEnvironment::QA2}, {"1.4.0", ServerEnvironment::Review}};
    // The version must match exactly: 1.3.0 gives QA2, while 1.3.1 would fall through to Dev.
    for (const auto& [version, environment] : DefaultServerEnvironmentDict) {
        if (version == Application::Version) {
            return environment;
        }
    }
    return ServerEnvironment::Dev;
}

void ChangeServerSettings(const Kestrel::ServerProfile& profile) {
    Kestrel::ApiLink::UseProfile(profile, Kestrel::Network::Api::PlatformId);
}

} // namespace

REGISTER_COMPONENT(DebugSelectServerSettingsView);

std::vector<DebugSelectServerSettingsView::ServerSettings> DebugSelectServerSettingsView::ServersOfBuild() {
    // Checked before loading, so a build without the template gets an empty list, and the view
    // then has nothing to offer.
    if (!Templates::IsShipped(PrefabPath)) {
        return {};
    }
    return Templates::Load<DebugSelectServerSettingsView>(PrefabPath)->_serverSettingsList;
}

void DebugSelectServerSettingsView::Start() {
    ViewBase::Start();
    // Templates from a server may name this component too, and must not lead the game to other servers.
    _serverSettingsList = ServersOfBuild();
    std::vector<std::string> names;
    for (const ServerSettings& server : _serverSettingsList) {
        names.push_back(server.SettingsName);
    }
    _serverSettingsDropdown->SetOptions(std::move(names));

    // The choice is stored as the enumerator's number. Reordering ServerEnvironment, or inserting
    // a value before the end, would make saved choices mean another server.
    const int chosen = QuorSaveUtility::TryLoad<int>(SaveKeys::DebugServerSettings)
                           .value_or(static_cast<int>(GetDefaultSettingsValue()));
    // If no entry matches, neither the dropdown nor the profile is touched. If several share the
    // value, the last one wins.
    for (int index = 0; index < std::ssize(_serverSettingsList); ++index) {
        if (static_cast<int>(_serverSettingsList[index].SettingsValue) == chosen) {
            _serverSettingsDropdown->SetIndex(index);
            ChangeServerSettings(_serverSettingsList[index].ServerProfile);
        }
    }
    // Subscribed after SetIndex and without the first value, so that showing the current server
    // does not count as a choice and save it again.
    _serverSettingsDropdown->Value().Skip(1).Subscribe(this, [this](int index) { ChangeSettings(index); });
}

void DebugSelectServerSettingsView::ChangeSettings(int index) {
    // An index outside the list throws here, before anything has been switched or saved.
    const ServerSettings& server = _serverSettingsList.at(index);
    ChangeServerSettings(server.ServerProfile);
    QuorSaveUtility::Save(SaveKeys::DebugServerSettings, static_cast<int>(server.SettingsValue));
    // Last, so that the store is refreshed with the new profile in use and the choice saved.
    GetDataStore<LocalUserDataStore>()->Refresh();
}

} // namespace Quor
