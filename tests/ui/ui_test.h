/*
 * Shows markup on a screen of fixed size, works it with one injected finger and reads back where
 * things are. Show comes first, because Get searches the root that it spawns. The finger methods
 * inject input and then run the frames that handle it, so a test can check results right after the
 * call. Areas and tap points come from Inspection by name.
 */
#pragma once

#include "engine/assets/templates.h"
#include "engine/input/input.h"
#include "engine/render/screen.h"
#include "engine/ui/canvas.h"
#include "engine/ui/inspection.h"
#include "tests/support/engine_test.h"

namespace Quor {

/// A screen on which a pixel is one interface unit, and a finger to use on it. Points are from the top left corner.
class UiTest : public EngineTest {
protected:
    UiTest() { Screen::SetSize({750, 1334}); }
    // The screen size is shared by all tests, so the default has to be put back for the next one.
    ~UiTest() override { Screen::SetSize(Screen::DefaultSize); }

    /// Replaces what is shown by a canvas that holds this markup.
    void Show(const std::string& markup) {
        // The old canvas goes first, so that names are not found in it as well.
        if (_root) {
            _root->Destroy();
        }
        // Each call gets its own path, such as ui/case1 and then ui/case2, so no markup takes the
        // place of an earlier one.
        const std::string path = "ui/case" + std::to_string(++_shownCount);
        Provide(path + ".xml", "<Canvas>" + markup + "</Canvas>");
        _root = Templates::Spawn(path);
        Loop::RunFrames();
    }

    template <class T>
    Ref<T> Get(std::string_view name) const {
        // A node of this name must be below the root.
        return _root->FindDescendant(name)->GetComponent<T>();
    }

    // Throws when the name is not found, so absence has to be tested with Inspection::Find itself.
    static Rect AreaOf(std::string_view name) { return Inspection::Find(name).value().Area; }
    static bool IsTappable(std::string_view name) { return Inspection::Find(name).value().TapPoint.has_value(); }

    static void Tap(std::string_view name) { TapAt(AreaOf(name).Center()); }
    static void TapAt(Vector2 point) {
        // Press and lift are injected together, before any frame runs.
        Input::InjectPointerDown(point);
        Input::InjectPointerUp(point);
        Loop::RunFrames(2);
    }

    /// Leaves the finger down.
    static void Drag(Vector2 from, Vector2 to, int frames = 10) {
        Input::InjectPointerDown(from);
        Loop::RunFrames();
        for (int frame = 1; frame <= frames; ++frame) {
            // The last move lands exactly on the target: from 850 to 650 in 10 frames, the finger
            // goes 20 units at a time.
            Input::InjectPointerMove(Lerp(from, to, static_cast<float>(frame) / static_cast<float>(frames)));
            Loop::RunFrames();
        }
    }
    static void Lift(Vector2 point) {
        Input::InjectPointerUp(point);
        Loop::RunFrames();
    }

    static void ExpectArea(std::string_view name, Rect expected) {
        constexpr float Tolerance = 0.05F;
        const Rect area = AreaOf(name);
        // Comparing two opposite corners covers both place and size.
        EXPECT_TRUE(Distance(area.Min(), expected.Min()) < Tolerance &&
                    Distance(area.Max(), expected.Max()) < Tolerance)
            << name << " is at " << area.x << ", " << area.y << " and " << area.width << " by " << area.height;
    }

    Ref<Node> _root;

private:
    int _shownCount = 0;
};

} // namespace Quor
