/*
 * Measures capsule sweeps against a crowded field in three steps: straight on Bullet, through the
 * engine, and within whole frames where the bullets have colliders and move. A further case builds
 * a navigation mesh. Battlefield supplies the same positions and shots to the three sweep cases,
 * so their times can be compared, and Populate and Fire are shared by the two that go through the
 * engine. The sizes have to agree on both sides, though Bullet and the engine take them in
 * different forms.
 */
#include "engine/loop/loop.h"
#include "engine/loop/random.h"
#include "engine/navigation/nav_mesh.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics.h"

#include <benchmark/benchmark.h>
#include <btBulletCollisionCommon.h>

#include <algorithm>
#include <array>
#include <deque>

namespace Quor {
namespace {

constexpr int ShotCount = 1000;
constexpr int UnitCount = 60;
constexpr int BlockCount = 100;
constexpr float BulletRadius = 0.15F;
constexpr float BulletRod = 0.2F;
constexpr float BulletStep = 0.28F;
constexpr float UnitRadius = 0.4F;
constexpr float UnitRod = 0.8F;
constexpr Vector3 BlockSize{1, 2, 1};
constexpr Vector2 FieldSize{12, 24};
constexpr float FlightHeight = 0.8F;
constexpr int HitLimit = 16;

struct Shot {
    Vector3 From;
    Vector3 Direction;
};

/// The same crowded field for every case.
struct Battlefield {
    // The fixed seed makes the field repeatable. The values are drawn in sequence, so changing a
    // count or the order of the fills changes what is drawn after it.
    Battlefield() {
        RandomGenerator random(1);
        const auto place = [&] {
            return Vector3{random.Range(0.0F, FieldSize.x), FlightHeight, random.Range(0.0F, FieldSize.y)};
        };
        std::ranges::generate(Units, place);
        std::ranges::generate(Blocks, place);
        for (Shot& shot : Shots) {
            shot = {place(), Quaternion::Euler(0, random.Range(0.0F, FullTurnDegrees), 0) * Vector3::Forward};
        }
    }

