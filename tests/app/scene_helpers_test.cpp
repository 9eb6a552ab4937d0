/*
 * Checks the helpers that scenes use for cameras, canvases and the loading of further scenes.
 * Nodes are spawned from markup and scenes are provided as text, after which the tests call the
 * helpers or inject input and look up what exists. Work that ends later is given loop time before
 * it is checked.
 */
#include "app/effects/canvas_effect_controller.h"
#include "app/scenes/camera_setter.h"
#include "app/scenes/load_scene.h"
#include "engine/input/input.h"
#include "engine/render/world/camera.h"
#include "engine/scene/lookup.h"
#include "engine/scene/scenes.h"
#include "engine/ui/canvas.h"
#include "tests/support/markup_test.h"

namespace Quor {
namespace {

using SceneHelpers = MarkupTest;

TEST_F(SceneHelpers, ACameraTakesTheDepthAndTheLayerOfItsPlaceOnTheScreen) {
    const Ref<Node> node = Spawn("<Camera/>");
    const auto setter = node->AddComponent<CameraSetter>();
    const auto camera = node->GetComponent<Camera>();
    EXPECT_TRUE(camera->Orthographic);

    setter->Type = CameraSetter::SettingType::Standard3D;
    setter->Depth = CameraSetter::DepthType::Header;
    setter->ReInitializeDepth(5);
    EXPECT_FALSE(camera->Orthographic);
    // The header's base of 1000 plus the 5 passed in.
    EXPECT_EQ(camera->Depth, 1005);
    EXPECT_NE(camera->CullingMask, 0);
    // The two masks share no bit, so the header camera does not draw the layers of the middle of
    // the scene.
    EXPECT_EQ(camera->CullingMask & CameraSetter::GetCullingMask(CameraSetter::DepthType::Scene_Middle), 0);
}

TEST_F(SceneHelpers, ACanvasIsLentToTheEffectsCameraAndGivenBack) {
    const Ref<Node> root = Spawn("<Node><Canvas/><Camera/><Camera/></Node>");
    const auto canvas = root->GetComponentInChildren<Canvas>();
    const auto cameras = root->GetComponentsInChildren<Camera>();
    canvas->WorldCamera = cameras.at(0);
    const auto controller = New<CanvasEffectController>();
    controller->Initialize(cameras.at(1));
    int openings = 0;
    controller->Add(canvas, [&] { ++openings; });

    // A second round shows that the loan can be repeated after being given back. The callback is
    // expected once in all, at the first opening.
    for (int round = 0; round < 2; ++round) {
        controller->Open();
        EXPECT_EQ(canvas->WorldCamera, cameras.at(1));
        EXPECT_FALSE(cameras.at(0)->IsActiveAndEnabled());
        controller->Close();
        // Closing needs a frame to take effect before the canvas and its former camera are
        // checked.
        Loop::RunFrames();
        EXPECT_EQ(canvas->Mode, CanvasMode::Overlay);
        EXPECT_TRUE(cameras.at(0)->IsActiveAndEnabled());
    }
    EXPECT_EQ(openings, 1);
}

TEST_F(SceneHelpers, ASubSceneIsAddedOnceHoweverOftenItIsAskedFor) {
    Provide("scenes/extra.xml", "<Scene><Camera/></Scene>");
    // The scene is named twice in the list and asked for twice below. The single camera found at
    // the end shows that one copy was added.
    const auto loader = Spawn(R"(<LoadScene preloadScenes="Extra, Extra"/>)")->GetComponent<LoadScene>();
    loader->AddScenes();
    // The second request finds the first under way. Its task must still finish, or a caller
    // waiting on it would hang.
    const Task<> second = loader->AddScenes();
    Loop::RunSeconds(1);
    EXPECT_TRUE(second.IsDone());
    EXPECT_EQ(FindComponents<Camera>().size(), 1);
}

TEST_F(SceneHelpers, AScreenGoesOnAtATouch) {
    Provide("scenes/next.xml", "<Scene/>");
    Spawn(R"(<SceneChangeScreenPresenter nextScene="Next"/>)");
    Loop::RunSeconds(1);
    // Time alone does not move the screen on, so the change checked below is due to the touch.
    EXPECT_FALSE(Scenes::Find("Next"));
    Input::InjectPointerDown({100, 100});
    Input::InjectPointerUp({100, 100});
    Loop::RunSeconds(1);
    EXPECT_TRUE(Scenes::Find("Next"));
}

} // namespace
} // namespace Quor
