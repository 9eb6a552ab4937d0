/*
 * Checks physics queries, contact callbacks and the separation of units in a live scene. Tests
 * place colliders along the z axis, then either query them directly or run frames and read what
 * changed. The numbers rest on default sizes: a radius of 0.5 for spheres and capsules, a side of
 * 1 for boxes.
 */
#include "engine/assets/templates.h"
#include "engine/loop/loop.h"
#include "engine/physics/collider.h"
#include "engine/physics/contacts.h"
#include "tests/support/engine_test.h"

#include <gmock/gmock.h>

#include <limits>

namespace Quor {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class ContactLog final : public Component, public ContactListener {
public:
    std::vector<std::string> AfterFrame() {
        Loop::RunFrames();
        // Leaves the list empty, so each call returns what was logged since the last one,
        // including frames run elsewhere in between.
        return std::exchange(_lines, {});
    }

private:
    void OnTriggerEnter(Ref<Collider> other) override { _lines.push_back("enter " + other->GetNode()->Name); }
    void OnTriggerStay(Ref<Collider> other) override { _lines.push_back("stay " + other->GetNode()->Name); }
    void OnTriggerExit(Ref<Collider> other) override { _lines.push_back("exit " + other->GetNode()->Name); }
    void OnCollisionEnter(Ref<Collider> other) override { _lines.push_back("bump " + other->GetNode()->Name); }

