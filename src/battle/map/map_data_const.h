#pragma once

#include <string_view>

/// The measures of maps and the addresses of what they are made of. "{0}" stands for a name.
namespace Quor::MapDataConst {

constexpr float FieldChipSize = 1;
constexpr float CenterPositionZ = 0;

constexpr std::string_view NoneObjectKey = "0";
constexpr char ConcatCode = '-';

constexpr int MaxSpawnerGroup = 6;
constexpr int MaxSpawnerPoint = 8;
/// The last group holds the places of field characters.
constexpr int NpcSpawnerGroup = MaxSpawnerGroup - 1;
constexpr int NpcSpawnOffsetChip = 2;
constexpr int MaxWarpFloor = 2;

constexpr std::string_view FloorDataFilePath = "Maps/StageData/FloorData/{0}.csv";
constexpr std::string_view SpecialFloorDataFilePath = "Maps/StageData/SpecialFloorData/{0}.csv";
constexpr std::string_view ObstacleDataFilePath = "Maps/StageData/ObstacleData/{0}.csv";
constexpr std::string_view SpawnerDataFilePath = "Maps/StageData/SpawnerData/{0}.csv";

constexpr std::string_view TippedSawName = "SO_TippedSaw_0001";
constexpr std::string_view TippedSawPath = "MapModel/Obstacles/{0}.prefab";

/// An asset of which the tutorial has a version of its own.
struct VariantAddress {
    /// The one that applies now.
    std::string_view Current() const;

    std::string_view Normal;
    std::string_view Tutorial;
};

constexpr VariantAddress MapSOFilePath{"Maps/SO/MapParametersSO.asset", "Maps/SO/TutorialMapParametersSO.asset"};
constexpr VariantAddress FloorObjectSOFilePath{"Maps/SO/FloorObjectSO.asset", "Maps/SO/TutorialFloorObjectSO.asset"};
constexpr VariantAddress SpecialFloorSOFilePath{"Maps/SO/SpecialFloorObjectSO.asset",
                                                "Maps/SO/TutorialSpecialFloorObjectSO.asset"};
constexpr VariantAddress ObstacleSOFilePath{"Maps/SO/ObstacleObjectSO.asset", "Maps/SO/TutorialObstacleObjectSO.asset"};
constexpr VariantAddress LightingDataSOFilePath{"Maps/SO/LightingDataSO.asset", "Maps/SO/TutorialLightingDataSO.asset"};
constexpr std::string_view MapTypeSOFilePath = "Maps/SO/MapTypeSO.asset";

} // namespace Quor::MapDataConst
