#pragma once

#include "base/record.h"
#include "engine/math/vector.h"
#include "engine/scene/node.h"
#include "framework/utility/csv_utils.h"

#include <optional>

namespace Quor {

/// Every map: its four grids, its size and its lighting.
struct MapParametersSO {
    struct Data {
        std::string Name;
        std::string FloorCSV;
        std::string SpecialFloorCSV;
        std::string ObstacleCSV;
        std::string SpawnerCSV;
        /// Width and depth, in cells.
        Vector2 MapSize;
        std::string MapTypeKey;
    };

    /// Reads the map lists.
    void OnLoaded();
    /// Starts afresh, with one map to a row.
    void Initialize(const CSVUtils::CellsList& rows);
    /// Replaces a map of the same name, and comes last.
    void AddData(Data data);
    void SortList();

    /// The addresses of the files that list the maps.
    std::vector<std::string> MapLists;
    RECORD(MapLists)

    std::vector<Data> MapParametersList;
};

/// Tells which template stands for a key of a grid.
struct MapObjectSO {
    struct Data {
        std::string Key;
        Ref<Node> ObjectTemplate;
        RECORD(Key, ObjectTemplate)
    };

    /// Empty for an unknown key.
    Ref<Node> FindTemplate(std::string_view key) const;
    void SortList();

    std::vector<Data> Objects;
    RECORD(Objects)
};

/// Names the kinds of landscape.
struct MapTypeSO {
    struct Data {
        std::string MapName;
        std::string Key;
        /// The landscape's plain floor tile.
        std::string FloorDataKey;
        RECORD(MapName, Key, FloorDataKey)
    };

    std::optional<std::string> GetMapName(int key) const;
    std::optional<std::string> GetKey(std::string_view floorDataKey) const;
    void SortList();

    std::vector<Data> MapTypes;
    RECORD(MapTypes)
};

} // namespace Quor
