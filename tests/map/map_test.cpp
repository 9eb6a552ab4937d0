/*
 * Checks how maps are built from grid files and how places are worked out from a map's size,
 * together with the lists that describe maps. The grid tests provide a small file under a map's
 * name, load it through the component that reads it and look at the nodes that come out. The
 * others load a packed map through the MapManager or fill the lists by hand. Grid cells are laid
 * out around the origin, with the first row at the far end, where z is greatest.
 */
#include "battle/map/gimmicks/warp_floor.h"
#include "battle/map/grids/grid_loaders.h"
#include "battle/map/load_lighting.h"
#include "battle/map/map_asset_loading.h"
#include "battle/map/map_manager.h"
#include "battle/map/map_parent.h"
#include "engine/assets/templates.h"
#include "masterdata/queries/tables.h"
#include "protocol/schema/floors.h"
#include "tests/support/engine_test.h"
#include "tests/support/master_tables.h"

namespace Quor {
namespace {

class MapTest : public EngineTest {
protected:
    // The tables must be in use before the manager is initialised. The manager itself already
    // exists, as members are built before this body runs.
    MapTest() {
        TestTables::UsePacked();
        _maps->Initialize();
    }

    // The grid must have size.x cells in a row and size.y rows around the origin. Each call hangs
    // its points in a new map frame, so calls do not mix.
    Ref<Node> LoadSpawners(const std::string& grid, Vector2 size) {
        Provide("maps/StageData/SpawnerData/meadow_01.csv", grid);
        const Ref<Node> container = Templates::Spawn<MapParent>("maps/map_frame")->SpawnerObjectParent;
        _maps->GetComponent<SpawnerData>()->LoadSpawner("meadow_01", size, container);
        return container;
    }

    void LoadMeadow() {
        _maps->LoadMap("meadow_01", "wall_meadow_left", "wall_meadow_right", "wall_meadow_top", "wall_meadow_bottom");
    }

