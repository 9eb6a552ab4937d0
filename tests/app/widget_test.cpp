#include "app/controls/quor_button.h"
#include "app/scroll/snap_scroll_rect.h"
#include "engine/assets/templates.h"
#include "tests/support/game_test.h"

namespace Quor {

namespace {

class Widgets : public GameTest {
protected:
    void Show(const std::string& markup) {
        Provide("ui/sample.xml", "<Canvas>" + markup + "</Canvas>");
        _root = Templates::Spawn("ui/sample");
        Loop::RunFrames(1);
    }

    template <class T>
    Ref<T> Get(std::string_view name) {
        return _root->FindDescendant(name)->GetComponent<T>();
    }

    /// From the middle of the screen, and then lets things come to rest.
    static void Drag(Vector2 step, int steps) {
        Vector2 point{270, 480};
        Input::InjectPointerDown(point);
        for (int i = 0; i < steps; ++i) {
            Loop::RunFrames(1);
            Input::InjectPointerMove(point += step);
        }
        Loop::RunFrames(1);
        Input::InjectPointerUp(point);
        Loop::RunSeconds(1.5);
    }

    Ref<Node> _root;
};

TEST_F(Widgets, ATapLocksAllButtonsWithoutTouchingTheirOwnSwitch) {
    Show(R"(<Row><Button name="a"/><Button name="b"/></Row>)");
    const auto first = Get<QuorButton>("a");
    const auto second = Get<QuorButton>("b");
    first->OnClick().Subscribe(_root, [first] { first->Interactable = false; });
    GameManager::StopTimeScale();

    Tap("a");
    EXPECT_FALSE(second->AcceptsTaps());
    Loop::RunSeconds(0.35);
    EXPECT_TRUE(second->AcceptsTaps());
    EXPECT_FALSE(first->AcceptsTaps());
}

TEST_F(Widgets, APagerSnapsBackOrTurnsOnePage) {
    Show(
        R"(<SideScroll name="pager" component="SnapScrollRect" gap="0"><Box repeat="3" size="750 1334"/></SideScroll>)");
    const auto pager = Get<SnapScrollRect>("pager");
    pager->Setup(3);
    const struct {
        float Step;
        int Steps;
        int Page;
    } drags[] = {{-3, 30, 0}, {-20, 4, 1}, {-4, 90, 2}, {-20, 4, 2}, {20, 4, 1}};
    for (const auto& [step, steps, page] : drags) {
        Drag({step, 0}, steps);
        EXPECT_EQ(pager->Index().Value(), page) << step << " x " << steps;
        EXPECT_NEAR(pager->HorizontalPosition(), page / 2.0, 0.001);
        EXPECT_FALSE(pager->IsMoving());
    }
}

TEST_F(Widgets, ANestedViewLeavesDragsAlongTheOtherAxisToTheOuter) {
    Show(
        R"(<Scroll name="outer"><SideScroll name="inner" component="NestedScrollRect" isOnlyHorizontal="true" height="3000">
              <Box size="3000"/></SideScroll></Scroll>)");
    Drag({-2, -10}, 10);
    const float scrolled = Get<ScrollView>("outer")->Offset().y;
    EXPECT_GT(scrolled, 0);
    EXPECT_EQ(Get<ScrollView>("inner")->Offset().x, 0);
    Drag({-10, -2}, 10);
    EXPECT_GT(Get<ScrollView>("inner")->Offset().x, 0);
}

TEST_F(Widgets, ALayerLetsATapThroughUnlessTheFingerSlidesOff) {
    Show(R"(<Button name="under" size="200"/><Box component="TouchPenetrate" anchor="fill"/>)");
    int clicks = 0;
    Get<Button>("under")->OnClick().Subscribe(_root, [&] { ++clicks; });
    Drag({}, 1);
    Drag({20, 0}, 10);
    EXPECT_EQ(clicks, 1);
}

} // namespace

} // namespace Quor
