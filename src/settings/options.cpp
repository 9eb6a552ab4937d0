/*
 * Reads the options from the newest account record and saves them back as one set, so each change
 * starts from current values.
 */
#include "settings/options.h"

#include "persistence/stores/local_user_data_store.h"

namespace Quor::Options {

LocalUserData::Values Current() {
    const Shared<LocalUserData> record = GetDataStore<LocalUserDataStore>()->Newest();
    LocalUserData::Values options = record->ToValues();
    options.GraphicQuality = record->GraphicQuality();
    options.MaxFps = record->MaxFps();
    return options;
}

Task<> Change(const std::function<void(LocalUserData::Values&)>& change) {
    LocalUserData::Values options = Current();
    // Runs before this function returns, so callers may capture their locals by reference.
    change(options);
    return GetDataStore<LocalUserDataStore>()->Save(options);
}

} // namespace Quor::Options
