#pragma once

#include "app/network/network_model_base.h"
#include "base/date_time.h"
#include "engine/engine.h"
#include "framework/core/initialization_guard.h"
#include "persistence/stores/user_data_store.h"

namespace Quor {

/// Counts the time for which the bonus has piled up, and collects it.
class TimeBonusDialogModel final : public NetworkModelBase {
public:
    struct TimeBonusTimeData {
        TimeSpan Span;
        bool IsLimitTime = false;
        bool operator==(const TimeBonusTimeData&) const = default;
    };

    struct AdTimeBonusData {
        bool IsReceive = false;
        /// Until the advertisement is offered again; not positive once it is.
        TimeSpan Span;
        bool operator==(const AdTimeBonusData&) const = default;
    };

    /// Starts the count, unless the bonus is still locked.
    void Initialize() override;
    /// Counts the won chapters again, and moves `LimitTime`. Needs no `Initialize`.
    void CheckTimeBonusUpperLimit();
    /// 0, or the result code of the refusal.
    Task<int> GetTimeBonusItem(bool isUseAd, bool isSkipAd);

    /// When the bonus stops growing.
    DateTime LimitTime() const { return _limitTime; }
    int NormalQuestClearCount() const { return _normalQuestClearCount; }
    int HardQuestClearCount() const { return _hardQuestClearCount; }

    Property<TimeBonusTimeData> TimeBonusCountTime;
    Property<AdTimeBonusData> TimeBonusAdIntervalTime;

private:
    void CheckQuestClearCount();
    Routine InitBonusReceivedAt();
    void UpdateBonusInfo();

    /// Kept, because the count goes on for a frame after the title has dropped the stores.
    const Owned<UserDataStore> _userDataStore = GetDataStore<UserDataStore>();
    InitializationGuard _initializing;
    DateTime _limitTime;
    int _normalQuestClearCount = 0;
    int _hardQuestClearCount = 0;
};

} // namespace Quor
