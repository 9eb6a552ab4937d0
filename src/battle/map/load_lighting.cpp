/*
 * Finds the light for a map type and a time of day, and writes it to a `Sun`. `LoadLighting`
 * fetches the record of presets and asks it for a copy of the matching data, which the caller then
 * applies in full or for the ambient part alone.
 */
#include "battle/map/load_lighting.h"

#include "battle/map/map_data_const.h"
#include "engine/render/world/sun.h"
#include "framework/assets/remote_asset_utility.h"

namespace Quor {

void LightingDataSO::LightingData::Apply(Sun& sun) const {
    ApplyAmbient(sun);
    sun.Color = DirectionalLightColor;
    sun.Intensity = DirectionalLightIntensity;
}

void LightingDataSO::LightingData::ApplyAmbient(Sun& sun) const {
    // Only `Flat` spreads the sky's colour over horizon and ground. The other modes, `Skybox` and
    // `Custom` included, use the three colours as they are.
    const bool isFlat = Mode == AmbientMode::Flat;
    sun.Sky = SkyColor;
    sun.Horizon = isFlat ? SkyColor : EquatorColor;
    sun.Ground = isFlat ? SkyColor : GroundColor;
}

std::optional<LightingDataSO::LightingData> LightingDataSO::GetLightingData(int mapType,
                                                                            MasterTimeZone timeZone) const {
    // With three presets, types 1 to 3 pass and read indices 0 to 2, while 0 and 4 give nothing.
    // `std::ssize` is signed, which keeps the comparison with an `int` sound.
    if (mapType < 1 || mapType > std::ssize(Presets)) {
        return std::nullopt;
    }
    const LightingDataPreset& preset = Presets[mapType - 1];
    switch (timeZone) {
    case MasterTimeZone::Noon:
        return preset.NoonLightingData;
    case MasterTimeZone::Evening:
        return preset.EveningLightingData;
    case MasterTimeZone::Night:
        return preset.NightLightingData;
    }
    // Reached only by a time that is none of the three cases.
    return std::nullopt;
}

std::optional<LightingDataSO::LightingData> LoadLighting::GetLightingData(int mapType,
                                                                          MasterConst::MasterTimeZone timeZone) {
    using Kestrel::RemoteAssetUtility;
    // The resource cache keeps the record, so that the file is not read for every stage.
    const std::string address(MapDataConst::LightingDataSOFilePath.Current());
    const auto handle = RemoteAssetUtility::GetAssetHandle<LightingDataSO>(address);
    const Shared<LightingDataSO> lighting = handle.WaitForCompletion();
    // The handle can go before the record is read, since `lighting` shares ownership of it.
    RemoteAssetUtility::ReleaseHandle(handle);
    return lighting->GetLightingData(mapType, timeZone);
}

} // namespace Quor
