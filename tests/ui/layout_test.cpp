/*
 * Checks where nodes end up on the screen, first for a table of markup and then after changes made
 * by code, by text, by a new language and by timelines. The screen is 750 by 1334 with one pixel
 * to a unit, so each expected rectangle can be worked out from the markup. Positions count upwards
 * from the anchor, while the expected areas count down from the top left corner. Counters of
 * layouts and shapings show that an unchanged screen causes no work.
 */
#include "engine/animation/timeline_player.h"
#include "engine/render/frame.h"
#include "engine/scene/scenes.h"
#include "engine/ui/graphics/text.h"
#include "engine/ui/ui_tweens.h"
#include "tests/ui/ui_test.h"

namespace Quor {
namespace {

using Layout = UiTest;

TEST_F(Layout, PlacesNodesAsTheirMarkupSays) {
    // Margins go clockwise from the top: with "1 2 3 4" at the bottom right, a node of 100 lies at
    // 750 - 100 - 2 = 648 and 1334 - 100 - 3 = 1231. Two numbers stand for top and bottom, then
    // the sides. In the row with a gap of 50, a fixed 100 and two gaps leave 550, shared 1 to 2 as
    // 183.33 and 366.67, so the last node starts at 100 + 50 + 183.33 + 50 = 383.33.
    const struct {
        const char* Markup;
        Rect Expected;
    } cases[] = {
        {R"(<Node name="it"/>)", {0, 0, 750, 1334}},
        {R"(<Node name="it" size="100 50" position="10 20"/>)", {335, 622, 100, 50}},
        {R"(<Node name="it" anchor="top" height="80" margin="10 20"/>)", {20, 10, 710, 80}},
        {R"(<Node name="it" anchor="bottom-right" size="100" margin="1 2 3 4"/>)", {648, 1231, 100, 100}},
        {R"(<Node name="it" anchorMin="0.5 0" anchorMax="1 0.5"/>)", {375, 667, 375, 667}},
        {R"(<Node name="it" anchor="top-left"><Node size="30" margin="5"/></Node>)", {0, 0, 40, 40}},
        {R"(<Button name="it" style="small" anchor="top-left" size="300 50"/>)", {0, 0, 300, 50}},
        {R"(<Image name="it" anchor="top-left" sprite="icons/coin" width="48"/>)", {0, 0, 48, 48}},
        {R"(<Column gap="10" padding="5"><Node height="20"/><Node height="99" active="false"/>
            <Node anchor="top" height="99"/><Node name="it" height="30"/></Column>)",
         {5, 35, 740, 30}},
        {R"(<Row gap="50"><Node width="100"/><Node grow="1"/><Node name="it" grow="2" height="34"/></Row>)",
         {383.33F, 650, 366.67F, 34}},
        {R"(<Row justify="between" align="bottom"><Node size="10"/><Node name="it" size="50"/></Row>)",
         {700, 1284, 50, 50}},
        {R"(<Row><Node name="it" grow="1" maxWidth="100" height="34"/><Node grow="1"/></Row>)", {0, 650, 100, 34}},
        {R"(<Column><Node height="300"/><Scroll name="it"><Node height="5000"/></Scroll><Node height="34"/></Column>)",
         {0, 300, 750, 1000}},
        {R"(<Grid columns="3" gap="15"><Node repeat="4" height="40"/><Node name="it"/></Grid>)", {255, 55, 240, 40}},
        {R"(<Grid columns="4" cell="100 50" justify="center"><Node repeat="4"/><Node name="it"/></Grid>)",
         {375, 50, 100, 50}},
        {R"(<Grid cell="300 50"><Node repeat="2"/><Node name="it"/></Grid>)", {75, 50, 300, 50}},
    };
    // In the padded column, the inactive and the anchored child take no room, so the node starts
    // at 5 + 20 + 10 = 35. Three grid columns with gaps of 15 are (750 - 30) / 3 = 240 wide, which
    // puts the fifth cell at 255 across.
    for (const auto& [markup, expected] : cases) {
        SCOPED_TRACE(markup);
        Show(markup);
        ExpectArea("it", expected);
    }
}

TEST_F(Layout, CodeMovesAndSizesNodesAndReadsTheResultAtOnce) {
    Show(R"(<Column name="list" anchor="top" margin="100 25"><Node name="row" height="40"/></Column>)");
    const auto list = Get<RectTransform>("list");
    // The list is 700 wide, yet its x is 0 here: neither the stretched width nor the margins at
    // the sides count in it.
    EXPECT_EQ(list->SizeDelta(), (Vector2{0, 40}));

    const auto copy = Clone(Get<RectTransform>("row"), list->GetNode());
    // No frame runs between cloning and reading, so the getters must bring the layout up to date
    // themselves. The copy's centre lies 40 + 20 = 60 units below the top of the list.
    EXPECT_EQ(list->Size(), (Vector2{700, 80}));
    EXPECT_EQ(copy->AnchoredPosition(), (Vector2{350, -60}));

    list->SetSizeDelta({0, 200});
    Tweens::MoveAnchoredY(list, list, -50, 0.1F);
    Loop::RunSeconds(0.2);
    // The move by -50 goes downwards and adds to the top margin of 100.
    ExpectArea("list", {25, 150, 700, 200});

    const auto twin = Clone(list, _root);
    // Half the width halves the scale, so 700 by 200 units become 350 by 100 pixels. ScreenRect
    // counts from the bottom: 1000 - 75 - 100 = 825. The point at 900 is 25 pixels, or 50 units,
    // below the top edge at 925.
    Screen::SetSize({375, 1000});
    EXPECT_EQ(list->ScreenRect(), (Rect{12.5F, 825, 350, 100}));
    EXPECT_EQ(twin->ScreenRect(), list->ScreenRect());
    EXPECT_EQ(list->ScreenToLocal({187.5F, 900}), (Vector2{0, -50}));
}

TEST_F(Layout, ATemplateWithAPlainRootJoinsTheCanvasItIsSpawnedInto) {
    Show(R"(<Column name="list"/>)");
    // Neither of the two outer nodes has any size or layout in its markup, yet the box inside must
    // get the full width of the canvas.
    Provide("ui/row.xml", R"(<Node><Node><Box name="face" height="40"/></Node></Node>)");
    Templates::Spawn("ui/row", _root->FindChild("list"));
    ExpectArea("face", {0, 0, 750, 40});
}

TEST_F(Layout, TextWrapsToGrowItsParentOrShrinksToFitIt) {
    Show(R"(<Column name="column" anchor="top-left" width="200"><Text name="free" text="Short"/></Column>
            <Row anchor="bottom" height="40"><Node width="600"/><Text name="tight" wrap="false"/></Row>)");
    // Measured while the text is still short, as the height of one line.
    const float oneLine = AreaOf("column").height;
    for (const char* name : {"free", "tight"}) {
        Get<Text>(name)->SetText("A sentence that is far too long");
    }
    EXPECT_GT(AreaOf("column").height, 2 * oneLine);
    EXPECT_EQ(Get<Text>("free")->Layout().fontSize, 28);
    // The row leaves 750 - 600 = 150 units for a text that may not wrap, so its font has to
    // shrink. The wrapping text above keeps its size of 28 and makes the column taller.
    EXPECT_LE(Get<Text>("tight")->Layout().size.x, 150.1F);
}

TEST_F(Layout, KeysFollowTheLanguageUntilCodeSetsAText) {
    Show(R"(<Text name="kept" key="Yes"/><Text name="replaced" key="No"/>)");
    Get<Text>("replaced")->SetText("12");
    // Set after the texts are shown, so those with a key must change at once. The inspected text
    // comes without its tags.
    Text::SetTranslator([](const std::string& key) { return "<b>" + key + "!</b>"; });
    EXPECT_EQ(Inspection::Find("kept")->Text, "Yes!");
    EXPECT_EQ(Inspection::Find("replaced")->Text, "12");
}

TEST_F(Layout, TheGalleryIsBatchedAndCostsNoLayoutWhileUnchanged) {
    Scenes::LoadNow("tests/ui/gallery")->FindDescendant("dialog")->SetActive(true);
    // Lets the layout settle and draws once, so that the counts taken next include all first-time
    // work.
    Loop::RunFrames(3);
    CaptureFrame();
    const auto layouts = RectTransform::LayoutCount();
    const auto shapings = TextLayoutCount();

    Loop::RunFrames(10);
    CaptureFrame();
    EXPECT_EQ(RectTransform::LayoutCount(), layouts);
    EXPECT_EQ(TextLayoutCount(), shapings);
    EXPECT_LE(LastFrameStatistics().drawCalls, 30);
}

TEST_F(Layout, TheDialogPopsUpAndFadesOut) {
    Show(R"(<Dialog name="dialog" size="small"/>)");
    const auto player = Get<TimelinePlayer>("dialog");
    player->Play();
    // The opening timeline applies its start at once, so the dialog is hidden before any frame has
    // run.
    EXPECT_FALSE(Inspection::Find("dialogRect"));
    Loop::RunSeconds(0.5);
    // The dialog is centred: (750 - 698) / 2 = 26 and (1334 - 480) / 2 = 427.
    ExpectArea("dialogRect", {26, 427, 698, 480});

    player->SetTimeline(LoadRecord<Timeline>("ui/timelines/dialog_close.xml"));
    player->Play();
    Loop::RunSeconds(0.5);
    EXPECT_FALSE(Inspection::Find("dialogRect"));
}

} // namespace
} // namespace Quor
