/*
 * Turns a quality and a frame rate into a render scale, a target rate and a physics step, and
 * lowers the quality by up to two steps while frames stay slow. Update counts frames per second of
 * real time in a ring. At each new second the ring is judged, and a change of level refills it and
 * applies the settings again.
 */
#include "settings/performance_manager.h"

#include "app/game_manager.h"
#include "base/format.h"
#include "engine/render/screen.h"
#include "framework/extensions/number_extensions.h"
#include "framework/kestrel_framework.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/tables.h"
#include "persistence/stores/local_user_data_store.h"
#include "protocol/schema/game_constants.h"

#include <algorithm>

namespace Quor {

namespace {

using Quality = LocalUserData::GraphicQualityType;
using MaxFps = LocalUserData::MaxFpsType;

constexpr int MaxDownLevel = 2;
constexpr int LowFrameRate = 30;
constexpr int HighFrameRate = 60;
constexpr int MaxPhysicsRate = 50;
constexpr float MinRenderWidth = 400;

// What the game constants read when they are missing.
constexpr int DefaultActivationThreshold = static_cast<int>(Quality::Max);
constexpr int DefaultDetectSeconds = 10;
constexpr int DefaultSlowRatePerMille = 800;
constexpr int DefaultRestoreMilliseconds = 30000;
constexpr int DefaultWidthPerMille = 1000;
constexpr int DefaultHighMaxWidth = 1080;
constexpr int DefaultMaxWidth = 640;

float RenderScaleOf(Quality quality) {
    const int row = static_cast<int>(quality);
    const int perMille = PerformanceManager::TryGetInt(Format("game_graphics_pref_res_{0}", row), DefaultWidthPerMille);
    const int maxWidth =
        PerformanceManager::TryGetInt(Format("game_graphics_pref_max_width_{0}", row),
                                      quality == Quality::High ? DefaultHighMaxWidth : DefaultMaxWidth);
    const auto screenWidth = static_cast<float>(Screen::Size().x);
    // The scaled width is capped first and raised to the minimum after. On a screen 1080 wide, the
    // defaults give Middle 640 / 1080, about 0.59, and High 1. On one 320 wide the minimum gives
    // 400 / 320, which is clamped to 1.
    const float width = std::min(ThousandthRateToFloat(perMille) * screenWidth, static_cast<float>(maxWidth));
    return Clamp01(std::max(width, MinRenderWidth) / screenWidth);
}

} // namespace

int PerformanceManager::TryGetInt(std::string_view key, int defaultValue) {
    const bool isLoaded = GameManager::IsLoadedMaster && MasterUtility::LoadedTables().Has<MasterData::GameConstants>();
    // A 0 counts as missing, so a constant cannot be set to 0 on purpose.
    const int value = isLoaded ? MasterUtility::GetConstInt(key) : 0;
    return value != 0 ? value : defaultValue;
}

void PerformanceManager::SetGraphicSetting() {
    if (const Shared<LocalUserData> account = GetDataStore<LocalUserDataStore>()->LocalUserData.Value()) {
        SetGraphicSetting(account->GraphicQuality(), account->MaxFps());
    } else {
        ReSetGraphicSetting();
    }
}

void PerformanceManager::ReSetGraphicSetting() {
    SetGraphicSetting(Quality::Middle, MaxFps::Fps30);
}

void PerformanceManager::SetGraphicSetting(Quality quality, MaxFps fps) {
    // Disabling the component stops Update and so the counting. Enabling it again goes through
    // OnEnable, which starts with a fresh ring.
    SetEnabled(static_cast<int>(quality) >=
               TryGetInt("down_graphics_activation_threshold", DefaultActivationThreshold));
    Screen::SetRenderScale(RenderScaleOf(QualityInForce(quality)));

    const int frameRate = fps == MaxFps::Fps60 ? HighFrameRate : LowFrameRate;
    Kestrel::KestrelFramework::Instance()->FrameRate()->SetFrameRate(frameRate);
    // Physics follows the frame rate only up to 50 steps a second: 30 frames give a step of 1/30
    // s, 60 frames one of 0.02 s.
    Time::SetFixedStep(1 / static_cast<float>(std::min(frameRate, MaxPhysicsRate)));
}

Quality PerformanceManager::QualityInForce(Quality chosen) const {
    if (_downLevel == MaxDownLevel) {
        return Quality::VeryLow;
    }
    if (_downLevel > 0) {
        return chosen == Quality::Low ? Quality::VeryLow : Quality::Low;
    }
    // A number outside the range from High to VeryLow is treated as Middle.
    return chosen >= Quality::High && chosen <= Quality::VeryLow ? chosen : Quality::Middle;
}

void PerformanceManager::ResetFrameCountArray() {
    // At least one slot, because FrameCountOf takes the remainder by the size.
    const int seconds = std::max(TryGetInt("down_graphics_detect_sectonds", DefaultDetectSeconds), 1);
    // Slots start at the full rate, so the ring reads as fast until real counts have replaced them
    // all, which takes ten seconds with ten slots.
    _frameCountArray.assign(seconds, Time::FrameRate());
    _stopLevelUpTimer = 0;
}

int& PerformanceManager::FrameCountOf(int second) {
    return _frameCountArray.at(second % _frameCountArray.size());
}

void PerformanceManager::Update() {
    const auto second = static_cast<int>(Time::Realtime());
    if (second != _countedSecond) {
        // Judged before the new second's slot is cleared, as that slot still holds the oldest
        // count.
        EvaluateFrameRate();
        _countedSecond = second;
        FrameCountOf(second) = 0;
    }
    ++FrameCountOf(second);
    _stopLevelUpTimer = std::max(_stopLevelUpTimer - Time::UnscaledDelta(), 0.0F);
}

void PerformanceManager::EvaluateFrameRate() {
    const int slowFrames =
        TryGetInt("down_graphics_fps_rate_threshold", DefaultSlowRatePerMille) * Time::FrameRate() / 1000;
    // One second above the limit makes the whole ring fast. At a rate of 60 and the default 800
    // the limit is 48, so a step down needs every slot at 48 or less.
    const bool wasEverFast = std::ranges::max(_frameCountArray) > slowFrames;
    if (!wasEverFast && _downLevel < MaxDownLevel) {
        ChangeDownLevel(_downLevel + 1);
    } else if (wasEverFast && _downLevel > 0 && _stopLevelUpTimer <= 0) {
        ChangeDownLevel(_downLevel - 1);
    }
}

void PerformanceManager::ChangeDownLevel(int level) {
    _downLevel = level;
    ResetFrameCountArray();
    // Must follow ResetFrameCountArray, which sets the timer to 0. The refilled ring reads as fast
    // at once, so without this wait a lowered level would rise again at the next second. The
    // default of 30000 makes 30 seconds.
    _stopLevelUpTimer = ThousandthRateToFloat(TryGetInt("down_graphics_restore_sectonds", DefaultRestoreMilliseconds));
    SetGraphicSetting();
}

} // namespace Quor