    Ref<MapManager> _maps = Templates::Spawn<MapManager>("maps/map_manager");
};

TEST_F(MapTest, SpawnPointsStandInTheOrderOfTheirNumbers) {
    // The place of a digit in its cell chooses the group and the digit is the point's number:
    // 100002 gives point 1 to group 0 and point 2 to group 5. Group 0 gets 1, 2 and 4, sorted and
    // without a gap for 3. In a grid five wide and nine deep, column 3 of row 0 is x = 3 - 2 = 1
    // and z = 4. The line with # does not count as a row, so 200000 lies at z = 3.
    const Ref<Node> groups = LoadSpawners("0,400000,0,100002,0\n# no row\n200000,0000007,000000,0,0\n", {5, 9});
    ASSERT_EQ(groups->Child(0)->ChildCount(), 3);
    EXPECT_EQ(groups->Child(0)->Child(0)->Position(), (Vector3{1, 0.01F, 4}));
    EXPECT_EQ(groups->Child(0)->Child(1)->Position(), (Vector3{-2, 0.01F, 3}));
    EXPECT_EQ(groups->Child(0)->Child(2)->Name, "SpawnPoint4");
    EXPECT_EQ(groups->Child(5)->ChildCount(), 1);

    // Too few digits, a 9, a letter, and the same number twice in one group.
    for (const char* malformed : {"10000", "900000", "10x000", "100000,100000"}) {
        EXPECT_THROW(LoadSpawners(malformed, {5, 9}), ContentError) << malformed;
    }
}

TEST_F(MapTest, UnknownKeysKeepTheirCellAndWarpFloorsPairUp) {
    // Five cells in one row lie at x = -2 to 2. Key 999 is unknown and makes no node, yet the cell
    // after it still lands at 0. The number after the dash is the turn, so 101-90 faces right; an
    // unreadable turn does not lose the object.
    Provide("maps/StageData/ObstacleData/meadow_01.csv", "4-0,999-0,101-90,4-x,4-0\n");
    const Ref<Node> container = Node::Create();
    _maps->GetComponent<ObstacleData>()->LoadObstacle("meadow_01", {5, 1}, container);
    ASSERT_EQ(container->ChildCount(), 4);
    EXPECT_EQ(container->Child(1)->Position(), Vector3::Zero);
    EXPECT_TRUE(Approximately(container->Child(1)->Forward(), Vector3::Right));

    const auto pads = container->GetComponentsInChildren<WarpFloor>();
    const Ref<Node> traveller = Node::Create();
    // Pads stand at -2, 1 and 2. The first two lead to each other, and the third, left without a
    // partner, leads to the first.
    for (const auto& [pad, expectedX] : {std::pair{0, 1.0F}, {1, -2.0F}, {2, -2.0F}}) {
        pads.at(pad)->Warp(traveller);
        EXPECT_EQ(traveller->Position().x, expectedX);
    }
}

TEST_F(MapTest, PlacesFollowFromTheMapsSize) {
    LoadMeadow();
    // A name that is not known leaves the loaded map in place, so the size below is still that of
    // the meadow.
    _maps->LoadMap("unknown", "", "", "", "");
    ASSERT_EQ(_maps->MapSize(), (Vector3{11, 17, 0}));
    EXPECT_EQ(_maps->PlayerSpawnPosition(), (Vector3{0, 0.001F, -6}));
    // Cell (0, 0) is the far left one: x = -(11 - 1) / 2 = -5 and z = (17 - 1) / 2 = 8.
    EXPECT_EQ(_maps->ConvertToPosition({0, 0}), (Vector3{-5, 0, 8}));
    // Half of the width 11 is 5.5, and the edge itself already counts as outside.
    EXPECT_FALSE(_maps->CheckInsideMap({5.5F, 0, 0}));
    // The margin and a further 0.01 come off each half: 5.5 - 0.5 - 0.01 = 4.99 and 8.5 - 0.5 -
    // 0.01 = 7.99. The height is kept.
    EXPECT_TRUE(Approximately(_maps->ConvertInsideMap({-9, 2, 9}, 0.5F), {-4.99F, 2, 7.99F}));
}

TEST_F(MapTest, AMapCanLoseItsSpawnPointsAndAWallStandWithoutAMap) {
    LoadMeadow();
    const Ref<Node> group = _maps->GetComponentInChildren<MapParent>()->SpawnerObjectParent->Child(0);
    EXPECT_GT(group->ChildCount(), 0);
    _maps->DestroySpawner();
    // The points are counted after a frame has passed; the group node itself stays.
    Loop::RunFrames(1);
    EXPECT_EQ(group->ChildCount(), 0);

    for (const Ref<Node>& piece :
         {_maps->ResourceLoadWall("wall_meadow_top"), _maps->ResourceLoadWormhole("Wormhole_0001")}) {
        ASSERT_TRUE(piece);
        EXPECT_FALSE(piece->GetComponentInParent<MapManager>());
    }
}

TEST_F(MapTest, AMapIsListedOnceAndTablesSortByKey) {
    MapParametersSO maps;
    for (const char* name : {"cave", "attic", "cave"}) {
        // A name added again replaces its earlier entry and goes to the end: cave, attic, cave
        // leaves attic, cave.
        maps.AddData({.Name = name});
    }
    ASSERT_EQ(maps.MapParametersList.size(), 2U);
    EXPECT_EQ(maps.MapParametersList.back().Name, "cave");
    maps.AddData({.Name = "barn"});
    maps.SortList();
    EXPECT_EQ(maps.MapParametersList.at(1).Name, "barn");

    // Keys are compared as text, so 10 comes before 7.
    MapObjectSO objects{.Objects = {{.Key = "7"}, {.Key = "10"}}};
    objects.SortList();
    EXPECT_EQ(objects.Objects.front().Key, "10");

    MapTypeSO types{.MapTypes = {{.Key = "2", .FloorDataKey = "201"}, {.Key = "1", .FloorDataKey = "101"}}};
    types.SortList();
    EXPECT_EQ(types.MapTypes.front().Key, "1");
    // Looks a type up by its floor data key and gives the type's own key, or nothing if no type
    // has it.
    EXPECT_EQ(types.GetKey("201"), "2");
    EXPECT_EQ(types.GetKey("999"), std::nullopt);
}

TEST_F(MapTest, EveryFloorRowHasAMapWithLighting) {
    const auto types = LoadMapAsset<MapTypeSO>(_maps, MapDataConst::MapTypeSOFilePath);
    for (const MasterData::Floor& floor : MasterUtility::GetTable<MasterData::Floors>()) {
        const auto map = _maps->GetMapParametersSOData(floor.BinaryIdentifier());
        ASSERT_TRUE(map) << floor.BinaryIdentifier();
        EXPECT_TRUE(types->GetMapName(std::stoi(map->MapTypeKey))) << map->Name;
        EXPECT_TRUE(LoadLighting::GetLightingData(std::stoi(map->MapTypeKey), MasterConst::MasterTimeZone::Night));
        // A time zone made from the bare number 3 has no lighting, and the lookup must say so by
        // an empty result.
        EXPECT_FALSE(LoadLighting::GetLightingData(std::stoi(map->MapTypeKey), MasterConst::MasterTimeZone(3)));
    }
}

} // namespace
} // namespace Quor
