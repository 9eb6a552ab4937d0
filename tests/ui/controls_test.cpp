/*
 * Checks buttons, triggers, toggles, sliders, dropdowns and text inputs by showing a little
 * markup, injecting pointer and key input, and reading back what was sent and what is shown. Note
 * appends a word to one shared string for each event, so the order between several streams can be
 * compared. Record keeps the values of a single stream. Tests that go through several cases empty
 * the string with std::exchange after each.
 */
#include "engine/render/frame.h"
#include "engine/render/pictures/bitmap.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/controls/dropdown.h"
#include "engine/ui/controls/pointer_trigger.h"
#include "engine/ui/controls/slider.h"
#include "engine/ui/controls/text_input.h"
#include "engine/ui/controls/toggle.h"
#include "engine/ui/graphics/image.h"
#include "tests/ui/ui_test.h"

#include <gmock/gmock.h>

namespace Quor {
namespace {

using testing::ElementsAre;

class Controls : public UiTest {
protected:
    // The value of the event is ignored. The subscription belongs to the root on screen at the
    // time, so it has to be made after Show.
    template <class T>
    void Note(const Stream<T>& stream, const std::string& note) {
        stream.Subscribe(_root, [this, note] { _notes += note; });
    }

    // The vector is held by reference and must live as long as values can arrive. A control's
    // Value stream sends its current value on subscribing, so the lists in these tests begin with
    // the initial one.
    template <class T>
    void Record(const Stream<T>& stream, std::vector<T>& values) {
        stream.Subscribe(_root, [&values](const T& value) { values.push_back(value); });
    }