    std::array<Vector3, UnitCount> Units;
    std::array<Vector3, BlockCount> Blocks;
    std::array<Shot, ShotCount> Shots;
};

btTransform At(Vector3 position) {
    return btTransform(btQuaternion::getIdentity(), {position.x, position.y, position.z});
}

/// The sweeps straight on Bullet's collision world, as a yardstick for this machine.
void Reference(benchmark::State& state) {
    const Battlefield field;
    btCapsuleShape unit(UnitRadius, UnitRod);
    // Bullet takes the half extents of a box, here 0.5, 1 and 0.5, and At serves just to turn the
    // vector into Bullet's type.
    btBoxShape block(At(BlockSize / 2).getOrigin());
    const btCapsuleShape bullet(BulletRadius, BulletRod);
    // The world keeps pointers to the objects, and a deque does not move its elements as it grows
    // at the end. It is declared before the world so that it outlives it.
    std::deque<btCollisionObject> objects;
    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher(&configuration);
    btDbvtBroadphase broadphase;
    btCollisionWorld world(&dispatcher, &broadphase, &configuration);
    const auto add = [&](btCollisionShape& shape, std::span<const Vector3> positions) {
        for (const Vector3 position : positions) {
            btCollisionObject& object = objects.emplace_back();
            object.setCollisionShape(&shape);
            object.setWorldTransform(At(position));
            world.addCollisionObject(&object);
        }
    };
    add(unit, field.Units);
    add(block, field.Blocks);

    for (auto _ : state) {
        for (const Shot& shot : field.Shots) {
            const btTransform from = At(shot.From);
            const btTransform to = At(shot.From + shot.Direction * BulletStep);
            // The callback remembers the closest hit so far, so each sweep needs a new one.
            btCollisionWorld::ClosestConvexResultCallback result(from.getOrigin(), to.getOrigin());
            world.convexSweepTest(&bullet, from, to, result);
            benchmark::DoNotOptimize(result);
        }
    }
}
BENCHMARK(Reference)->Name("reference")->Unit(benchmark::kMillisecond);

Ref<Node> Place(Vector3 position, std::string_view layer) {
    const Ref<Node> node = Node::Create();
    node->SetPosition(position);
    node->SetLayer(Layers::Index(layer));
    return node;
}

void AddCapsule(Node& node, float radius, float rod) {
    const auto capsule = node.AddComponent<CapsuleCollider>();
    capsule->SetRadius(radius);
    // The height here includes both round ends, while Bullet's counts the rod alone: a unit is 0.8
    // + 2 * 0.4 = 1.6 high.
    capsule->SetHeight(rod + 2 * radius);
}

/// Returns the layers of what it placed.
LayerMask Populate(const Battlefield& field) {
    for (const Vector3 position : field.Units) {
        AddCapsule(*Place(position, "Enemy"), UnitRadius, UnitRod);
    }
    for (const Vector3 position : field.Blocks) {
        Place(position, "Obstacle")->AddComponent<BoxCollider>()->SetSize(BlockSize);
    }
    return Layers::Mask({"Enemy", "Obstacle"});
}

int Fire(const Shot& shot, LayerMask mask, std::span<CastHit> hits) {
    // The shot's position is the middle of the rod, so the rod's ends lie 0.1 above and below it,
    // and with the radius the capsule is 0.5 long.
    const Vector3 halfRod = Vector3::Up * (BulletRod / 2);
    const Shape bullet = Shape::Capsule(shot.From - halfRod, shot.From + halfRod, BulletRadius);
    return Physics::CastAll(bullet, shot.Direction, BulletStep, mask, hits);
}

/// The reference's sweeps through the engine, which also reports every further hit.
void Sweeps(benchmark::State& state) {
    const Battlefield field;
    const LayerMask mask = Populate(field);
    std::array<CastHit, HitLimit> hits;
    for (auto _ : state) {
        for (const Shot& shot : field.Shots) {
            benchmark::DoNotOptimize(Fire(shot, mask, hits));
        }
    }
    Loop::Reset();
}
BENCHMARK(Sweeps)->Name("sweeps")->Unit(benchmark::kMillisecond);

/// A whole frame in which each bullet has a collider of its own and moves between the sweeps.
void BulletFrame(benchmark::State& state) {
    const Battlefield field;
    const LayerMask mask = Populate(field);
    std::vector<Ref<Node>> bullets;
    for (const Shot& shot : field.Shots) {
        // The bullets' layer is not in the mask, so the sweeps look for units and blocks and not
        // for other bullets.
        AddCapsule(*bullets.emplace_back(Place(shot.From, "PlayerBullet")), BulletRadius, BulletRod);
    }
    std::array<CastHit, HitLimit> hits;
    float travelled = 0;
    for (auto _ : state) {
        // Alternates between 0.28 and 0, so the bullets move every frame yet do not drift away
        // from where they started.
        travelled = BulletStep - travelled;
        for (std::size_t i = 0; i < bullets.size(); ++i) {
            const Shot& shot = field.Shots[i];
            benchmark::DoNotOptimize(Fire(shot, mask, hits));
            bullets[i]->SetPosition(shot.From + shot.Direction * travelled);
        }
        Loop::RunFrames();
    }
    Loop::Reset();
}
BENCHMARK(BulletFrame)->Name("bullet_frame")->Unit(benchmark::kMillisecond);

void NavigationBuild(benchmark::State& state) {
    constexpr int MapSize = 25;
    RandomGenerator random(1);
    NavLayout layout{.Ground = {0, 0, MapSize, MapSize}};
    for (int i = 0; i < BlockCount; ++i) {
        // Whole numbers put a block on a cell: (3, 7) gives a centre of (3.5, 1, 7.5) and a box
        // over 3 to 4 and 7 to 8. Blocks may share a cell.
        const Vector2 cell = ToVector2({random.Range(0, MapSize), random.Range(0, MapSize)});
        layout.Obstacles.push_back(Shape::Box(Vector3{cell.x, 0, cell.y} + BlockSize / 2, BlockSize / 2));
    }
    for (auto _ : state) {
        NavMesh mesh(layout);
        benchmark::DoNotOptimize(mesh);
    }
}
BENCHMARK(NavigationBuild)->Name("navigation_build")->Unit(benchmark::kMillisecond);

} // namespace
} // namespace Quor
