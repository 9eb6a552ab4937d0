/*
 * Walks an agent over a surface built from colliders and measures how far it goes and whether it
 * brushes against anything. Tiles are placed first and the surface is built after them, since an
 * agent finds no way before that. Walk then moves the node by small steps towards the steering
 * target, as a unit in the game would.
 */
#include "engine/loop/random.h"
#include "engine/navigation/nav_agent.h"
#include "engine/navigation/nav_surface.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"
#include "tests/support/engine_test.h"

namespace Quor {
namespace {

class NavAgentTest : public EngineTest {
protected:
    // Obstacles block everyone, while Water belongs to an area that an agent's mask can leave out.
    NavAgentTest() {
        surface->Obstacles = {"Obstacle"};
        surface->Areas = {{"NotFly", {"Water"}}};
    }

    static void PlaceTile(std::string_view layer, Vector3 position) {
        const Ref<Node> tile = Node::Create();
        tile->SetPosition(position);
        tile->SetLayer(Layers::Index(layer));
        tile->AddComponent<BoxCollider>();
    }

    /// Returns the distance walked, and notes whether a body a little slimmer than the clearance touched anything.
    float Walk(Vector3 from, Vector3 to) {
        // The destination is set again before every step, so each step follows a path from where
        // the node now stands. The walk ends on arrival, when no path is found, or after 200
        // units, so that an agent going to and fro cannot hang the test.
        constexpr float Stride = 0.05F;
        const Ref<Node> node = agent->GetNode();
        agent->Warp(from);
        hasTouched = false;
        float walked = 0;
        for (; !Approximately(node->Position(), to) && walked < 200 && agent->SetDestination(to); walked += Stride) {
            node->SetPosition(MoveTowards(node->Position(), agent->SteeringTarget(), Stride));
            hasTouched = hasTouched || !Physics::Overlap(Shape::Sphere(node->Position(), 0.2F)).empty();
        }
        return walked;
    }

    Ref<NavSurface> surface = Node::Create()->AddComponent<NavSurface>();
    Ref<NavAgent> agent = Node::Create()->AddComponent<NavAgent>();
    bool hasTouched = false;
};

TEST_F(NavAgentTest, AWalkerRoundsAPondThatAFlyerCrosses) {
    // No surface has been built yet, so there is nowhere to go.
    EXPECT_FALSE(agent->SetDestination(Vector3::One));
    for (const float x : {-2, -1, 0, 1, 2}) {
        PlaceTile("Water", {x, 0, 0});
    }
    surface->Build({-6, -6, 12, 12});

    // With the default mask the way leads straight over the water, from -4 to 4.
    EXPECT_NEAR(Walk({0, 0, -4}, {0, 0, 4}), 8, 0.1);
    // Clearing the area's bit closes the pond to this agent, which now has to go round.
    agent->AreaMask &= ~Navigation::AreaMask("NotFly");
    EXPECT_NEAR(Walk({0, 0, -4}, {0, 0, 4}), 10.3, 0.3);
    // Walk resets the flag at its start, so this speaks of the second walk alone and not of the
    // flight over the water.
    EXPECT_FALSE(hasTouched);
}

TEST_F(NavAgentTest, CrossesClutteredMapsWithoutDithering) {
    // A fixed seed gives the same map and trips on each run.
    RandomGenerator random(7);
    for (int i = 0; i < 60; ++i) {
        const Vector2 cell = ToVector2({random.Range(-12, 13), random.Range(-10, 11)});
        PlaceTile("Obstacle", {cell.x, 0, cell.y});
    }
    surface->Build({-12.5F, -12.5F, 25, 25});
    for (int trip = 0; trip < 30; ++trip) {
        const Vector3 from{random.Range(-11.0F, 11.0F), 0, -11.5F};
        const Vector3 to{random.Range(-11.0F, 11.0F), 0, 11.5F};
        // A detour of 15 percent is allowed. The longest trip is about 32 units, so a walk that
        // only ends at the cap of 200 is far over the limit.
        EXPECT_LT(Walk(from, to), 1.15F * Distance(from, to)) << trip;
        EXPECT_FALSE(hasTouched) << trip;
    }
}

} // namespace
} // namespace Quor
