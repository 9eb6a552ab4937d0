/*
 * Plays finger input against small pieces of UI markup and checks how the controls answer: tap
 * locks, balloons, paging, nested scrolling, pinching and pooled lists. A test shows its markup,
 * which becomes the tree under _root, then fetches components by node name and injects pointer
 * events. Injected events are taken in as frames run, so the number of frames between them is part
 * of what is tested. Pointer positions refer to a screen 540 wide and 960 high, whose middle is
 * 270, 480.
 */
#include "app/controls/quor_button.h"
#include "app/controls/quor_image_extensions.h"
#include "app/controls/switch_toggle.h"
#include "app/controls/text_setter.h"
#include "app/scroll/loop_scroll_rect_script.h"
#include "app/scroll/quor_infinite_scroll_view.h"
#include "app/scroll/snap_scroll_rect.h"
#include "app/touch/screen_touch.h"
#include "app/touch/touch_event_handler.h"
#include "engine/assets/templates.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "framework/components/set_device_rotate.h"
#include "masterdata/queries/items.h"
#include "masterdata/queries/tables.h"
#include "platform/services/local_notifications.h"
#include "protocol/schema/item_packs.h"
#include "tests/support/game_test.h"
#include "widgets/icons/equip_icon_view.h"
#include "widgets/icons/item_icon_view.h"
#include "widgets/reward_balloon.h"

namespace Quor {

namespace {

// An item view that draws nothing, enough for a list of numbers to have something to lay out.
class PageView final : public Kestrel::ViewBase<int> {
    void Refresh(const int&) override {}
};
REGISTER_COMPONENT(PageView);
// Markup names components by string, so this instance of the template needs a plain name of its
// own.
REGISTER_COMPONENT_AS("PageList", QuorInfiniteScrollView<int>);

class Widgets : public GameTest {
protected:
    void Show(const std::string& markup) {
        // The markup is stored as a template file and spawned by its path without the extension.
        // Each call provides the same path again, and _root then refers to the latest tree.
        Provide("ui/sample.xml", "<Canvas>" + markup + "</Canvas>");
        _root = Templates::Spawn("ui/sample");
        Loop::RunFrames(1);
    }

    // The name must occur in the markup shown last and its node must carry a T, because the node
    // found is used without a check.
    template <class T>
    Ref<T> Get(std::string_view name) {
        return _root->FindDescendant(name)->GetComponent<T>();
    }

