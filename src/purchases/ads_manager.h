#pragma once

#include "engine/engine.h"
#include "framework/core/singleton.h"

#include <functional>
#include <map>
#include <string>
#include <vector>

namespace Quor {

class RewardedAd;

/// The feature that asks for an advertisement. All of them share the same units.
enum class AdsPlace {
    None,
    Pack,
    ActionPoint,
    Gold,
    NormalTreasureBox,
    SpecialTreasureBox,
    Revival,
    NPC,
    Roulette,
    Event,
    TimeBonus,
};

enum class AdPlayState { Failed = 0, Finished = 2 };
enum class AdReadyState { NetworkFailed, Uninitialized, LoadFailed, Successful };

/// Whether a reward is earned, and whether by the player's pass, as the server asks.
struct AdReward {
    bool IsEarned = false;
    bool IsSkipAd = false;
};

/// Keeps a rewarded advertisement loaded for each unit, and shows them.
class AdsManager final : public Singleton<AdsManager> {
public:
    AdsManager();
    ~AdsManager() override;

    /// Starts the service, once. Needs the downloaded master data.
    void Initialize();

    /// True when the reward was earned. Otherwise the player has been shown an error, after `failedPreProcess`.
    /// `successPreProcess` runs just before the advertisement starts.
    Task<bool> ShowAD(AdsPlace place, std::function<void()> successPreProcess = {},
                      std::function<void()> failedPreProcess = {});
    /// Shows none to a player whose pass skips them.
    Task<AdReward> SkipOrShowAD(AdsPlace place);

    Stream<AdPlayState> AdPlayFinishObserble() const { return _adPlayFinishSubject; }
    /// True when an advertisement wants the music off, and false when it is over.
    Stream<bool> MuteSoundObserble() const { return _muteSoundSubject; }

    /// An index out of range stands for the first unit.
    AdReadyState GetAdReadyState(int index) const;
    bool IsStandby(int index) const { return GetAdReadyState(index) == AdReadyState::Successful; }
    /// The unit is being loaded, or queued for that.
    bool IsWaiting(int index) const;
    /// True when the unit was queued.
    bool RequestReloadAds(int index);

private:
    static constexpr int NoUnit = -1;

    void GetGameConstantUnitIds();
    std::string GetAdsUnitIds(int index) const;
    int UnitCount() const { return static_cast<int>(_requestUnitId.size()); }
    Task<> StartService();

    void UpdateRx();
    Owned<RewardedAd> CreateAndLoadRewardedAd(const std::string& unitId);
    int FindReadyUnit() const;
    Task<int> CheckAndReload();

    Task<AdPlayState> Show(int index);
    void FinishPlayAd(AdPlayState state);
    void HandleRewardedAdOpening();
    void HandleRewardedAdFailedToShow();
    void HandleUserEarnedReward();
    void HandleRewardedAdClosed();

    std::vector<std::string> _requestUnitId;
    std::map<std::string, Owned<RewardedAd>> _rewardedAds;
    std::vector<int> _loadingIndexList;
    int _loadingIndex = NoUnit;
    int _showAdsIndex = 0;

    bool _isStarted = false;
    bool _isInitialize = false;
    bool _isOpenRewardAd = false;
    bool _isUserEarnedReward = false;

    /// How long a show waits for a unit, the least gap between two loads, and what is left of that gap.
    float _timReloadWaitSec = 10;
    float _timReloadIntervalSec = 5;
    float _timReloadIntervalWork = 0;

    Subject<AdPlayState> _adPlayFinishSubject;
    Subject<bool> _muteSoundSubject;
};

} // namespace Quor