    std::vector<std::string> _lines;
};

/// The name is the layer too.
template <class T>
Ref<T> Place(std::string name, float z) {
    const Ref<Node> node = Node::Create(name);
    const Ref<T> collider = node->AddComponent<T>();
    node->SetPosition({0, 0, z});
    node->SetLayer(Layers::Index(name));
    return collider;
}

Ref<Node> PlaceUnit(float z, bool isImmovable = false) {
    const Ref<Node> node = Place<CapsuleCollider>("Enemy", z)->GetNode();
    node->AddComponent<RigidBody>()->IsImmovable = isImmovable;
    return node;
}

// The direction has length 3, yet the expected distances are in world units. A miss gives -1,
// which no hit can equal.
float DistanceAhead(LayerMask mask = AllLayers) {
    const CastHit hit = Physics::Raycast({}, {0, 0, 3}, std::numeric_limits<float>::infinity(), mask);
    return hit ? hit.Distance : -1;
}

using PhysicsTest = EngineTest;

// No frame runs between a change and its query. The capsule's centre moves to z 6; lying along z
// it reaches 1 forward, which gives 5, and stretched by 3 it gives 3. The parent's move while
// inactive counts on its return: 7 - 3 = 4.
TEST_F(PhysicsTest, QueriesSeeEveryChangeAtOnce) {
    const auto capsule = Place<CapsuleCollider>("Enemy", 5);
    const Ref<Node> parent = Node::Create();
    capsule->GetNode()->SetParent(parent);
    EXPECT_NEAR(DistanceAhead(), 4.5, 1e-3);
    parent->SetPosition({0, 0, 1});
    EXPECT_NEAR(DistanceAhead(), 5.5, 1e-3);
    capsule->SetDirection(CapsuleDirection::Z);
    EXPECT_NEAR(DistanceAhead(), 5, 1e-3);
    capsule->GetNode()->SetLocalScale({1, 1, 3});
    EXPECT_NEAR(DistanceAhead(), 3, 1e-3);
    EXPECT_EQ(DistanceAhead(Layers::Mask({"Wall"})), -1);
    capsule->GetNode()->SetLayer(Layers::Index("Wall"));
    EXPECT_NEAR(DistanceAhead(Layers::Mask({"Wall"})), 3, 1e-3);
    parent->SetActive(false);
    EXPECT_EQ(DistanceAhead(), -1);
    parent->SetPosition({0, 0, 2});
    parent->SetActive(true);
    EXPECT_NEAR(DistanceAhead(), 4, 1e-3);
}

TEST_F(PhysicsTest, AFullBufferKeepsTheNearestHits) {
    for (const float z : {6, 0, 2, 4}) {
        Place<BoxCollider>("Wall", z)->IsTrigger = true;
    }
    const Shape ball = Shape::Sphere({}, 0.25F);
    CastHit hits[2];
    // The box at 0 overlaps the ball from the start and comes first. The next has its near face at
    // 1.5, less the radius 0.25 makes 1.25. The box at 6 is dropped although it was placed first.
    ASSERT_EQ(Physics::CastAll(ball, Vector3::Forward, 99, AllLayers, hits), 2);
    EXPECT_EQ(hits[0].Distance, 0);
    EXPECT_NEAR(hits[1].Distance, 1.25, 1e-3);
    EXPECT_EQ(Physics::Cast(ball, Vector3::Forward, 99).Collider, hits[1].Collider);
    EXPECT_THAT(Physics::Overlap(ball), ElementsAre(hits[0].Collider));
}

TEST_F(PhysicsTest, ContactsEnterStayAndExit) {
    const auto zone = Place<SphereCollider>("Zone", 0);
    const auto player = Place<CapsuleCollider>("Player", 0.9F);
    zone->IsTrigger = true;
    Loop::RunFrames();
    const auto log = zone->GetNode()->AddComponent<ContactLog>();
    EXPECT_THAT(log->AfterFrame(), ElementsAre("enter Player"));
    EXPECT_THAT(log->AfterFrame(), ElementsAre("stay Player"));

    player->SetEnabled(false);
    player->SetEnabled(true);
    EXPECT_THAT(log->AfterFrame(), ElementsAre("enter Player"));
    // Two radii of 0.5 overlap up to a distance of 1, so 1.01 ends the trigger contact. Between
    // solid colliders the same gap of 0.01 still counts as a bump.
    player->GetNode()->SetPosition({0, 0, 1.01F});
    EXPECT_THAT(log->AfterFrame(), ElementsAre("exit Player"));
    zone->IsTrigger = false;
    EXPECT_THAT(log->AfterFrame(), ElementsAre("bump Player"));
    player->GetNode()->Destroy();
    Loop::RunFrames();
    EXPECT_THAT(log->AfterFrame(), IsEmpty());
}

TEST_F(PhysicsTest, TheMatrixDecidesWhoMeets) {
    Provide("test/matrix.xml", R"(<ContactMatrix><rule layer="Zone" meets="Player, Floor"/></ContactMatrix>)");
    Templates::Spawn("test/matrix");
    const auto zone = Place<SphereCollider>("Zone", 0)->GetNode()->AddComponent<ContactLog>();
    Place<BoxCollider>("Wall", 0);
    const auto player = Place<BoxCollider>("Player", 0)->GetNode()->AddComponent<ContactLog>();
    EXPECT_THAT(zone->AfterFrame(), ElementsAre("bump Player"));
    // The rule works one way: the zone hears of the player, but the player, whose layer has no
    // rule, hears of neither zone nor wall in either frame.
    EXPECT_THAT(player->AfterFrame(), IsEmpty());
}

TEST_F(PhysicsTest, UnitsPushEachOtherButNotTheImmovableNorIntoWalls) {
    const Ref<Node> first = PlaceUnit(0);
    const Ref<Node> second = PlaceUnit(0.6F);
    const Ref<Node> turret = PlaceUnit(10, true);
    const Ref<Node> cornered = PlaceUnit(10.5F);
    Place<BoxCollider>("Wall", 11.75F);
    // The first pair overlaps by 0.4 and shares it, 0.2 each. The cornered unit would need z 11 to
    // clear the turret, but the wall's face at 11.25 less its radius stops it just short of 10.75.
    Loop::RunFrames(5);
    EXPECT_LT(Distance(first->Position(), {0, 0, -0.2F}), 1e-3);
    EXPECT_LT(Distance(second->Position(), {0, 0, 0.8F}), 1e-3);
    EXPECT_EQ(turret->Position().z, 10);
    EXPECT_NEAR(cornered->Position().z, 10.749, 1e-3);
}

} // namespace
} // namespace Quor
