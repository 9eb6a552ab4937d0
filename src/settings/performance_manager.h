#pragma once

#include "engine/engine.h"
#include "framework/core/singleton.h"
#include "persistence/records/local_user_data.h"

namespace Quor {

/// Applies the graphics options. At a high enough quality it also lowers the resolution while frames are slow.
class PerformanceManager final : public Singleton<PerformanceManager> {
public:
    /// The player's choice.
    void SetGraphicSetting();
    void SetGraphicSetting(LocalUserData::GraphicQualityType quality, LocalUserData::MaxFpsType fps);
    /// What title and download run at, whatever the player's options.
    void ReSetGraphicSetting();

    /// A game constant; the default when that is missing, 0 or not loaded yet.
    static int TryGetInt(std::string_view key, int defaultValue);

private:
    void OnEnable() override { ResetFrameCountArray(); }
    void Update() override;

    LocalUserData::GraphicQualityType QualityInForce(LocalUserData::GraphicQualityType chosen) const;
    void ResetFrameCountArray();
    int& FrameCountOf(int second);
    void EvaluateFrameRate();
    void ChangeDownLevel(int level);

    /// By how many steps the quality is lowered.
    int _downLevel = 0;
    /// A ring of the frames drawn in each of the last seconds.
    std::vector<int> _frameCountArray;
    int _countedSecond = 0;
    float _stopLevelUpTimer = 0;
};

} // namespace Quor
