/*
 * Checks scrolling by finger, bar, wheel and code, and a list that reuses its cells. Offset counts
 * the units scrolled down from the top, while VerticalPosition runs from 1 at the top to 0 at the
 * bottom. Most tests show the same long list through ShowList, then read these two or the areas on
 * screen.
 */
#include "engine/ui/controls/button.h"
#include "engine/ui/controls/recycling_list.h"
#include "engine/ui/graphics/text.h"
#include "tests/ui/ui_test.h"

namespace Quor {
namespace {

// The rows are 3000 units tall in a view of 1000, which leaves 2000 to scroll. An offset of 200 is
// therefore a vertical position of 1 - 200 / 2000 = 0.9.
class Scrolling : public UiTest {
protected:
    /// Thirty buttons of 100 units in a view of 1000.
    Ref<ScrollView> ShowList(const std::string& attributes = "") {
        Show(R"(<Scroll name="list" anchor="top" height="1000" gap="0" padding="0" )" + attributes +
             R"(><Button name="row$i" repeat="30" height="100"/></Scroll>)");
        return Get<ScrollView>("list");
    }
};

TEST_F(Scrolling, ADragScrollsOneAxisCoastsAndClicksNothing) {
    const auto list = ShowList();
    int clicks = 0;
    // Row 8 covers 800 to 900, where the drag begins, so it would be the one to get a click.
    Get<Button>("row8")->OnClick().Subscribe(_root, [&clicks] { ++clicks; });
    Drag({300, 850}, {400, 650});
    EXPECT_NEAR(list->Offset().y, 200, 0.1F);
    EXPECT_EQ(list->Offset().x, 0);
    EXPECT_NEAR(list->VerticalPosition(), 0.9F, 0.001F);

    Lift({400, 650});
    Loop::RunSeconds(5);
    // The drag itself gave 200. The rest comes from coasting after the finger is lifted.
    EXPECT_GT(list->Offset().y, 500);
    EXPECT_EQ(clicks, 0);
}

TEST_F(Scrolling, ItsBarCanBeDraggedToAnyPlace) {
    const auto list = ShowList();
    // Five units in from the right edge lies on the bar.
    const float right = RectTransform::Of(*list->GetNode())->ScreenRect().Max().x - 5;
    for (const float place : {0.5F, 0.25F}) {
        Drag({right, 20}, {right, 1000 * place});
        EXPECT_NEAR(list->VerticalPosition(), 1 - place, 0.01F);
        Lift({right, 1000 * place});
    }
}

TEST_F(Scrolling, OnlyAnElasticViewGivesAtItsEndAndItSpringsBack) {
    for (const bool isElastic : {true, false}) {
        const auto list = ShowList(isElastic ? "" : R"(movement="clamped")");
        Drag({300, 100}, {300, 500});
        EXPECT_EQ(list->Offset().y < 0, isElastic);
        // An elastic view gives less than the 400 units that the finger moves, and a clamped one
        // stays at 0.
        EXPECT_GT(list->Offset().y, -400);
        Lift({300, 500});
        Loop::RunSeconds(2);
        EXPECT_NEAR(list->Offset().y, 0, 0.01F);
    }
}

TEST_F(Scrolling, TheWheelAndCodeMoveItAndShrunkContentComesBackIntoView) {
    const auto list = ShowList();
    Input::InjectPointerMove({300, 300});
    Input::InjectWheel({0, -100});
    Loop::RunFrames();
    // The wheel asks for more than there is, and the view stops exactly at the end.
    EXPECT_EQ(list->VerticalPosition(), 0);
    list->Content()->GetNode()->SetLocalPosition({});
    EXPECT_EQ(list->VerticalPosition(), 1);
    // Scrolls no further than needed: row 14 ends at 1500, so coming from the top it stops at the
    // lower edge, at 900 to 1000.
    list->Reveal(Get<RectTransform>("row14"));
    ExpectArea("row14", {0, 900, 750, 100});
    EXPECT_TRUE(Inspection::Find("scrollbar"));

    // Content of 400 fits into the view, so the offset returns to 0 and the bar goes away.
    list->Content()->SetHeight(400);
    Loop::RunFrames();
    EXPECT_EQ(list->Offset().y, 0);
    EXPECT_FALSE(Inspection::Find("scrollbar"));
}

TEST_F(Scrolling, ARecyclingListHoldsOnlyWhatIsInView) {
    Show(R"(<Scroll name="list" component="RecyclingList" anchor="top" height="1000" gap="10" padding="20">
              <Text name="cell" height="90"/></Scroll>)");
    const auto list = Get<RecyclingList>("list");
    // The callback names each cell after its index, so finding a name proves which entry a reused
    // cell stands for.
    list->SetSource(_root, _root->FindDescendant("cell"),
                    [](Ref<Node> cell, int index) { cell->Name = "cell" + std::to_string(index); });
    list->TotalCount = 10'000;
    list->Refill();
    // The second cell starts after the padding, one cell and one gap: 20 + 90 + 10 = 120.
    ExpectArea("cell1", {20, 120, 710, 90});

    list->SetVerticalPosition(0);
    Loop::RunFrames(2);
    ExpectArea("cell9999", {20, 890, 710, 90});
    // A cell and its gap take 100 units, so about ten fill the view, and the limit leaves room for
    // a few spare ones.
    EXPECT_LE(list->Content()->GetNode()->ChildCount(), 13);
    const auto layouts = RectTransform::LayoutCount();
    Loop::RunFrames(5);
    EXPECT_EQ(RectTransform::LayoutCount(), layouts);

    list->TotalCount = 0;
    list->Refill();
    EXPECT_TRUE(list->Content()->ShownChildren().empty());
}

} // namespace
} // namespace Quor