    /// From the middle of the screen, and then lets things come to rest.
    static void Drag(Vector2 step, int steps) {
        Vector2 point{270, 480};
        Input::InjectPointerDown(point);
        for (int i = 0; i < steps; ++i) {
            // A frame before each move keeps the steps apart, so the control sees a speed as well
            // as a distance. A step of -3 taken 30 times travels 90 to the left at 3 a frame.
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
    // The button switches itself off during its own click, so the end of the tap lock must not
    // switch it on again.
    first->OnClick().Subscribe(_root, [first] { first->Interactable = false; });
    // With game time stopped, the lock still has to run out within the 0.35 seconds below.
    GameManager::StopTimeScale();

    Tap("a");
    EXPECT_FALSE(second->AcceptsTaps());
    Loop::RunSeconds(0.35);
    EXPECT_TRUE(second->AcceptsTaps());
    EXPECT_FALSE(first->AcceptsTaps());

    // A longer interval outlasts the usual one: after 0.8 seconds the button is still locked.
    second->SetInterval(1);
    Tap("b");
    Loop::RunSeconds(0.8);
    EXPECT_FALSE(second->AcceptsTaps());
}

TEST_F(Widgets, AClickFromCodeTakesTheLockAndOnlyThatButtonLooksDisabled) {
    Show(R"(<Row><Button name="a"/><Button name="b"/></Row>)");
    // Asks the button how it would change a fresh appearance, so nothing has to be drawn to learn
    // whether it looks grey.
    const auto looksDisabled = [&](std::string_view name) {
        Appearance appearance;
        Get<QuorButton>(name)->Affect(appearance);
        return appearance.Grey;
    };

    Get<QuorButton>("a")->Click();
    // The lock stops taps on b, yet CanInteract stays true and b keeps its normal look. The two
    // questions have to stay separate.
    EXPECT_FALSE(Get<QuorButton>("b")->AcceptsTaps());
    EXPECT_TRUE(Get<QuorButton>("b")->CanInteract()) << "its click sound goes by this";
    EXPECT_TRUE(looksDisabled("a"));
    EXPECT_FALSE(looksDisabled("b"));
    Loop::RunSeconds(0.35);
    EXPECT_FALSE(looksDisabled("a"));
}

TEST_F(Widgets, ARestingFingerSpoilsATapUnlessMultiTouchIsOn) {
    Show(R"(<Button name="a" anchor="center"/>)");
    int clicks = 0;
    Get<QuorButton>("a")->OnClick().Subscribe(_root, [&] { ++clicks; });
    // The second finger rests in a corner, away from the button, while the first one lifts. The
    // wait at the end lets the tap lock run out so that it cannot swallow the next round's tap,
    // and the count is handed back and reset in one go.
    const auto clicksWithSecondFinger = [&](bool isMultiTouch) {
        QuorButton::SetMultiTapActive(isMultiTouch);
        Input::InjectPointerDown({270, 480});
        Input::InjectPointerDown({20, 20}, 1);
        Input::InjectPointerUp({270, 480});
        Loop::RunFrames(3);
        Input::InjectPointerUp({20, 20}, 1);
        Loop::RunSeconds(0.35);
        return std::exchange(clicks, 0);
    };

    EXPECT_EQ(clicksWithSecondFinger(true), 1);
    EXPECT_EQ(clicksWithSecondFinger(false), 0);
    // An ordinary tap works again, so the spoiled one has left no finger counted as down.
    Tap("a");
    EXPECT_EQ(clicks, 1);
}

TEST_F(Widgets, AFingerMayComeDownAsTheLastOneLifts) {
    Show(R"(<Button name="a" anchor="center"/>)");
    int clicks = 0;
    Get<QuorButton>("a")->OnClick().Subscribe(_root, [&] { ++clicks; });
    Input::InjectPointerDown({20, 20});
    Loop::RunFrames(2);
    // The first finger lifts and the second presses and lifts with no frame in between. The
    // control meets all three events together and must not take the lifted finger for one still
    // resting.
    Input::InjectPointerUp({20, 20});
    Input::InjectPointerDown({270, 480}, 1);
    Input::InjectPointerUp({270, 480}, 1);
    Loop::RunFrames(3);
    EXPECT_EQ(clicks, 1);
}

TEST_F(Widgets, ARigidBalloonComesAFrameLateAndNeverChangesSides) {
    Show(R"(<Include template="ui/widgets/balloon_tip" name="rigid" isStretch="false"/>
            <Include template="ui/widgets/balloon_tip" name="stretching"/>)");
    const auto rigid = Get<BalloonTipView>("rigid");
    const auto stretching = Get<BalloonTipView>("stretching");
    for (const auto& balloon : {rigid, stretching}) {
        // The point lies 10 from the end of a screen 960 high. The rigid balloon sticks out there,
        // while the stretching one has to find room.
        balloon->Show("Tip", {270, 950, 0}, {}, BalloonTipView::TailPosition::Center, /*isBottom=*/true);
    }
    // Show alone does not make the rigid balloon visible; it takes frames to appear, so callers
    // cannot rely on IsShow directly afterwards.
    EXPECT_FALSE(rigid->IsShow());
    Loop::RunFrames(2);
    EXPECT_TRUE(rigid->IsShow());
    EXPECT_TRUE(rigid->IsProtrudesTextAreaFromScreen());
    EXPECT_FALSE(stretching->IsProtrudesTextAreaFromScreen());
    // This point is 10 from the right edge at 540, and the text area must still end before that
    // edge.
    stretching->Show("A tip", {530, 480, 0}, {}, BalloonTipView::TailPosition::Left);
    EXPECT_LT(RectTransform::Of(*stretching->GetNode()->FindDescendant("textArea"))->ScreenRect().Max().x, 540);
}

TEST_F(Widgets, ABalloonFillsUpOnlyTheLastOfSeveralRows) {
    Show(R"(<Include template="ui/widgets/balloon_tip" name="balloon"/>)");
    const auto balloon = Get<BalloonTipView>("balloon");
    // Each pair holds the icons given and the cells expected, with five to a row. A single row of
    // 4 stays at 4, 7 icons get 3 empty cells to complete the second row, and 10 need none.
    for (const auto [icons, cells] : {std::pair{4, 4}, {7, 10}, {10, 10}}) {
        balloon->Show("", {270, 480, 0}, {});
        balloon->ShowItemIcon(std::vector(icons, MasterUtility::GetItem(100003)), 5);
        Loop::RunFrames(1);
        EXPECT_EQ(balloon->GetNode()->FindDescendant("iconGrid")->Children().size(), cells);
    }
}

TEST_F(Widgets, ABalloonShowsAMissionsRewardsAndTheLeastThatItsPackHolds) {
    constexpr int Scroll = 110002;
    constexpr int Pistol = 208001;
    TestTables::Use<MasterData::ItemPacks>({{{"GroupId", 7}, {"ItemId", Scroll}, {"QuantityMin", 2}}});
    // The second reward slot is left out on purpose of the gap: the third one must still be shown.
    // The pistol counts as equipment and gets the other kind of icon, so it is missing from the
    // counts below.
    TestTables::Use<MasterData::Achievements>({{{"RewardItemId1", Pistol},
                                                {"RewardItemQuantity1", 1},
                                                {"RewardItemId3", Scroll},
                                                {"RewardItemQuantity3", 3},
                                                {"ItemPackGroupId", 7}}});
    Show(R"(<Include template="ui/widgets/balloon_tip" name="balloon"/>)");
    RewardBalloon::ShowRewards(*Get<BalloonTipView>("balloon"),
                               MasterUtility::GetTable<MasterData::Achievements>().Find(1), {270, 480, 0},
                               BalloonTipView::TailPosition::Center, /*isBottom=*/true);
    EXPECT_EQ(_root->GetComponentsInChildren<EquipIconView>().size(), 1u);
    std::vector<std::string> counts;
    for (const Ref<ItemIconView>& icon : _root->GetComponentsInChildren<ItemIconView>()) {
        counts.push_back(icon->CountText()->GetText());
    }
    // The mission's own 3 come first, then the pack's item with its minimum of 2.
    EXPECT_EQ(counts, (std::vector<std::string>{"x3", "x2"}));
}

TEST_F(Widgets, TheDevelopersToolsScheduleANoticeAndTurnTheScreenForAWhile) {
    Show(R"(<Button name="check" component="LocalPushNotificationCheck SetDeviceRotate" anchor="center"/>)");
    Tap("check");
    EXPECT_EQ(LocalNotifications::Received().Scheduled.size(), 1u);

    Get<Kestrel::SetDeviceRotate>("check")->ToggleRotate();
    EXPECT_EQ(ScreenRotation::Current.Orientation, ScreenRotation::Orientation::LandscapeLeft);
    // Destroying the node while the screen is turned must put the rotation back to its default
    // state.
    _root->Destroy();
    Loop::RunFrames(1);
    EXPECT_EQ(ScreenRotation::Current, ScreenRotation::State());
}

TEST_F(Widgets, APagerSnapsBackOrTurnsOnePage) {
    Show(
        R"(<SideScroll name="pager" component="SnapScrollRect" gap="0"><Box repeat="3" size="750 1334"/></SideScroll>)");
    const auto pager = Get<SnapScrollRect>("pager");
    pager->Setup(3);
    // Each row is a step per frame, a number of frames and the page expected, and starts from the
    // page where the previous row ended. Moving 90 slowly snaps back, while 80 in four frames
    // turns the page by speed. A slow 360 turns it by distance, but only by one. The next flick
    // finds no page after the last, and the final one goes back to page 1.
    const struct {
        float Step;
        int Steps;
        int Page;
    } drags[] = {{-3, 30, 0}, {-20, 4, 1}, {-4, 90, 2}, {-20, 4, 2}, {20, 4, 1}};
    for (const auto& [step, steps, page] : drags) {
        Drag({step, 0}, steps);
        EXPECT_EQ(pager->Index().Value(), page) << step << " x " << steps;
        // The position runs from 0 to 1 over three pages, so page 1 rests at 0.5.
        EXPECT_NEAR(pager->HorizontalPosition(), page / 2.0, 0.001);
        EXPECT_FALSE(pager->IsMoving());
    }
}

TEST_F(Widgets, APageOfAListCanHaveTheScreensWidthToItself) {
    Show(R"(<Node name="scrollRect" component="ScrollView PageList" anchor="fill" horizontal="true" vertical="false"
                  isAdjustSpaceOnScreenSize="true">
              <Node name="content" anchor="left"><PageView name="itemPrototype" anchor="left" size="300"/></Node>
            </Node>)");
    const auto pages = Get<QuorInfiniteScrollView<int>>("scrollRect");
    pages->Refresh({1, 2, 3});
    // The second item starts one full screen width along, not at its own width of 300.
    EXPECT_EQ(pages->Items().at(1)->AnchoredPosition().x, _root->GetComponent<RectTransform>()->Size().x);
}

TEST_F(Widgets, ANestedViewLeavesDragsAlongTheOtherAxisToTheOuter) {
    // The inner view is 3000 high and its content 3000 wide, so there is room to scroll along both
    // axes and a drag that goes to the wrong view would show.
    Show(
        R"(<Scroll name="outer"><SideScroll name="inner" component="NestedScrollRect" isOnlyHorizontal="true" height="3000">
              <Box size="3000"/></SideScroll></Scroll>)");
    // The drag covers 20 sideways and 100 along the outer view's axis. The larger part decides,
    // and the inner view must not take even the smaller one.
    Drag({-2, -10}, 10);
    const float scrolled = Get<ScrollView>("outer")->Offset().y;
    EXPECT_GT(scrolled, 0);
    EXPECT_EQ(Get<ScrollView>("inner")->Offset().x, 0);
    // The same drag with its axes swapped now belongs to the inner view.
    Drag({-10, -2}, 10);
    EXPECT_GT(Get<ScrollView>("inner")->Offset().x, 0);
}

TEST_F(Widgets, WhatIsNoScrollViewPassesItsDragsToTheListAroundIt) {
    // The box cannot scroll by itself; it merely lies under the finger, and the outer list has to
    // move all the same.
    Show(R"(<Scroll name="outer"><Box component="NestedScroll" size="3000"/></Scroll>)");
    Drag({0, -10}, 10);
    EXPECT_GT(Get<ScrollView>("outer")->Offset().y, 0);
}

TEST_F(Widgets, TwoDraggingFingersPinchUntilOneIsLeft) {
    Show(R"(<Box name="surface" component="TouchEventHandler" anchor="fill"/>)");
    const auto surface = Get<TouchEventHandler>("surface");
    float spread = 0;
    // The surface does not measure a pinch by itself here: each drag event makes it compare the
    // fingers, and the change then arrives through Pinch.
    surface->Drag.Subscribe(_root, [surface] { surface->OnPinch(); });
    surface->Pinch.Subscribe(_root, [&](float change) { spread += change; });

    // Set before the fingers come down, since with this off a second finger already spoils a plain
    // tap.
    QuorButton::SetMultiTapActive(true);
    // The fingers start 40 apart and each moves 10 outwards in ten steps, which leaves them 240
    // apart. The spread could thus grow by 200, and the check for 100 leaves room for movement
    // used up before the pinch begins.
    Vector2 fingers[] = {{250, 480}, {290, 480}};
    Input::InjectPointerDown(fingers[0], 0);
    Input::InjectPointerDown(fingers[1], 1);
    for (int step = 0; step < 10; ++step) {
        Loop::RunFrames(1);
        Input::InjectPointerMove(fingers[0] -= Vector2{10, 0}, 0);
        Input::InjectPointerMove(fingers[1] += Vector2{10, 0}, 1);
    }
    Loop::RunFrames(1);
    EXPECT_TRUE(surface->IsPinching());
    EXPECT_GT(spread, 100);
    Input::InjectPointerUp(fingers[0], 0);
    Input::InjectPointerUp(fingers[1], 1);
    Loop::RunFrames(2);
    EXPECT_FALSE(surface->IsPinching());
}

TEST_F(Widgets, TheFirstTouchIsToldFromItsPressToItsRelease) {
    using Touches::TouchPhase;
    namespace Touch = Touches::CommonTouch;
    // One call stands for one frame, so whatever was injected since the last call is told as a
    // single phase.
    const auto nextPhase = [] {
        Loop::RunFrames(1);
        return Touch::GetPhase();
    };
    EXPECT_EQ(nextPhase(), TouchPhase::None);
    Input::InjectPointerDown({100, 100});
    EXPECT_EQ(nextPhase(), TouchPhase::Began);
    Input::InjectPointerMove({110, 100});
    // Two moves within a frame add up: from 100 by way of 110 to 130 makes a change of 30, not 20.
    Input::InjectPointerMove({130, 100});
    EXPECT_EQ(nextPhase(), TouchPhase::Moved);
    EXPECT_EQ(Touch::GetPosition().x, 130);
    EXPECT_EQ(Touch::GetDeltaPosition(), (Vector2{30, 0}));
    Input::InjectPointerUp({130, 100});
    EXPECT_EQ(nextPhase(), TouchPhase::Ended);
    // The end of a touch lasts for one frame, after which the position falls back to zero as well.
    EXPECT_EQ(nextPhase(), TouchPhase::None);
    EXPECT_EQ(Touch::GetPosition(), Vector2());
}

TEST_F(Widgets, ALayerLetsATapThroughUnlessTheFingerSlidesOff) {
    Show(R"(<Button name="under" size="200"/><Box component="TouchPenetrate" anchor="fill"/>)");
    int clicks = 0;
    Get<Button>("under")->OnClick().Subscribe(_root, [&] { ++clicks; });
    // A drag without movement is a tap, which has to reach the button beneath the layer.
    Drag({}, 1);
    // This finger ends 200 away from its press and off the button, so the count stays at 1.
    Drag({20, 0}, 10);
    EXPECT_EQ(clicks, 1);
}

TEST_F(Widgets, ASwitchShowsTheNodesOfItsValue) {
    Show(R"(<Image name="switch" component="SwitchToggle" anchor="center" size="100" toggleOnObjects="on"
                   toggleOffObjects="off"><Node name="on"/><Node name="off"/></Image>)");
    // Going from on to off shows that each node is both switched on and switched off.
    for (const bool isOn : {true, false}) {
        Get<SwitchToggle>("switch")->SetOn(isOn);
        EXPECT_EQ(_root->FindDescendant("on")->IsActiveSelf(), isOn);
        EXPECT_EQ(_root->FindDescendant("off")->IsActiveSelf(), !isOn);
    }
}

TEST_F(Widgets, ATextIsSetFromItsNodesNameWithoutTheCopysNumber) {
    // The raw string needs a delimiter of its own, because the name ends in a bracket followed by
    // a quote, which would close a plain one.
    Show(R"x(<Text name="YesButtonText (1)" component="TextSetter"/>)x");
    Loop::RunFrames(2);
    EXPECT_EQ(TextOf("YesButtonText (1)"), "Yes");
}

TEST_F(Widgets, AnImageFadesInItsOwnColour) {
    Show(R"(<Image name="image" color="#f00"/>)");
    QuorImageExtensions::ToAlpha(Get<Image>("image"), 0, 0.2F);
    Loop::RunSeconds(0.3);
    // After 0.3 seconds the fade of 0.2 is over: alpha has reached 0 and the red is untouched.
    EXPECT_EQ(Get<Image>("image")->GetColor(), (Color{1, 0, 0, 0}));
}

TEST_F(Widgets, AnImageIsFittedToAHeightInProportion) {
    Show(R"(<Image name="image" anchor="center" size="40 20"/><Image name="frame" anchor="center" size="10 50"/>)");
    QuorImageExtensions::SetSizeDeltaByHeight(Get<Image>("image"), Get<RectTransform>("frame"));
    // The height grows from 20 to 50, a factor of 2.5, so the width goes from 40 to 100. The
    // frame's own width of 10 plays no part.
    EXPECT_EQ(Get<RectTransform>("image")->Size(), (Vector2{100, 50}));
}

TEST_F(Widgets, ALoopingListRentsOnlyTheCellsInViewAndGivesThemBack) {
    Show(R"(<Scroll name="list" component="RecyclingList" anchor="top" height="300"/>
            <Image name="cell" height="100" active="false"/>)");
    const auto list = _root->FindDescendant("list")->AddComponent<LoopScrollRectScript>();
    int rented = 0;
    const auto rent = [&](int) {
        ++rented;
        const Ref<Node> cell = Clone(_root->FindChild("cell"), list->ParentTransform());
        // The cell that serves as the pattern is inactive, so each copy has to be switched on.
        cell->SetActive(true);
        return cell;
    };
    int refreshed = 0;
    // Renting counts up and giving back counts down, so the counter holds the cells that are out
    // at the moment.
    list->Setup(_root, [&](Ref<Node>, int) { ++refreshed; }, 1000, rent, [&](Ref<Node>) { --rented; });
    // Three cells of height 100 fill the list's 300. A few spare ones are allowed, but far fewer
    // than the 1000 entries.
    EXPECT_GE(rented, 3);
    EXPECT_LT(rented, 10);
    const int refreshedAtFirst = refreshed;
    list->ResetPoolScroll();
    Loop::RunFrames(1);
    // Resetting refreshes as many cells as the first filling did, which doubles the count exactly.
    EXPECT_EQ(refreshed, 2 * refreshedAtFirst);
    list->ResetRefillCells(0);
    EXPECT_EQ(rented, 0);
}

} // namespace

} // namespace Quor