    std::string _notes;
};

TEST_F(Controls, EachSwitchOfAButtonSendsATapElsewhere) {
    // Each case pairs the attributes of the button with the one node that gets a tap in the middle
    // of the screen. A button that is not interactable swallows the tap, a disabled component
    // leaves it to the parent, and one that blocks no raycasts lets it through to the sibling
    // behind. Moved 70 units aside, the button no longer covers the middle, but a hit padding of
    // 30 reaches back to it.
    const std::pair<std::string, std::string> cases[] = {
        {"", "button"},
        {R"(interactable="false")", ""},
        {R"(looksDisabled="true")", "button"},
        {R"(enabled="false")", "parent"},
        {R"(raycastTarget="false")", "behind"},
        {R"(component="CanvasGroup" CanvasGroup.interactable="false")", ""},
        {R"(component="CanvasGroup" blocksRaycasts="false")", "behind"},
        {R"(position="70 0")", "behind"},
        {R"(position="70 0" hitPadding="30")", "button"},
    };
    for (const auto& [attributes, expected] : cases) {
        Loop::RunSeconds(0.5); // Past the lock of the last tap.
        Show(R"(<Pressable name="parent"><Pressable name="behind"/><IconButton name="button" icon="icons/coin" )" +
             attributes + "/></Pressable>");
        for (const char* name : {"parent", "behind", "button"}) {
            Note(Get<Button>(name)->OnClick(), name);
        }
        TapAt({375, 667});
        EXPECT_EQ(std::exchange(_notes, ""), expected) << attributes;
    }
}

TEST_F(Controls, RemovingListenersCutsOnlyEarlierSubscribers) {
    Show(R"(<Button name="buy" interactable="false"/>)");
    const auto button = Get<Button>("buy");
    // The stream is taken before the listeners are removed and must still accept new ones
    // afterwards.
    const Stream<> clicks = button->OnClick();
    Note(clicks, "old");
    button->RemoveAllListeners();
    Note(clicks, "new");
    // Click notifies listeners although the markup makes the button not interactable: that setting
    // stops taps, not calls from code.
    button->Click();
    EXPECT_EQ(_notes, "new");
}

TEST_F(Controls, APressEndsInAClickOnlyWhenItIsLiftedOverItsNode) {
    Show(R"(<PointerTrigger name="pad" size="100"/>)");
    const auto pad = Get<PointerTrigger>("pad");
    Note(pad->Pressed, "down ");
    Note(pad->Released, "up ");
    Note(pad->Clicked, "click ");
    Note(pad->Exited, "exit ");

    Tap("pad");
    EXPECT_EQ(std::exchange(_notes, ""), "down up click exit ");
    // The pad covers 325 to 425 across, so the finger leaves it on the way to 600. The exit then
    // comes before the release, and no click follows.
    Drag({375, 667}, {600, 667});
    Lift({600, 667});
    EXPECT_EQ(std::exchange(_notes, ""), "down exit up ");
    Input::InjectPointerDown({375, 667});
    // A cancelled press is released and left like a lifted one, but gives no click.
    Input::InjectPointerCancel();
    Loop::RunFrames(2);
    EXPECT_EQ(std::exchange(_notes, ""), "down up exit ");

    // This handler runs after the one that notes the press. With the node gone in the middle of
    // the tap, neither release, click nor exit may follow.
    pad->Pressed.Subscribe(_root, [pad] { pad->GetNode()->Destroy(); });
    Tap("pad");
    EXPECT_EQ(_notes, "down ");
}

TEST_F(Controls, SortingAndClippingDecideWhatCanBeTapped) {
    Show(R"(<Dialog name="dialog" size="small"/>
            <Button name="covered" anchor="top-left" text="Covered"/>
            <Clip anchor="bottom" height="10"><Button name="clipped" position="0 200"/></Clip>)");
    // The covered button is still found, but has no tap point because the dialog lies over it. The
    // clipped one lies outside a strip 10 units high and is not found at all.
    EXPECT_FALSE(IsTappable("covered"));
    EXPECT_FALSE(Inspection::Find("clipped"));
    EXPECT_TRUE(IsTappable("dialogRect/closeButton"));
    EXPECT_TRUE(IsTappable("modalTrigger"));
    // A path has to match whole names, so the tail of "dialogRect" finds nothing.
    EXPECT_FALSE(Inspection::Find("Rect/closeButton"));

    // An order below zero puts the dialog under the rest of the canvas, and the button can be
    // tapped through its label.
    Get<Canvas>("dialog")->SetSortingOrder(-1);
    EXPECT_TRUE(IsTappable("covered/labelText"));
    Pointer::SetEnabled(false);
    EXPECT_FALSE(IsTappable("covered"));
}

TEST_F(Controls, AFadingBoxHidesTheLipUnderItsFace) {
    Show(R"(<CanvasGroup alpha="0.5">
              <Box anchor="top-left" size="100" fill="#f00" radius="20" lip="10" lipColor="#00f"/>
            </CanvasGroup>)");
    const Bitmap picture = CaptureFrame();
    // The lip takes the lowest 10 of the 100 units, so 85 is still on the face and 95 on the lip.
    // If the two were faded one by one, the blue would shine through at 85 and differ from the
    // colour at 15.
    EXPECT_EQ(picture.At(50, 85), picture.At(50, 15));
    EXPECT_GT(picture.At(50, 95).b, picture.At(50, 85).b);
}

TEST_F(Controls, TabsKeepOneOnAndTellTheOldOneFirst) {
    Show(R"(<Tabs><Tab name="a" on="true"/><Tab name="b"/></Tabs>)");
    std::vector<bool> values;
    Record(Get<Toggle>("a")->Value(), values);
    Note(Get<Toggle>("a")->OnValueChanged(), "a");
    Note(Get<Toggle>("b")->OnValueChanged(), "b");
    // Tapping the tab that is already on must neither switch it off nor send anything.
    Tap("a");
    EXPECT_EQ(_notes, "");
    Tap("b");
    EXPECT_THAT(values, ElementsAre(true, false));
    // The tab that goes off is told before the one that comes on.
    EXPECT_EQ(_notes, "ab");
    EXPECT_TRUE(Inspection::Find("b/whenOn"));
    EXPECT_FALSE(Inspection::Find("a/whenOn"));
}

TEST_F(Controls, ASliderFollowsTheFingerInWholeSteps) {
    Show(R"(<Slider name="slider" width="452" max="4" value="1" wholeNumbers="true"/>)");
    std::vector<float> values;
    Record(Get<Slider>("slider")->Value(), values);
    // The press in the middle gives 2, halfway between 0 and 4. Thirty frames move the finger
    // about 12 units at a time, so no whole value is skipped, and going past the end or downwards
    // changes nothing more.
    Drag({375, 667}, {740, 900}, 30);
    EXPECT_THAT(values, ElementsAre(1, 2, 3, 4));
    // The slider reaches from 149 to 601, and at its maximum the handle's centre stays 26 units
    // inside the right end.
    EXPECT_EQ(AreaOf("sliderHandle").Center().x, 575);
    EXPECT_EQ(Get<Image>("sliderFill")->FillAmount(), 1);
}

TEST_F(Controls, ADropdownPicksAnOptionOrClosesFromOutside) {
    Show(R"(<Dropdown name="choice" width="300" options="One, Two"/>)");
    std::vector<int> values;
    Record(Get<Dropdown>("choice")->Value(), values);
    Tap("choice");
    // A tap outside closes the list without choosing, so no value is recorded for it.
    TapAt({10, 10});
    EXPECT_FALSE(Inspection::Find("option1"));
    Tap("choice");
    Tap("option1");
    EXPECT_THAT(values, ElementsAre(0, 1));
    EXPECT_EQ(Inspection::Find("captionText")->Text, "Two");
}

TEST_F(Controls, AnInputEditsWholeCharactersWithinItsLimits) {
    // The caret steps left over the last character, and the two backspaces then remove the two
    // before it. With a limit of three, "あいう" remains of the typed text and becomes "う", which
    // also shows that a character of several bytes goes as a whole. The filter leaves "ab1", which
    // becomes "1". Tags are plain text here: "<b>ab" loses "a" and ">" and becomes "<bb".
    const struct {
        std::string Attributes;
        const char* Typed;
        const char* Expected;
    } cases[] = {
        {R"(maxLength="3")", "あいうえ", "う"},
        {R"(filter="alphanumeric")", "a-é b\n1", "1"},
        {R"(readOnly="true" value="code")", "xyz", "code"},
        {"", "<b>ab", "<bb"},
    };
    for (const auto& [attributes, typed, expected] : cases) {
        Show(R"(<Input name="field" )" + attributes + "/>");
        Tap("field");
        Input::InjectText(typed);
        Input::InjectKey(Key::Left);
        Input::InjectKey(Key::Backspace);
        Input::InjectKey(Key::Backspace);
        Input::InjectKey(Key::Enter);
        // Enter has ended the editing, so this text must not arrive.
        Input::InjectText("ignored");
        Loop::RunFrames();
        EXPECT_EQ(Get<TextInput>("field")->GetText(), expected);
        EXPECT_EQ(Inspection::Find("valueText")->Text, expected);
    }
}

TEST_F(Controls, AnInputKeepsTheKeysFromAllOthersUntilItIsLeft) {
    Show(R"(<Input name="field"/>)");
    Tap("field");
    // The first Back only leaves the field and is hidden from others. The second finds no field in
    // use and is heard.
    for (const bool isHeardByOthers : {false, true}) {
        Input::InjectKey(Key::Back);
        Loop::RunFrames();
        EXPECT_EQ(Input::WasKeyPressed(Key::Back), isHeardByOthers);
    }
}

} // namespace
} // namespace Quor
