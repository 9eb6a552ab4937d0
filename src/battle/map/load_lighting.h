#pragma once

#include "base/record.h"
#include "engine/math/color.h"
#include "protocol/master_const.h"

#include <optional>
#include <vector>

namespace Quor {

class Sun;

/// The light of each kind of landscape at three times of day.
struct LightingDataSO {
    using MasterTimeZone = MasterConst::MasterTimeZone;
    /// With `Flat`, the sky's colour comes from all sides.
    enum class AmbientMode { Skybox = 0, Gradient = 1, Flat = 3, Custom = 4 };

    struct LightingData {
        /// Sets the ambient and the direct light.
        void Apply(Sun& sun) const;
        void ApplyAmbient(Sun& sun) const;

        AmbientMode Mode = AmbientMode::Gradient;
        Color SkyColor;
        Color EquatorColor;
        Color GroundColor;
        Color DirectionalLightColor;
        float DirectionalLightIntensity = 1;
        RECORD(Mode, SkyColor, EquatorColor, GroundColor, DirectionalLightColor, DirectionalLightIntensity)
    };

    struct LightingDataPreset {
        LightingData NoonLightingData;
        LightingData EveningLightingData;
        LightingData NightLightingData;
        RECORD(NoonLightingData, EveningLightingData, NightLightingData)
    };

    /// Map types count from 1. Nothing for an unknown type or time.
    std::optional<LightingData> GetLightingData(int mapType, MasterTimeZone timeZone) const;

    std::vector<LightingDataPreset> Presets;
    RECORD(Presets)
};

namespace LoadLighting {
/// From the tutorial's presets while it plays.
std::optional<LightingDataSO::LightingData> GetLightingData(int mapType, MasterConst::MasterTimeZone timeZone);
} // namespace LoadLighting

} // namespace Quor
