/*
 * Renders small scenes and overlays into bitmaps and compares single pixels, whole pictures and
 * draw call counts with what they should be. A test sets up nodes and an overlay painter, calls
 * CaptureFrame, then reads the picture through At. Statistics describe the last frame alone, so
 * they are read right after the capture they belong to. The painter, screen size and render scale
 * are global state which the fixture sets up and resets between tests. Other tests decode pictures
 * directly, or step the loop to compare the timing of effects with and without drawing.
 */
#include "engine/animation/animator.h"
#include "engine/animation/timeline_player.h"
#include "engine/assets/content.h"
#include "engine/assets/templates.h"
#include "engine/loop/loop.h"
#include "engine/render/draw_list.h"
#include "engine/render/frame.h"
#include "engine/render/pictures/atlas.h"
#include "engine/render/screen.h"
#include "engine/render/world/camera.h"
#include "engine/render/world/camera_rig.h"
#include "engine/render/world/mesh_renderer.h"
#include "engine/render/world/particles.h"
#include "tests/support/engine_test.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <sys/resource.h>

namespace Quor {
namespace {

constexpr Pixel Red{255, 0, 0, 255};
constexpr Pixel Blue{0, 0, 255, 255};
constexpr Pixel Black{0, 0, 0, 255};

// Most tests rely on the 100 x 200 screen: the middle is {50, 100}, where a box at the origin
// appears. The painter and render scale are global, so the destructor puts them back. Painters
// often capture a test's locals by reference and must not outlive it.
class Drawing : public EngineTest {
protected:
    Drawing() { Screen::SetSize({100, 200}); }

    ~Drawing() override {
        SetInterfacePainter({});
        Screen::SetRenderScale(1);
    }

    // Looks at the origin from ten units away along z. The blue background tells a pixel the
    // camera drew without a box from one nobody drew, which is black.
    static Ref<Camera> AddCamera() {
        const Ref<Camera> camera = Node::Create()->AddComponent<Camera>();
        camera->GetNode()->SetPosition({0, 0, -10});
        camera->Background = Color::Blue;
        return camera;
    }

    // Unlit keeps the colour free of shading, so tests can compare with Red exactly.
    static Ref<MeshRenderer> AddRedBox(Vector3 position) {
        const Ref<MeshRenderer> box = Node::Create()->AddComponent<MeshRenderer>();
        box->GetNode()->SetPosition(position);
        box->Color = Color::Red;
        box->Unlit = true;
        return box;
    }

    // The engine also calls the painter with a camera; a null camera means the screen's own
    // overlay. Without this check, the same items would be painted more than once. Whatever the
    // given function captures by reference must live until the last capture.
    static void PaintOverlay(std::function<void(DrawList&)> paint) {
        SetInterfacePainter([paint](DrawList& list, const Camera* camera) {
            if (camera == nullptr) {
                paint(list);
            }
        });
    }

