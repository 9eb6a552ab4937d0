/*
 * Checks where the battle camera comes to rest and how it is framed. One suite runs for each
 * pairing of camera option and floor and holds both the battle's camera and the clip that previews
 * the option to the same limits. The other tests cover a taller screen and the camera that follows
 * a node.
 */
#include "base/format.h"
#include "battle/flow/battle_camera.h"
#include "engine/assets/templates.h"
#include "engine/render/world/camera.h"
#include "engine/render/world/camera_rig.h"
#include "tests/support/battle_test.h"

namespace Quor {
namespace {

using Position = LocalUserData::CameraPositionType;

struct View {
    Position Option;
    int FloorId;
    /// Where the camera stops for a player in the near left and the far right corner.
    Vector3 Nearest;
    Vector3 Farthest;
};

void PrintTo(const View& view, std::ostream* out) {
    *out << "position " << static_cast<int>(view.Option) << " on floor " << view.FloorId;
}

class CameraTest : public BattleTest, public testing::WithParamInterface<View> {
protected:
    static void Choose(Position position) {
        const auto store = GetDataStore<LocalUserDataStore>();
        auto options = store->LocalUserData.Value()->ToValues();
        options.CameraPosition = position;
        RunUntilDone(store->Save(options));
    }

    static Vector3 CameraFor(Vector3 player, const std::string& picture) {
        PlacePlayer(player);
        // The camera gets a second to settle before its position is read.
        Loop::RunSeconds(1);
        Shot(Format("camera_{0}_{1}_{2}", static_cast<int>(GetParam().Option), GetParam().FloorId, picture));
        return Camera::Main()->GetNode()->Position();
    }
};

TEST_P(CameraTest, FollowsThePlayerAsFarAsItsVolumeGoes) {
    UseFloor(GetParam().FloorId);
    StartBattle();
    Choose(GetParam().Option);
    // The first battle began before the option was saved, so it is killed and the camera of a
    // second one is measured.
    KillBattle();
    StartBattle();

    CameraFor(PlayerPosition(), "1_start");
    CameraFor({1, 0, 1}, "2_middle");
    EXPECT_LT(Distance(CameraFor({-5, 0, -8}, "3_near"), GetParam().Nearest), 0.01F);
    EXPECT_LT(Distance(CameraFor({5, 0, 8}, "4_far"), GetParam().Farthest), 0.01F);
}

TEST_P(CameraTest, IsFramedAlikeInTheClipOfTheSettings) {
    const bool isNear = GetParam().Option == Position::TypeA;
    const Ref<Node> clip =
        Templates::Load(isNear ? "movies/camera_preview_type_a_1" : "movies/camera_preview_type_d_1");
    const Ref<CameraRig> rig = clip->GetComponentInChildren<CameraRig>(Inactive::Include);
    // A point far outside the volume is pulled to its nearest corner, which shows the limits
    // without moving a player.
    EXPECT_EQ(rig->Confiner->ClosestPoint({-99, 0, -99}), GetParam().Nearest);
    EXPECT_EQ(rig->Confiner->ClosestPoint({99, 0, 99}), GetParam().Farthest);

    StartBattle();
    EXPECT_EQ(rig->Offset, Camera::Main()->GetComponent<CameraRig>()->Offset);
    EXPECT_EQ(rig->GetComponent<Camera>()->FieldOfView, Camera::Main()->FieldOfView);
    EXPECT_LT(Distance(rig->GetNode()->Forward(), Camera::Main()->GetNode()->Forward()), 0.001F);
}

TEST_F(BattleTest, ATallerScreenSeesAsMuchWidthAtOnce) {
    StartBattle();
    const auto columnBesideThePlayer = [] {
        // This point lies one unit beside the player. If the visible width changed with the
        // screen's height, it would move to another pixel column.
        return Camera::Main()->WorldToScreen(PlayerPosition() + Vector3::Right).x;
    };
    Loop::RunFrames();
    const float before = columnBesideThePlayer();
    Screen::SetSize({540, 1170});
    Loop::RunFrames();
    EXPECT_NEAR(columnBesideThePlayer(), before, 2);
    Screen::SetSize(Screen::DefaultSize);
    Loop::RunFrames();
    EXPECT_NEAR(columnBesideThePlayer(), before, 0.01);
}

using FollowCameraTest = EngineTest;

TEST_F(FollowCameraTest, ItKeepsItsDistanceAndItsHeight) {
    const Ref<Node> hero = Node::Create("hero");
    const Ref<CameraController> camera = Node::Create("camera")->AddComponent<CameraController>();
    camera->FollowObject = hero;
    hero->SetPosition({0, 5, 2.5F});
    Loop::RunSeconds(1);
    // The camera comes to rest 2.8 behind the hero, as 10 - 7.2 shows below. At 2.5 the hero is
    // closer than that, and the camera stays at 0 instead of backing off to -0.3.
    EXPECT_EQ(camera->GetNode()->Position(), (Vector3{0, 14, 0}));

    hero->SetPosition({0, 5, 10});
    Loop::RunSeconds(4);
    EXPECT_LT(Distance(camera->GetNode()->Position(), {0, 14, 7.2F}), 0.01F);
}

// TypeA lets the camera move by 4 sideways and 10 in depth, TypeB by 9 in depth only. Each option
// is given with two floors and the same limits for both.
INSTANTIATE_TEST_SUITE_P(BothPositions, CameraTest,
                         testing::Values(View{Position::TypeA, 102, {-2, 22, -14.5F}, {2, 22, -4.5F}},
                                         View{Position::TypeA, 202, {-2, 22, -14.5F}, {2, 22, -4.5F}},
                                         View{Position::TypeB, 102, {0, 27, -16}, {0, 27, -7}},
                                         View{Position::TypeB, 302, {0, 27, -16}, {0, 27, -7}}));

} // namespace
} // namespace Quor
