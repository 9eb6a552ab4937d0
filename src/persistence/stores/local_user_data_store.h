#pragma once

#include "engine/async/task.h"
#include "engine/reactive/stream.h"
#include "persistence/records/local_user_data.h"
#include "persistence/stores/data_store.h"

namespace Quor {

/// Publishes the device's account record and keeps its file up to date.
class LocalUserDataStore final : public DataStoreBase {
public:
    void Initialize() override;

    /// Each server of the debug selector has an account of its own; 0 is the ordinary server.
    static std::string GetLocalUserDataKey();
    static std::string GetLocalUserDataKey(int serverChoice);

    /// Writes and then publishes a new record, unless nothing differs. Only another account can fail, with `FileError`.
    Task<> Save(Quor::LocalUserData::Values values);
    /// What `LocalUserData` will hold once the saves under way have ended.
    Shared<Quor::LocalUserData> Newest() const;
    void Refresh();
    void Delete();

    /// Looks at everything but the uuid.
    static bool EqualsLocalUserData(const Shared<Quor::LocalUserData>& left, const Shared<Quor::LocalUserData>& right);

    /// Null while the device has no account.
    Property<Shared<Quor::LocalUserData>> LocalUserData;
    /// The last `Refresh` met an I/O error, so the device may well have an account.
    bool IsUnreadable = false;
    /// The last `Refresh` found an account's save that is damaged beyond mending. It is set aside for the next account.
    bool IsDamaged = false;

private:
    void Reset(Shared<Quor::LocalUserData> record);
    void FillInEffectSettings(const Quor::LocalUserData& record);

    /// The records on their way to the disk, oldest first.
    RecordList<Quor::LocalUserData> _writing;
};

} // namespace Quor
