/*
 * Checks which layers block a unit's capsule and where the capsule's axis points. The first test
 * runs a table of unit kinds and buffs, builds a body for each row and compares its mask with the
 * buffs on and after their reset. The second needs nodes, so it runs on the engine fixture.
 */
#include "battle/units/capsule_collider_info.h"

#include "engine/physics/collider.h"
#include "protocol/schema/buff_effect_id.h"
#include "tests/support/engine_test.h"

namespace Quor {
namespace {

using namespace BattleLayers;
using BuffEffectId::WallWalker;
using BuffEffectId::WaterWalker;

TEST(CapsuleColliderInfo, ItsKindAndItsWalkerBuffsDecideWhatStopsAUnit) {
    const struct {
        UnitType Type;
        bool IsFly;
        bool IsPhysicalFix;
        std::vector<int> Buffs;
        std::vector<std::string_view> Obstacles;
    } cases[] = {
        {UnitType::Player, false, false, {}, {Wall, Obstacle, Water, EnemyPhysicalFix}},
        {UnitType::Player, false, false, {WaterWalker}, {Wall, Obstacle, EnemyPhysicalFix}},
        {UnitType::Familiar, false, false, {WallWalker}, {Wall, Water, EnemyPhysicalFix}},
        {UnitType::Player, false, false, {WaterWalker, WallWalker}, {Wall, EnemyPhysicalFix}},
        {UnitType::Enemy, true, false, {}, {Wall}},
        {UnitType::Enemy, true, true, {}, {Wall, Player, Familiar}},
    };
    for (const auto& row : cases) {
        CapsuleColliderInfo body(nullptr, 1, row.Type, row.IsFly, row.IsPhysicalFix);
        const LayerMask withoutBuffs = body.ObstacleLayerMask;
        LayerMask expected = 0;
        for (const std::string_view layer : row.Obstacles) {
            expected |= Layers::Mask({layer});
        }
        for (const int buff : row.Buffs) {
            // WaterWalker takes Water out of the mask, and WallWalker takes out Obstacle while
            // Wall stays.
            body.AddBuff(buff);
        }
        EXPECT_EQ(body.ObstacleLayerMask, expected);
        // Resetting must bring back the mask of the constructor, not an empty one.
        body.ResetBuff();
        EXPECT_EQ(body.ObstacleLayerMask, withoutBuffs);
    }
}

using CapsuleAxisTest = EngineTest;

TEST_F(CapsuleAxisTest, ItTurnsWithTheNode) {
    using CapsuleColliderExtension::GetVectorDirection;
    const Ref<Node> node = Node::Create();
    const auto capsule = node->AddComponent<CapsuleCollider>();
    capsule->SetDirection(CapsuleDirection::Z);
    node->SetRotation(Quaternion::Euler(0, 90, 0));
    // Without a node the answer is the capsule's own axis, so the quarter turn shows only in the
    // next check.
    EXPECT_EQ(GetVectorDirection(capsule), Vector3::Forward);
    EXPECT_TRUE(Approximately(GetVectorDirection(capsule, node), Vector3::Right));
    // A null capsule is answered with the upward axis, even beside a turned node.
    EXPECT_EQ(GetVectorDirection(nullptr, node), Vector3::Up);
}

} // namespace
} // namespace Quor
