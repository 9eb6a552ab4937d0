/*
 * Builds small widget trees from markup, drives them by clicks, scroll offsets and pointers, and
 * checks what they show. Components named in markup must be registered first, which is why the
 * list and its item view are registered ahead of the tests. Layout, scrolling and easing are
 * checked after the loop has run, so frames go between an input and its expectation. One test
 * needs no widgets and compares two ways of reading a time from JSON.
 */
#include "engine/assets/templates.h"
#include "engine/input/input.h"
#include "engine/loop/time.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/controls/scroll_view.h"
#include "engine/ui/graphics/text.h"
#include "framework/dialogs/dialog.h"
#include "framework/scroll/infinite_scroll_view.h"
#include "framework/scroll/pinch_scaler.h"
#include "framework/utility/json_utils.h"
#include "tests/support/markup_test.h"

#include <gmock/gmock.h>

namespace Quor::Kestrel {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// A type of dialog that has no presenter.
class UnservedView final : public DialogView {};

/// Remembers the number it was last given.
class NumberView final : public ViewBase<int> {
public:
    void Refresh(const int& number) override { Number = number; }

    // Starts at -1, which no test puts in a list, so an item that was never refreshed stands out.
    int Number = -1;
};
REGISTER_COMPONENT(NumberView);
REGISTER_COMPONENT_AS("NumberList", InfiniteScrollView<int>);

using WidgetTest = MarkupTest;

TEST_F(WidgetTest, DialogsStackAndCloseNewestFirst) {
    const Ref<Node> root = Spawn(R"(
        <DialogPresenter>
          <Canvas name="view" component="DialogView" order="10">
            <Text name="body"/>
            <Node name="close" component="Button DialogButton" buttonType="close"/>
          </Canvas>
        </DialogPresenter>)");
    // Joins each open dialog's text with its sorting order, so one comparison covers content,
    // stacking and what was closed.
    const auto shown = [&] {
        std::vector<std::string> dialogs;
        for (const Ref<Canvas>& canvas : root->GetComponentsInChildren<Canvas>()) {
            dialogs.push_back(canvas->GetComponentInChildren<Text>()->GetText() +
                              std::to_string(canvas->SortingOrder()));
        }
        return dialogs;
    };
    // The last button in the tree belongs to the dialog opened last.
    const auto clickTopmost = [&] { root->GetComponentsInChildren<Button>().back()->Click(); };

    std::vector<DialogButtonType> clicks;
    // Without a presenter for its type nothing opens, so "x" appears in none of the lists below.
    Dialog::Open<UnservedView>("", "x");
    Dialog::Open<DialogView>("", "a");
    Dialog::Open<DialogView>("", "b");
    // A dialog with a callback reports the click and stays open, so "c12" is still shown after it.
    // Those without one close themselves.
    Dialog::Open<DialogView>("", "c", root, [&](Ref<DialogButton> button) { clicks.push_back(button->ButtonType); });
    clickTopmost();
    EXPECT_THAT(clicks, ElementsAre(DialogButtonType::Close));
    EXPECT_THAT(shown(), ElementsAre("a10", "b11", "c12"));

    Dialog::Close<DialogView>();
    EXPECT_THAT(shown(), ElementsAre("a10", "b11"));
    clickTopmost();
    EXPECT_THAT(shown(), ElementsAre("a10"));
    clickTopmost();
    // Closing with none open must do nothing.
    Dialog::Close<DialogView>();
    EXPECT_THAT(shown(), IsEmpty());
}

TEST_F(WidgetTest, AListRecyclesItsItemsAndCanLoop) {
    const Ref<Node> root = Spawn(R"(
        <Canvas>
          <Node name="scrollRect" component="ScrollView NumberList" size="200 150" space="10" instantateItemCount="3">
            <Node name="content" anchor="top" width="200">
              <NumberView name="itemPrototype" anchor="top" size="200 90"/>
            </Node>
          </Node>
        </Canvas>)");
    const auto list = root->GetComponentInChildren<InfiniteScrollView<int>>();
    const auto scroll = list->GetComponent<ScrollView>();
    // Scrolls, lets a frame pass so that the items are placed anew, and reads those in use. Items
    // without an entry are only deactivated, so they have to be left out here.
    const auto shownAt = [&](float offset) {
        scroll->SetOffset({0, offset});
        Loop::RunFrames();
        std::vector<int> numbers;
        for (const Ref<RectTransform>& item : list->Items()) {
            if (item->GetNode()->IsActiveSelf()) {
                numbers.push_back(item->GetComponent<NumberView>()->Number);
            }
        }
        return numbers;
    };

    list->Refresh({0, 1, 2, 3, 4});
    // Five items of 90 with four gaps of 10 between them.
    EXPECT_EQ(list->Content()->Size().y, 490);
    EXPECT_THAT(shownAt(0), ElementsAre(0, 1, 2));
    // At 330 the first item in view is 330 / 100 = 3. The third of the three items would show
    // entry 5, which does not exist, so it is hidden.
    EXPECT_THAT(shownAt(330), ElementsAre(3, 4));
    EXPECT_EQ(list->Items().front()->AnchoredPosition().y, -300);

    // Unrestricted movement is what makes the list loop: at -50 the first index is -1, which wraps
    // to the last entry, 4.
    scroll->Movement = ScrollMovement::Unrestricted;
    EXPECT_THAT(shownAt(-50), ElementsAre(4, 0, 1));
    // With no entries there is nothing to wrap around, so even a far offset must show nothing.
    list->Refresh({});
    EXPECT_THAT(shownAt(750), IsEmpty());
}

TEST_F(WidgetTest, TheExampleListShowsItsModelsEntries) {
    const Ref<Node> root = Spawn(R"(
        <Canvas component="ExampleListPresenter ExampleListModel">
          <Node name="view" component="ScrollView ExampleListView" size="200 150" instantateItemCount="2">
            <Node name="content" anchor="top" width="200">
              <ExampleItemView name="itemPrototype" anchor="top" size="200 90"><Text name="nameText"/></ExampleItemView>
            </Node>
          </Node>
        </Canvas>)");
    Loop::RunFrames();
    // The items are found by node names that are their indexes.
    const auto nameOf = [&](std::string_view item) {
        return root->FindDescendant(item)->GetComponentInChildren<Text>()->GetText();
    };
    EXPECT_EQ(nameOf("0").size(), 4U);
    EXPECT_NE(nameOf("0"), nameOf("1"));
}

struct Dated {
    DateTime At;
    RECORD(At)
};

TEST(JsonUtils, TimesWithASpaceAreReadOnlyWhereTheyAreAskedFor) {
    const std::string json = R"({"at":"2031-05-06 07:08:09"})";
    EXPECT_EQ(JsonUtils::GetDataFromJson<Dated>(json).At, DateTime(2031, 5, 6, 7, 8, 9));
    // The plain reader refuses the space between date and time that JsonUtils accepts.
    EXPECT_THROW(Json::Deserialize<Dated>(json), Json::ParseError);
}

TEST_F(WidgetTest, APinchZoomsAndEasesBack) {
    const Ref<Node> wrapper = Spawn(R"(
        <Canvas component="PinchScaler" tweenSecond="0.1">
          <rangeScale min="0.5" max="3"/>
          <rangeLimitedScale min="1" max="1.5"/>
          <Grid name="content" cell="50"/>
          <Node name="wrapper"/>
        </Canvas>)")
                                  ->FindChild("wrapper");

    Input::InjectPointerDown({100, 100}, 0);
    Input::InjectPointerDown({200, 100}, 1);
    Loop::RunFrames(3);
    // The distance between the pointers grows from 100 to 200, which doubles the scale. That is
    // within the hard range up to 3 but beyond the limited range up to 1.5.
    Input::InjectPointerMove({300, 100}, 1);
    Loop::RunFrames(3);
    EXPECT_EQ(wrapper->LocalScale().x, 2);

    // Once the pointers are gone, the scale eases back to the nearest end of the limited range.
    Input::InjectPointerCancel();
    Loop::RunSeconds(2);
    EXPECT_EQ(wrapper->LocalScale().x, 1.5F);

    const auto scaler = wrapper->Parent()->GetComponent<PinchScaler>();
    // A held axis adds about 1 per second, here from 1.5 to 2.5. The tolerance allows for the last
    // frame running past the second.
    for (const double until = Time::Now() + 1; Time::Now() < until; Loop::RunFrames(1)) {
        scaler->ControlByAxis(1);
    }
    EXPECT_NEAR(wrapper->LocalScale().x, 2.5F, 0.05F);
    // An axis of 0 counts as letting go, so the easing starts again.
    scaler->ControlByAxis(0);
    Loop::RunSeconds(2);
    EXPECT_EQ(wrapper->LocalScale().x, 1.5F);

    scaler->SetCenter(10, 20);
    // The 5 is held to the maximum of 3, and the content is moved by the centre times that scale:
    // 10 * 3 and 20 * 3.
    scaler->SetNewScale(5);
    scaler->UpdateScaling();
    EXPECT_EQ(wrapper->Parent()->FindChild("content")->LocalPosition(), Vector3(30, 60, 0));
}

} // namespace
} // namespace Quor::Kestrel