    // Screen points count from the bottom left, bitmap rows from the top. On a picture 200 high, y
    // = 150 reads row 200 - 1 - 150 = 49. The point must lie inside the picture.
    static Pixel At(const Bitmap& picture, Vector2 screenPoint) {
        return picture.At(FloorToInt(screenPoint.x), picture.Size().y - 1 - FloorToInt(screenPoint.y));
    }
};

TEST_F(Drawing, ThingsShowWhereWorldToScreenSays) {
    const Ref<Camera> camera = AddCamera();
    const Vector3 place{2, 3, 1};
    AddRedBox(place);
    // This box is mirrored through the origin and sits on a layer the mask leaves out, so its
    // place must show the background.
    AddRedBox(-place)->GetNode()->SetLayer(Layers::Index("Hidden"));
    camera->CullingMask = Layers::Mask({"Default"});
    // Covers perspective at full and half resolution, then orthographic. Half resolution must not
    // change the screen coordinates that WorldToScreen returns.
    for (const auto& [orthographic, renderScale] : {std::pair{false, 1.0F}, {false, 0.5F}, {true, 1.0F}}) {
        camera->Orthographic = orthographic;
        Screen::SetRenderScale(renderScale);
        const Bitmap picture = CaptureFrame();
        const Vector3 onScreen = camera->WorldToScreen(place);
        // The middle is {50, 100}, so a point with positive x and y must land right of it and
        // above it.
        EXPECT_GT(onScreen.x, 50);
        EXPECT_GT(onScreen.y, 100);
        EXPECT_EQ(At(picture, onScreen.XY()), Red);
        EXPECT_EQ(At(picture, camera->WorldToScreen(-place).XY()), Blue);
        // The z of onScreen carries the depth that ScreenToWorld needs for the way back.
        EXPECT_LT(Distance(camera->ScreenToWorld(onScreen), place), 1e-3);
    }
}

TEST_F(Drawing, LeavingOutWhatIsHiddenChangesNoPixel) {
    Bitmap window({500, 500}, Red);
    // Clears the top 100 rows. The sprite spans y from -250 to 250, so it is see-through from y =
    // 150 upwards and solid red below.
    std::fill_n(&window.At(0, 0), 500 * 100, Pixel());
    const Shared<Sprite> open = Sprite::FromBitmap(std::move(window));
    PaintOverlay([&](DrawList& list) {
        list.AddBox({0, 0, 100, 200}, {.color = Color::Blue});
        // Lies entirely behind the solid part of the sprite, so skipping it must not change a
        // pixel. The blue box reaches higher and still shows through the clear rows.
        list.AddBox({0, 0, 100, 100}, {.color = Color::Black});
        list.AddSprite({-200, -250, 500, 500}, *open, Color::White);
        list.AddBox({0, 0, 60, 60}, {.color = Color::Black.WithAlpha(0.5F)});
    });
    const Bitmap picture = CaptureFrame();
    // One pixel on either side of the edge at 150 shows that the clear part uncovers the blue box
    // and the solid part covers it.
    EXPECT_EQ(At(picture, {50, 151}), Blue);
    EXPECT_EQ(At(picture, {50, 149}), Red);
    // Half transparent black over red leaves about 255 * 0.5 = 127.
    EXPECT_NEAR(At(picture, {30, 30}).r, 127, 1);
    EXPECT_EQ(LastFrameStatistics().drawCalls, 3) << "the black box is hidden";
}

TEST_F(Drawing, WhatMovesChangesOrGoesLeavesNoTrace) {
    const Ref<Camera> camera = AddCamera();
    camera->Target = Sprite::CreateRenderTarget({30, 30});
    const Ref<MeshRenderer> mesh = AddRedBox({});
    // The painter reads this by reference, so assigning it in the loop moves the box without
    // setting a new painter.
    Rect moving;
    PaintOverlay([&](DrawList& list) {
        list.AddBox({0, 0, 100, 150}, {.color = Color::Blue});
        list.AddSprite({70, 170, 30, 30}, *camera->Target, Color::White);
        list.AddBox(moving, {.color = Color::Red.WithAlpha(0.5F), .radius = 6});
    });
    // The steps cover different kinds of change. The third box crosses the blue box's upper edge
    // at y = 150, and the fourth lies off the 100 wide screen. The last is 9 wide, so its radius
    // of 6 exceeds half its side. The mesh stands still between the second and third, as both have
    // x = 40.
    for (const Rect next :
         {Rect{10, 10, 30, 30}, {40, 60, 30, 30}, {40, 140, 50, 30}, {200, 0, 30, 30}, {0, 0, 9, 9}}) {
        moving = next;
        mesh->GetNode()->SetPosition({next.x / 100, 0, 0});
        const Bitmap picture = CaptureFrame();
        // A frame at another size leaves nothing of the earlier picture to build on, so the
        // capture after it is drawn from scratch. It must match the one that followed the previous
        // step.
        Screen::SetSize({1, 1});
        CaptureFrame();
        Screen::SetSize({100, 200});
        const Bitmap anew = CaptureFrame();
        EXPECT_TRUE(std::equal(anew.Data(), anew.Data() + 100 * 200, picture.Data())) << next.x << ", " << next.y;
    }
}

TEST_F(Drawing, ATargetIsDrawnOnlyWhileItShows) {
    const Ref<Camera> camera = AddCamera();
    camera->Target = Sprite::CreateRenderTarget({100, 200});
    const Ref<MeshRenderer> box = AddRedBox({});
    PaintOverlay([](DrawList&) {});
    CaptureFrame();
    CaptureFrame();
    CaptureFrame();
    // The camera has a target that no painter shows, so drawing its box would be wasted work.
    EXPECT_EQ(LastFrameStatistics().drawCalls, 0);

    // The box moves while the target is unseen. The very frame that shows the target again must
    // have the new position, not what was last drawn into it.
    box->GetNode()->SetPosition({1, 2, 0});
    PaintOverlay([&](DrawList& list) { list.AddSprite({0, 0, 100, 200}, *camera->Target, Color::White); });
    const Bitmap picture = CaptureFrame();
    // The target has the screen's size and is shown at the same place, so the camera's screen
    // points apply to the picture directly.
    EXPECT_EQ(At(picture, camera->WorldToScreen({1, 2, 0}).XY()), Red);
    EXPECT_EQ(At(picture, {50, 100}), Blue);
}

TEST_F(Drawing, ATargetThatFillsTheScreenLooksTheSameHoweverItIsDrawn) {
    const Ref<Camera> camera = AddCamera();
    camera->Target = Sprite::CreateRenderTarget({100, 200});
    const Ref<MeshRenderer> box = AddRedBox({});
    const auto draw = [&](Rect area, Color color, bool grey = false) {
        PaintOverlay([&, area, color, grey](DrawList& list) {
            // The state applies to whatever is added after it, so grey is switched off again
            // before the green box.
            list.state.grey = grey;
            list.AddSprite(area, *camera->Target, color);
            list.state.grey = false;
            list.AddBox({10, 10, 20, 20}, {.color = Color::Green});
        });
        // Moving the box before each capture means that an old picture of the target would put the
        // red in the wrong place.
        box->GetNode()->SetPosition(box->GetNode()->Position() + Vector3{0.5F, 0, 0});
        return CaptureFrame();
    };
    constexpr Rect Whole{0, 0, 100, 200};
    // The counts differ because the target reaches the screen in different ways, yet the pixels
    // must agree. White comes again at the end to show that the two-call way returns after the
    // others.
    for (const auto& [color, drawCalls] : {std::pair{Color::White, 2},
                                           {Color::White.WithAlpha(0.5F), 4},
                                           {Color{0.5F, 0.5F, 0.5F, 1}, 3},
                                           {Color::White, 2}}) {
        const Bitmap picture = draw(Whole, color);
        EXPECT_EQ(LastFrameStatistics().drawCalls, drawCalls);
        EXPECT_EQ(At(picture, {20, 20}), (Pixel{0, 255, 0, 255}));
        // Tint and opacity scale the red alike: half grey and half transparency over black both
        // give 255 * 0.5 = 127.5.
        EXPECT_NEAR(At(picture, camera->WorldToScreen(box->GetNode()->Position()).XY()).r, 255 * color.r * color.a, 1);
    }
    // This corner shows the blue background, so equal channels prove that the target was greyed.
    const Pixel grey = At(draw(Whole, Color::White, true), {95, 195});
    EXPECT_EQ(grey.b, grey.r);
    // Covers the upper left quarter. The upper right must be black again, with no rest of the
    // full-screen target.
    const Bitmap half = draw({0, 100, 50, 100}, Color::White);
    EXPECT_EQ(At(half, {5, 195}), Blue);
    EXPECT_EQ(At(half, {95, 195}), Black);
}

TEST_F(Drawing, ABackdropStandsBehindTheWorldHoweverItIsDrawn) {
    // The screen is as high as the picture but a quarter as wide, so it shows columns 150 to 249:
    // green on the left, blue on the right. The red beside them must stay out of view.
    Bitmap stripes({400, 200}, Red);
    for (int y = 0; y < 200; ++y) {
        std::fill_n(&stripes.At(150, y), 50, Pixel{0, 255, 0, 255});
        std::fill_n(&stripes.At(200, y), 50, Blue);
    }
    const Ref<Camera> camera = AddCamera();
    camera->Backdrop = Sprite::FromBitmap(std::move(stripes));
    const auto showsIt = [](const Bitmap& picture) {
        return At(picture, {2, 90}) == Pixel{0, 255, 0, 255} && At(picture, {97, 10}) == Blue;
    };
    EXPECT_TRUE(showsIt(CaptureFrame())) << "an empty world is not smoothed";
    // Covers the backdrop completely for one frame, then uncovers it, so it has to come back after
    // not being seen.
    PaintOverlay([](DrawList& list) { list.AddBox({0, 0, 100, 200}, {.color = Color::Red}); });
    CaptureFrame();
    PaintOverlay([](DrawList&) {});
    EXPECT_TRUE(showsIt(CaptureFrame())) << "now it is a copy";
    Screen::SetSize({100, 100});
    // On a square screen, the picture shrinks to 200 x 100 and columns 100 to 299 show. Point x =
    // 2 now falls on column 104, which is red.
    EXPECT_EQ(At(CaptureFrame(), {2, 90}), Red) << "more of it shows";
    Screen::SetSize({100, 200});
    AddRedBox({});
    const Bitmap smoothed = CaptureFrame();
    EXPECT_TRUE(showsIt(smoothed));
    EXPECT_EQ(At(smoothed, {50, 100}), Red);
    camera->Target = Sprite::CreateRenderTarget({100, 200});
    // The target is squeezed to half its height. Its middle {50, 100} moves to {50, 50}, while
    // both stripes still cover the points that showsIt reads.
    PaintOverlay([&](DrawList& list) { list.AddSprite({0, 0, 100, 100}, *camera->Target, Color::White); });
    const Bitmap shownSmaller = CaptureFrame();
    EXPECT_TRUE(showsIt(shownSmaller));
    EXPECT_EQ(At(shownSmaller, {50, 50}), Red);
}

TEST_F(Drawing, AThousandLikeMeshesAreOneDrawCall) {
    AddCamera();
    for (int i = 0; i < 1000; ++i) {
        // Colours alternate between two values, so one call must be able to carry boxes of
        // different colours.
        AddRedBox({static_cast<float>(i) / 1000, 0, 0})->Color.g = static_cast<float>(i % 2);
    }
    CaptureFrame();
    EXPECT_EQ(LastFrameStatistics().drawCalls, 1);
    // A box has six faces of two triangles, so 1000 boxes make 12000.
    EXPECT_EQ(LastFrameStatistics().triangles, 12000);
}

TEST_F(Drawing, ATintReachesItsSubtreeAndLeavesNoTrace) {
    AddCamera();
    const Ref<Tint> tint = Node::Create()->AddComponent<Tint>();
    AddRedBox({})->GetNode()->SetParent(tint->GetNode());
    tint->Emission = Color::Green;
    // Emission is added to the box's own colour: red plus green gives yellow. Setting it to black
    // must bring back plain red, which shows that the box's colour was not overwritten.
    EXPECT_EQ(At(CaptureFrame(), {50, 100}), (Pixel{255, 255, 0, 255}));
    tint->Emission = Color::Black;
    EXPECT_EQ(At(CaptureFrame(), {50, 100}), Red);
    tint->Opacity = 0;
    // With no opacity, the box disappears and the background shows in its place.
    EXPECT_EQ(At(CaptureFrame(), {50, 100}), Blue);
}

TEST_F(Drawing, ARenderTargetShowsUprightInTheSameFrame) {
    const Shared<Sprite> target = Sprite::CreateRenderTarget({64, 64});
    const Ref<Camera> camera = AddCamera();
    camera->Target = target;
    camera->Background = Color::Clear;
    // The box is in the upper half of the target, so an upside-down picture would swap the two
    // results below. The lower half is clear and leaves the black screen visible.
    AddRedBox({0, 3, 0})->Size = {4, 4, 1};
    PaintOverlay([=](DrawList& list) { list.AddSprite({0, 0, 100, 100}, *target, Color::White); });
    const Bitmap picture = CaptureFrame();
    EXPECT_EQ(At(picture, {50, 75}), Red);
    EXPECT_EQ(At(picture, {50, 25}), Black);
}

TEST_F(Drawing, BoxesAreRoundedAndClippedInOneDrawCall) {
    PaintOverlay([](DrawList& list) {
        list.AddBox({0, 100, 100, 100},
                    {.color = Color::Red, .radius = 30, .borderWidth = 4, .borderColor = Color::Blue});
        // The clip covers 10 up to but not including 30 on both axes. Point 29 is painted while 9
        // and 30 are not.
        list.state.clip = Rect{10, 10, 20, 20};
        list.AddBox({0, 0, 100, 100}, {.color = Color::Red});
    });
    const Bitmap picture = CaptureFrame();
    // The first point lies outside the rounded corner. The border fills rows 100 to 103, so 103 is
    // blue and 104 already red.
    const std::vector<std::pair<Vector2, Pixel>> cases{{{2, 102}, Black}, {{50, 103}, Blue}, {{50, 104}, Red},
                                                       {{50, 150}, Red},  {{9, 20}, Black},  {{10, 20}, Red},
                                                       {{29, 29}, Red},   {{29, 30}, Black}};
    for (const auto& [point, expected] : cases) {
        EXPECT_EQ(At(picture, point), expected) << point.x << ", " << point.y;
    }
    // Neither the border nor the change of clip may split the batch.
    EXPECT_EQ(LastFrameStatistics().drawCalls, 1);
}

TEST_F(Drawing, SpritesSurviveAFullAtlasAndItsCompaction) {
    const Shared<Sprite> red = Sprite::FromBitmap(Bitmap({16, 16}, Red));
    float width = 40;
    PaintOverlay([&](DrawList& list) {
        list.AddSprite({0, 0, 16, 16}, *red, Color::White);
        // The box grows with each paint, so no two frames are alike. It starts at x = 20 and
        // cannot cover the sprite, which is 16 wide.
        list.AddBox({20, 0, ++width, 40}, {.color = Color::Blue, .radius = 7});
    });
    CaptureFrame();
    // Adds pictures of the largest permitted size to crowd the atlas while the small sprite is
    // still in use.
    for (int i = 0; i < 30; ++i) {
        Atlas::Instance().Add(Bitmap({Atlas::LargestSprite, Atlas::LargestSprite}));
    }
    for (int frame = 0; frame < 700; ++frame) {
        // ASSERT ends the test at the first wrong frame instead of repeating the failure hundreds
        // of times.
        ASSERT_EQ(At(CaptureFrame(), {8, 8}), Red);
    }
    EXPECT_EQ(LastFrameStatistics().drawCalls, 1);
    ReleaseGraphics();
    EXPECT_EQ(At(CaptureFrame(), {8, 8}), Red) << "only the device has the atlas' pixels";
}

TEST(Bitmaps, PicturesOfEveryKindAreRead) {
    const auto read = [](const std::string& name) { return Content::Read("tests/render/pictures/" + name); };
    // The same colour is stored in different formats. Grey is its brightness: 0.299 * 200 + 0.587
    // * 100 + 0.114 * 50 is about 124. The clear picture's values fit a colour multiplied by its
    // alpha: 200 * 128 / 255 is about 100.
    const std::pair<const char*, Pixel> cases[] = {
        {"colour.jpg", {200, 100, 50, 255}}, {"progressive.jpg", {200, 100, 50, 255}},
        {"grey.jpg", {124, 124, 124, 255}},  {"print.jpg", {200, 100, 50, 255}},
        {"deep.png", {200, 100, 50, 255}},   {"clear.png", {100, 50, 25, 128}},
    };
    for (const auto& [name, expected] : cases) {
        SCOPED_TRACE(name);
        const std::optional<Bitmap> picture = Bitmap::Decode(read(name));
        ASSERT_TRUE(picture);
        EXPECT_EQ(picture->Size(), Vector2Int(16, 16));
        const Pixel last = picture->At(15, 15);
        for (const auto channel : {&Pixel::r, &Pixel::g, &Pixel::b, &Pixel::a}) {
            // JPEG compression loses detail, so values may be off by 2.
            EXPECT_NEAR(last.*channel, expected.*channel, 2);
        }
    }
    const std::string whole = read("colour.jpg");
    // A picture missing its last few bytes is still accepted, but one cut in half is refused.
    EXPECT_TRUE(Bitmap::Decode(whole.substr(0, whole.size() - 8)));
    EXPECT_FALSE(Bitmap::Decode(whole.substr(0, whole.size() / 2)));

    std::string huge = whole;
    // FF C0 opens the frame header. After the marker, two bytes of length and one of precision
    // come height and width, two bytes each. The new bytes make both 0x1F00 = 7936, about 63
    // million pixels.
    huge.replace(huge.find("\xFF\xC0") + 5, 4, {0x1F, 0, 0x1F, 0});
    EXPECT_FALSE(Bitmap::DecodeSize(huge)) << "so few bytes cannot hold so many pixels";
    Bitmap::Decode(read("huffman.jpg")); // A decoder that trusts its table leaves its memory.
}

TEST(Bitmaps, APictureOfEndlessScansIsRefused) {
    const std::string picture = Content::Read("tests/render/pictures/progressive.jpg");
    // The last two bytes are the end marker. Scans inserted before it belong to the picture.
    const std::size_t end = picture.size() - 2;
    const std::size_t lastScan = picture.rfind("\xFF\xDA");
    std::string scans;
    for (int i = 0; i < 30; ++i) {
        scans += picture.substr(lastScan, end - lastScan);
    }
    // Reads scans by reference, so the last call inserts the wrapped version made below.
    const auto withScansAt = [&](std::size_t place) { return std::string(picture).insert(place, scans); };
    EXPECT_FALSE(Bitmap::Decode(withScansAt(end)));
    EXPECT_TRUE(Bitmap::Decode(withScansAt(picture.size()))) << "another file follows, as from a phone";
    // An application segment starts with a marker and a two-byte length, high byte first, which
    // counts itself: hence the + 2. This low byte is taken before scans is changed.
    const auto size = static_cast<char>(scans.size() + 2);
    scans = std::string{'\xFF', '\xE1', static_cast<char>((scans.size() + 2) >> 8), size} + scans;
    // Position 2 is just after the start marker. The scans are now data inside a segment and must
    // be skipped, not decoded.
    EXPECT_TRUE(Bitmap::Decode(withScansAt(2))) << "a thumbnail's, within the camera's data";
}

TEST(Bitmaps, NoTextsAreUnpacked) {
    // On Linux ru_maxrss counts kilobytes, so the shift gives megabytes. It is a peak that does
    // not fall, which is why the test compares it before and after.
    const auto peak = [] {
        rusage usage{};
        getrusage(RUSAGE_SELF, &usage);
        return usage.ru_maxrss >> 10;
    };
    const std::string file = Content::Read("tests/render/pictures/text.png");
    // A PNG chunk has its four-byte length before its name, so stepping back 4 takes in the whole
    // chunk.
    const std::size_t start = file.find("zTXt") - 4;
    const std::string text = file.substr(start, file.find("IDAT") - 4 - start); // 8 MB once it is unpacked.
    std::string full = file;
    for (int i = 0; i < 100; ++i) {
        full.insert(start, text);
    }
    const long before = peak();
    EXPECT_TRUE(Bitmap::Decode(full));
    // Unpacking 100 extra texts of 8 MB and keeping them would add about 800 MB.
    EXPECT_LT(peak() - before, 100) << "megabytes";
}

TEST_F(Drawing, DamagedPicturesAreLoggedErrors) {
    const std::string png = Bitmap({32, 32}, Red).EncodePng();
    EXPECT_FALSE(Sprite::Decode("not a picture", "junk"));
    EXPECT_FALSE(Sprite::Load("no/such/picture"));
    // The closing chunk is 12 bytes, so losing 24 also cuts into the chunk before it. A sprite
    // still comes back, since the painter dereferences it, but it must draw nothing.
    const Shared<Sprite> truncated = Sprite::Decode(png.substr(0, png.size() - 24), "truncated");
    PaintOverlay([=](DrawList& list) { list.AddSprite({0, 0, 32, 32}, *truncated, Color::White); });
    EXPECT_EQ(At(CaptureFrame(), {8, 8}), Black);
    // One error for each bad picture. They are collected after the capture so that one logged
    // while drawing counts too.
    EXPECT_EQ(TakeErrors().size(), 3U);
}

TEST_F(Drawing, PicturesThatWouldFillTheMemoryAreRefusedUntilOthersAreGone) {
    const std::string png = Bitmap({256, 500}).EncodePng();
    constexpr std::size_t FarTooMany = 3000;
    std::vector<Shared<Sprite>> held{Sprite::Decode(png, "first")};
    // Holding every sprite keeps its memory in use. The loop ends at the first null, or at a count
    // that means no limit was applied: 3000 pictures of 256 x 500 at four bytes a pixel are about
    // 1.5 GB.
    while (held.back() && held.size() < FarTooMany) {
        held.push_back(Sprite::Decode(png, "next"));
    }
    EXPECT_LT(held.size(), FarTooMany);
    EXPECT_EQ(TakeErrors().size(), 1U);
    // Letting go of the sprites must give back the room they took, so that the same picture loads
    // again.
    held.clear();
    EXPECT_TRUE(Sprite::Decode(png, "last"));
}

TEST_F(Drawing, TheRigCatchesUpWithinItsVolume) {
    const Ref<CameraRig> rig = Node::Create()->AddComponent<CameraRig>();
    rig->Follow = Node::Create();
    rig->Confiner = Node::Create()->AddComponent<CameraVolume>();
    // The volume is centred on the origin, so x may range from -2 to 2. The other axes leave
    // plenty of room.
    rig->Confiner->Size = {4, 100, 100};
    rig->Offset = {0, 20, 0};
    rig->Damping = {0, 0, 1};
    // Lets the rig settle at its starting place before the followed node jumps away.
    Loop::RunFrames();
    rig->Follow->SetPosition({10, 0, 10});
    Loop::RunSeconds(0.5);
    // X would go to 10 but is held at 2, and the offset lifts y to 20, both undamped. On z the
    // result fits a gap that shrinks to a hundredth over the damping time: after half of it, 10 *
    // 0.1 = 1 is left.
    EXPECT_LT(Distance(rig->GetNode()->Position(), {2, 20, 9}), 0.1);

    rig->ShakeAmplitude = 1;
    Loop::RunSeconds(2);
    rig->ShakeAmplitude = 0;
    Loop::RunFrames();
    // Once the shake stops, the rig must be exactly where it would have been without it, so the
    // shake must not add up in its position.
    EXPECT_LT(Distance(rig->GetNode()->Position(), {2, 20, 10}), 0.01);
}

TEST_F(Drawing, ParticlesStopOnceAndOnTheSameFrameWhetherDrawnOrNot) {
    AddCamera();
    // Both runs use the same seed, so their random particles match and drawing is the one
    // difference. The handler reads frame by reference and so records the frame in which the
    // effect stopped.
    const auto framesOfStops = [](bool isDrawn) {
        Random::Seed(1);
        const Ref<Particles> effect = Templates::Spawn<Particles>("tests/render/burst");
        effect->Duration = 0;
        std::vector<int> stops;
        int frame = 0;
        effect->OnStopped().Subscribe(effect, [&] { stops.push_back(frame); });
        for (; frame < 60; ++frame) {
            Loop::RunFrames();
            // The effect has to be alive until the stop is reported and not afterwards.
            EXPECT_EQ(effect->IsAlive(), stops.empty());
            if (isDrawn) {
                CaptureFrame();
            }
        }
        return stops;
    };
    const std::vector<int> stops = framesOfStops(false);
    ASSERT_EQ(stops.size(), 1U);
    EXPECT_GT(stops.front(), 35) << "the root must wait for its longest-lived child";
    EXPECT_EQ(framesOfStops(true), stops);
}

TEST_F(Drawing, AnimatorsAndTimelinesSendTheSameEventsWhetherDrawnOrNot) {
    AddCamera();
    Provide("test/walk.xml", R"(
        <controller name="walk">
          <state name="Walk"/>
          <clip name="Walk" length="0.3" loop="true"><event time="0.1" name="Step"/></clip>
        </controller>)");
    Provide("test/cue.xml", R"(
        <TimelinePlayer><timeline length="0.5"><signal time="0.25" name="Cue" value="1"/></timeline></TimelinePlayer>)");
    // Runs the same animation and timeline for 40 frames and notes the frame of each event. The
    // animator, signal and stop handlers share one list, so their order is compared as well.
    const auto framesOfEvents = [](bool isDrawn) {
        const Ref<Node> box = AddRedBox({})->GetNode();
        const Ref<Animator> animator = box->AddComponent<Animator>();
        animator->SetController(LoadRecord<AnimatorController>("test/walk.xml"));
        const Ref<TimelinePlayer> timeline = Templates::Spawn<TimelinePlayer>("test/cue");
        std::vector<int> events;
        int frame = 0;
        animator->OnEvent().Subscribe(box, [&](const std::string&) { events.push_back(frame); });
        timeline->OnSignal("Cue").Subscribe(box, [&](float) { events.push_back(frame); });
        timeline->OnStopped().Subscribe(box, [&] { events.push_back(frame); });
        timeline->Play();
        for (; frame < 40; ++frame) {
            Loop::RunFrames();
            if (isDrawn) {
                CaptureFrame();
            }
        }
        // The handlers are bound to the box but write to locals of this function. Destroying it
        // and running a frame ends them before those locals go.
        box->Destroy();
        Loop::RunFrames();
        return events;
    };
    const std::vector<int> events = framesOfEvents(false);
    // The looping clip steps at 0.1 and 0.4, the cue comes at 0.25 and the timeline ends at 0.5. A
    // third step would come at 0.7.
    EXPECT_EQ(events.size(), 4U);
    EXPECT_EQ(framesOfEvents(true), events);
}

TEST_F(Drawing, ALoopEndsWithItsRoundAndAPooledEffectPlaysAgain) {
    const Ref<Particles> effect = Node::Create()->AddComponent<Particles>();
    effect->Rate = 20;
    effect->Loop = true;
    Loop::RunSeconds(2.2);
    // At 20 particles a second, a steady count of 10 means that they live about half a second.
    EXPECT_NEAR(effect->Count(), 10, 1);
    // The effect is in the middle of a round and may finish it. The checks at 3.3 and 3.7 seconds
    // fit a round that ends at 3.0, with the last particle gone at 3.5.
    effect->SetLooping(false);
    Loop::RunSeconds(1.1);
    EXPECT_TRUE(effect->IsAlive());
    Loop::RunSeconds(0.4);
    EXPECT_FALSE(effect->IsAlive());

    // Switching a node off and on is how a pooled effect is used again, so it must start from time
    // zero and emit as if new.
    effect->GetNode()->SetActive(false);
    effect->GetNode()->SetActive(true);
    EXPECT_TRUE(effect->IsEmitting());
    EXPECT_EQ(effect->PlaybackTime(), 0);
}

TEST_F(Drawing, ParticlesShowInsideACanvas) {
    Provide("sparkle.xml", R"(<Canvas><Particles component="ParticleImage" burst="1" picture="effects/dot" size="200"
                                                 alphas="1" color="red"/></Canvas>)");
    Templates::Spawn("sparkle");
    Loop::RunFrames(2);
    const Bitmap picture = CaptureFrame();
    EXPECT_EQ(At(picture, {58, 100}), Red);
    // The dot ends within 20 pixels of the middle, so the size of 200 is not in pixels of this
    // small screen.
    EXPECT_EQ(At(picture, {70, 100}), Black);
}

/// Set QUOR_SHOTS to a folder to look at the pictures.
TEST_F(Drawing, TheSampleSceneDrawsWithoutErrors) {
    // Captures and checks the frame in any case and saves it only when the variable is set. The
    // folder must exist, since ofstream does not create it.
    const auto shoot = [](const std::string& name) {
        const Bitmap picture = CaptureFrame();
        EXPECT_GT(LastFrameStatistics().triangles, 1000);
        if (const char* folder = std::getenv("QUOR_SHOTS")) {
            std::ofstream(std::string(folder) + "/" + name + ".png", std::ios::binary) << picture.EncodePng();
        }
    };
    // The sample scene is drawn at the normal size instead of the fixture's small one.
    Screen::SetSize(Screen::DefaultSize);
    Templates::Spawn("tests/render/meadow")->FindChild("hero")->GetComponent<Animator>()->SetBool("IsMove", true);
    Loop::RunSeconds(0.2);
    shoot("meadow");

    // The camera comes with the spawned scene, so this has to follow the spawn.
    const Ref<Node> camera = Camera::Main()->GetNode();
    camera->SetPosition({0, 1.8F, -5.5F});
    camera->LookAt({0, 0.8F, -1});
    shoot("portrait");
}

} // namespace
} // namespace Quor
