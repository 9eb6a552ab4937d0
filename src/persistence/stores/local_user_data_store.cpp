/*
 * Loads, publishes and saves the local account record. Refresh reads storage and publishes the
 * result, and Initialize then fills in settings that were never chosen. Save compares against the
 * newest record, counting those still being written, and publishes its own only after the write is
 * done. The list of running writes ties these together: Delete and Refresh empty it, and a
 * suspended Save that no longer finds its record there publishes nothing.
 */
#include "persistence/stores/local_user_data_store.h"

#include "base/files.h"
#include "base/log.h"
#include "base/numeric.h"
#include "base/scope_guard.h"
#include "persistence/quor_save_utility.h"

namespace Quor {

using UserRecord = LocalUserData;

void LocalUserDataStore::Initialize() {
    RequireUninitialized();
    Refresh();
    const auto record = LocalUserData.Value();
    // Either missing choice triggers a save, but the alphas and the damage effect get their
    // defaults only when the effect settings were never set up.
    if (record && (!record->IsSetUpEffectSetting() || !record->IsCameraPositionSelected())) {
        FillInEffectSettings(*record);
    }
    DataStoreBase::Initialize();
}

void LocalUserDataStore::FillInEffectSettings(const UserRecord& record) {
    UserRecord::Values values = record.ToValues();
    values.GraphicQuality = record.GraphicQuality();
    values.MaxFps = record.MaxFps();
    if (!record.IsSetUpEffectSetting()) {
        values.PlayerBulletAlpha = 1;
        values.PlayerSkillAlpha = 1;
        values.IsShowDamageEffect = true;
    }
    Save(values);
}

std::string LocalUserDataStore::GetLocalUserDataKey() {
    return GetLocalUserDataKey(QuorSaveUtility::LoadOrDefault<int>(SaveKeys::DebugServerSettings));
}

std::string LocalUserDataStore::GetLocalUserDataKey(int serverChoice) {
    // Choice 0 uses the plain key and any other is appended to it: 2 gives "LocalUserData2". Each
    // server thus has its own account record.
    return serverChoice == 0 ? SaveKeys::LocalUser : SaveKeys::LocalUser + std::to_string(serverChoice);
}

Task<> LocalUserDataStore::Save(UserRecord::Values values) {
    const auto record = MakeShared<UserRecord>(values);
    const auto newest = Newest();
    // The newest record may still be on its way to storage. Comparing with the published one
    // instead could skip a save that has to undo a running one.
    const bool isSameAccount = newest && newest->UUID() == record->UUID();
    if (isSameAccount && EqualsLocalUserData(newest, record)) {
        co_return;
    }

    _writing.push_back(record);
    // Takes the record off the list on every way out, also when a write throws.
    const ScopeGuard done([&] { std::erase(_writing.Items(), record); });
    // Damaged data is set aside before the new record is written under the same key. The flag
    // falls only once that has worked, so a failure leaves it up for the next save.
    if (IsDamaged) {
        co_await QuorSaveUtility::Account::SetAside(GetLocalUserDataKey());
        IsDamaged = false;
    }
    const auto write = isSameAccount ? QuorSaveUtility::Detail::Write : QuorSaveUtility::Account::Replace;
    co_await write(GetLocalUserDataKey(), Payload::Encode(*record));
    // A delete or a refresh in the meantime has the last word.
    if (_writing.Contains(record)) {
        LocalUserData.Set(record);
    }
}

Shared<UserRecord> LocalUserDataStore::Newest() const {
    return _writing.empty() ? LocalUserData.Value() : _writing.back();
}

void LocalUserDataStore::Refresh() {
    std::optional<UserRecord> stored;
    try {
        IsDamaged = !QuorSaveUtility::Account::Read(GetLocalUserDataKey(), [&](ByteView payload) {
            stored = Payload::Decode<UserRecord>(payload);
            if (!stored) {
                // Throwing inside the callback reports a payload without an account to Read as a
                // failure.
                throw Payload::PayloadError("it holds no account");
            }
        });
        IsUnreadable = false;
    } catch (const FileError& error) {
        Log::Error(error.what());
        // After a file error the assignment to IsDamaged never took place, so that flag keeps its
        // earlier value.
        IsUnreadable = true;
    }
    Reset(stored ? Share(*stored) : nullptr);
}

void LocalUserDataStore::Delete() {
    QuorSaveUtility::Delete(GetLocalUserDataKey());
    Reset(nullptr);
}

void LocalUserDataStore::Reset(Shared<UserRecord> record) {
    _writing.clear();
    LocalUserData.Set(std::move(record));
}

bool LocalUserDataStore::EqualsLocalUserData(const Shared<UserRecord>& left, const Shared<UserRecord>& right) {
    // Two nulls are equal; a null and a record are not.
    if (!left || !right) {
        return left == right;
    }
    const auto exactParts = [](const UserRecord& record) {
        return std::tuple(record.UserID(), record.ViewUserId(), record.Language(), record.isGrapheicQualitySelected(),
                          record.GraphicQuality(), record.MaxFps(), record.SpecialAttackButtonPosition(),
                          record.isShowDamageEffect(), record.SystemVoiceId(), record.IsSkipSpecialAttack(),
                          record.CameraPosition());
    };
    // The alphas are compared with a tolerance, so a rounding difference alone causes no write.
    // The UUID is not compared here, as Save checks it first.
    return exactParts(*left) == exactParts(*right) &&
           Approximately(left->PlayerBulletAlpha(), right->PlayerBulletAlpha()) &&
           Approximately(left->PlayerSkillAlpha(), right->PlayerSkillAlpha());
}

} // namespace Quor
