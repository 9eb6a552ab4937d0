/*
 * Keeps rewarded ads loaded and plays them on request. Requests to load go into a queue of unit
 * indexes, from which a per-frame update starts one load at a time with a pause between loads.
 * ShowAD waits for a ready unit, shows it and then waits for the finish subject, which the ad's
 * event handlers feed through FinishPlayAd. The handlers share two flags, whether an ad is open
 * and whether its reward was earned, because reward and close may come in either order.
 */
#include "purchases/ads_manager.h"

#include "app/dialogs/common_dialog.h"
#include "app/input_guard.h"
#include "app/loading_manager.h"
#include "app/services/adjust_manager.h"
#include "base/format.h"
#include "base/text.h"
#include "engine/loop/time.h"
#include "engine/reactive/streams.h"
#include "framework/extensions/collection_extensions.h"
#include "framework/kestrel_framework.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/rates.h"
#include "persistence/stores/user_data_store.h"
#include "platform/services/reachability.h"
#include "platform/services/rewarded_ad.h"
#include "protocol/local_app_const.h"
#include "rules/text/text_manager.h"
#include "sound/sound_manager.h"

#include <algorithm>

namespace Quor {

namespace {

constexpr int MaxUnitCount = 9;
/// A service may report the reward this many frames after the close.
constexpr int AdSkipFrame = 10;

bool PlatformHasAds() {
    // An id that is not a number gives an empty optional, which equals neither platform.
    const std::optional<int> platformId = TryParseInt(Kestrel::KestrelFramework::PlatformId);
    return platformId == LocalAppConst::IosPlatformId || platformId == LocalAppConst::AndroidPlatformId;
}

Task<> ShowError(std::string_view titleKey, std::string_view messageKey) {
    return CommonDialog::ShowErrorDialog(TextManager::Get(titleKey), TextManager::Get(messageKey));
}

Task<> ShowFailure(AdReadyState state) {
    switch (state) {
    case AdReadyState::LoadFailed:
        return ShowError("adsLoad_error_dialog_title_text", "adsLoad_error_dialog_message_text");
    case AdReadyState::Uninitialized:
        return ShowError("adsInitialize_error_dialog_title_text", "adsInitialize_error_dialog_message_text");
    // Reached for a failed network, and also when an ad was ready but did not play to its reward,
    // since ShowAD passes on the state from before the showing.
    default:
        return ShowError("timeout_dialog_title_text", "network_error_dialog_message_text");
    }
}

/// Music that the player has muted stays muted.
void MuteMusic(bool isMute) {
    if (isMute || !SoundManager::LoadVolumeScale().IsMuteBGM) {
        SoundManager::Instance()->SetBGMMute(isMute, false);
    }
}

} // namespace

AdsManager::AdsManager() = default;
AdsManager::~AdsManager() = default;

void AdsManager::Initialize() {
    // Only the first call gets past this, so units are not listed twice and streams are not
    // subscribed twice.
    if (std::exchange(_isStarted, true)) {
        return;
    }
    GetGameConstantUnitIds();
    _timReloadIntervalSec = MasterUtility::GetConstRate("ad_next_load_wait_time");
    _timReloadWaitSec = MasterUtility::GetConstRate("ad_load_max_wait_time");
    MuteSoundObserble().Subscribe(this, MuteMusic);
    // Not awaited: Initialize returns while the service may still be starting, and until that is
    // done GetAdReadyState answers Uninitialized.
    StartService();
}

void AdsManager::GetGameConstantUnitIds() {
    if (!PlatformHasAds()) {
        return;
    }
    for (int number = 1; number <= MaxUnitCount; ++number) {
        std::string unitId = MasterUtility::GetConstString(Format("android_unit_id_{0}", number));
        // The ids are numbered from 1 without gaps. If number 3 is empty, only units 1 and 2 are
        // used, even if 4 is set.
        if (unitId.empty()) {
            return;
        }
        _requestUnitId.push_back(std::move(unitId));
    }
}

Task<> AdsManager::StartService() {
    RewardedAd::IsChildDirected = false;
    co_await RewardedAd::InitializeService();
    for (int index = 0; index < UnitCount(); ++index) {
        RequestReloadAds(index);
    }
    _isInitialize = true;
    // Queued units start loading only from here on, as UpdateRx is what empties the queue.
    Streams::EveryFrame().Subscribe(this, [this] { UpdateRx(); });
}

std::string AdsManager::GetAdsUnitIds(int index) const {
    if (_requestUnitId.empty()) {
        return {};
    }
    // An index outside the list, such as NoUnit, falls back to the first unit.
    return _requestUnitId.at(index >= 0 && index < UnitCount() ? index : 0);
}

AdReadyState AdsManager::GetAdReadyState(int index) const {
    if (!_isInitialize) {
        return AdReadyState::Uninitialized;
    }
    const auto found = _rewardedAds.find(GetAdsUnitIds(index));
    const bool isLoaded = found != _rewardedAds.end() && found->second->IsLoaded();
    return isLoaded ? AdReadyState::Successful : AdReadyState::LoadFailed;
}

bool AdsManager::IsWaiting(int index) const {
    // Units are compared by id, so two indexes with the same id count as one. NoUnit has to be
    // excluded first: GetAdsUnitIds would turn it into the first unit, which would then seem to be
    // loading whenever nothing is.
    const auto isSameUnit = [&](int other) { return other != NoUnit && GetAdsUnitIds(other) == GetAdsUnitIds(index); };
    return isSameUnit(_loadingIndex) || std::ranges::any_of(_loadingIndexList, isSameUnit);
}

bool AdsManager::RequestReloadAds(int index) {
    // Refusing units that are ready, queued or loading keeps the queue free of duplicates. The
    // result tells whether the unit was added.
    if (index < 0 || IsStandby(index) || IsWaiting(index)) {
        return false;
    }
    _loadingIndexList.push_back(index);
    return true;
}

void AdsManager::UpdateRx() {
    // One load at a time; _loadingIndex is freed by the loaded or failed event of the ad.
    if (_loadingIndex != NoUnit || _loadingIndexList.empty()) {
        return;
    }
    // The pause counts down only while something is queued and nothing is loading, and in unscaled
    // time, so a changed game speed does not affect it.
    if (_timReloadIntervalWork > 0) {
        _timReloadIntervalWork -= Time::UnscaledDelta();
        return;
    }
    const int index = CollectionExtension::Dequeue(_loadingIndexList);
    // The unit may have become ready since it was queued; then it is dropped without starting the
    // pause.
    if (!IsStandby(index)) {
        // Set before the load starts, so that an event raised during Load can already clear it.
        _loadingIndex = index;
        _rewardedAds[GetAdsUnitIds(index)] = CreateAndLoadRewardedAd(GetAdsUnitIds(index));
        _timReloadIntervalWork = _timReloadIntervalSec;
    }
}

Owned<RewardedAd> AdsManager::CreateAndLoadRewardedAd(const std::string& unitId) {
    Owned<RewardedAd> ad = New<RewardedAd>(unitId);
    // Failure has to free the slot as well, or a single failed load would block the queue for
    // good. The handlers are attached before Load so that no event is missed.
    ad->OnLoaded.Merge(ad->OnFailedToLoad).Subscribe(this, [this] { _loadingIndex = NoUnit; });
    ad->OnOpening.Subscribe(this, [this] { HandleRewardedAdOpening(); });
    ad->OnFailedToShow.Subscribe(this, [this] { HandleRewardedAdFailedToShow(); });
    ad->OnUserEarnedReward.Subscribe(this, [this] { HandleUserEarnedReward(); });
    ad->OnClosed.Subscribe(this, [this] { HandleRewardedAdClosed(); });
    ad->OnPaid.Subscribe(this, [](const AdValue& value) {
        AdjustManager::Instance()->TrackAdRevenue(value.Micros, value.CurrencyCode, RewardedAd::AdapterSourceName);
    });
    ad->Load();
    return ad;
}

int AdsManager::FindReadyUnit() const {
    for (int index = 0; index < UnitCount(); ++index) {
        if (IsStandby(index)) {
            return index;
        }
    }
    return NoUnit;
}

Task<int> AdsManager::CheckAndReload() {
    // Queued from the last unit to the first, whereas FindReadyUnit prefers the lowest index.
    for (int index = UnitCount() - 1; index >= 0; --index) {
        RequestReloadAds(index);
    }
    if (FindReadyUnit() == NoUnit) {
        const Disposable indicator = LoadingManager::CreateConnectingTypeView();
        // Checks once a second and stops at the first ready unit, or after _timReloadWaitSec
        // rounds. The indicator is held for this block only.
        for (int second = 0; second < _timReloadWaitSec && FindReadyUnit() == NoUnit; ++second) {
            co_await DelayUnscaled(1);
        }
    }
    co_return FindReadyUnit();
}

Task<bool> AdsManager::ShowAD(AdsPlace, std::function<void()> successPreProcess,
                              std::function<void()> failedPreProcess) {
    const int index = co_await CheckAndReload();
    // When no unit became ready the index is NoUnit, so the state is that of the first unit.
    const AdReadyState state = Reachability::IsReachable ? GetAdReadyState(index) : AdReadyState::NetworkFailed;
    if (state == AdReadyState::Successful) {
        // Runs before the ad is shown. If the ad then fails, failedPreProcess runs too, so one
        // call can trigger both.
        if (successPreProcess) {
            successPreProcess();
        }
        if (co_await Show(index) == AdPlayState::Finished) {
            co_return true;
        }
    }
    if (failedPreProcess) {
        failedPreProcess();
    }
    co_await ShowFailure(state);
    co_return false;
}

Task<AdReward> AdsManager::SkipOrShowAD(AdsPlace place) {
    const bool isSkipAd = GetDataStore<UserDataStore>()->IsSkipAd();
    // A player who skips ads is granted the reward at once; the short circuit keeps ShowAD from
    // running.
    co_return {.IsEarned = isSkipAd || co_await ShowAD(place), .IsSkipAd = isSkipAd};
}

Task<AdPlayState> AdsManager::Show(int index) {
    // Held until the coroutine ends, so the back key stays blocked while the ad plays.
    const Disposable backKey = InputGuard::BlockBackKey();
    _showAdsIndex = index;
    // at() throws for a unit without an ad; ShowAD gets here only after GetAdReadyState found a
    // loaded one.
    _rewardedAds.at(GetAdsUnitIds(index))->Show();
    // Completes only through FinishPlayAd, so an ad event path that ends a showing has to reach
    // it.
    co_return co_await AdPlayFinishObserble();
}

void AdsManager::FinishPlayAd(AdPlayState state) {
    _muteSoundSubject.Send(false);
    _adPlayFinishSubject.Send(state);
    // Queues the unit just shown again, so that a next ad can be loaded ahead of time.
    RequestReloadAds(_showAdsIndex);
}

void AdsManager::HandleRewardedAdOpening() {
    // Clears the reward of the previous ad, which would otherwise make closing this one early
    // count as finished.
    _isUserEarnedReward = false;
    _isOpenRewardAd = true;
    _muteSoundSubject.Send(true);
}

void AdsManager::HandleRewardedAdFailedToShow() {
    _isOpenRewardAd = false;
    FinishPlayAd(AdPlayState::Failed);
}

void AdsManager::HandleUserEarnedReward() {
    _isUserEarnedReward = true;
    // While the ad is open the reward is only noted and the close event finishes the play. After
    // the close, this call has to finish it.
    if (!_isOpenRewardAd) {
        FinishPlayAd(AdPlayState::Finished);
    }
}

void AdsManager::HandleRewardedAdClosed() {
    // Cleared first, so that a reward arriving later finishes the play itself.
    _isOpenRewardAd = false;
    if (_isUserEarnedReward) {
        FinishPlayAd(AdPlayState::Finished);
        return;
    }
    Streams::TimerFrames(AdSkipFrame).Subscribe(this, [this] {
        // If the reward came 4 frames after the close, HandleUserEarnedReward has already reported
        // Finished and the timer does nothing at frame 10. Without a reward by then the play
        // counts as failed.
        if (!_isUserEarnedReward) {
            FinishPlayAd(AdPlayState::Failed);
        }
    });
}

} // namespace Quor
