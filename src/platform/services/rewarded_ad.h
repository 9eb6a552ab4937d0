#pragma once

#include "engine/engine.h"

#include <cstdint>
#include <string>

namespace Quor {

/// What showing an advertisement has earned.
struct AdValue {
    /// Millionths of the currency's unit.
    std::int64_t Micros = 0;
    std::string CurrencyCode;
};

/// Stands in for one rewarded video: a card that is watched to the end of its count-down, or closed early.
/// Every load and show ends in an event, which is never sent before the call has returned.
class RewardedAd final : public Object {
public:
    static constexpr const char* AdapterSourceName = "stand-in";

    /// Starts the service.
    static Task<> InitializeService();
    static inline bool IsChildDirected = false;

    explicit RewardedAd(std::string unitId) : _unitId(std::move(unitId)) {}

    /// This and showing fail while the device is offline.
    Task<> Load();
    bool IsLoaded() const { return _isLoaded; }
    /// Uses up what was loaded. The reward comes before the close.
    Task<> Show();

    Subject<> OnLoaded;
    Subject<> OnFailedToLoad;
    Subject<> OnOpening;
    Subject<> OnFailedToShow;
    Subject<> OnUserEarnedReward;
    Subject<> OnClosed;
    Subject<AdValue> OnPaid;

private:
    std::string _unitId;
    bool _isLoaded = false;
};

} // namespace Quor
