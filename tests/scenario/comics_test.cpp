/*
 * Checks comic pages from single text boxes up to the dialogs that show them. Box tests build a
 * small page around one text and read back the markup it produces; dialog tests store owned
 * comics, open the reader or the notice, and drive it with taps, fingers and elapsed time. Input
 * takes effect as frames run, so the tests advance the loop before they look at the screen. Two
 * tests go through all comics of the game and so cover its data as well.
 */
#include "app/dialogs/custom_dialog.h"
#include "base/text.h"
#include "engine/assets/templates.h"
#include "engine/render/screen.h"
#include "engine/ui/graphics/text.h"
#include "engine/ui/layout/rect_transform.h"
#include "masterdata/queries/items.h"
#include "masterdata/queries/resources.h"
#include "persistence/stores/progress_stores.h"
#include "protocol/schema/comic_texts.h"
#include "protocol/schema/items.h"
#include "scenario/comics/comic_contents_dialog.h"
#include "scenario/comics/comic_text_box.h"
#include "scenario/comics/comic_transform_settings.h"
#include "scenario/comics/in_game_get_comic_dialog.h"
#include "tests/support/game_test.h"

#include <gmock/gmock.h>

namespace Quor {
namespace {

using MasterUtility::GetComic;

class ComicsTest : public GameTest {
protected:
    /// The box of a page that has one, filled with this text.
    Ref<Text> Write(const std::string& attributes, const std::string& text, int fontScale = 1000) {
        // A new path for each page keeps a second call in the same test from getting the template
        // of the first.
        const std::string path = "tests/page" + std::to_string(++_pageCount);
        Provide(path + ".xml", "<Canvas component='ComicContentsView'><Node name='textRoot'><Text name='line' "
                               "component='ComicTextBox' size='200 50' fontSize='20' " +
                                   attributes + "/></Node></Canvas>");
        // The font scale counts in thousandths of the size of 20 set in the page.
        TestTables::Use<MasterData::ComicTexts>({{{"Id", 1}, {"ComicId", 1}, {"FontScale", fontScale}, {"Ja", text}}});
        const Ref<ComicContentsView> page = Clone(Templates::Load<ComicContentsView>(path));
        page->Initialize(1);
        return page->GetComponentInChildren<Text>();
    }

    static Task<> Announce(std::vector<MasterData::Comic> comics) {
        return CustomDialog<InGameGetComicDialogView>::Show(
            Share(InGameGetComicDialogParameter{.GetComicList = comics}), &InGameGetComicDialogView::OnEndEffect);
    }

    /// The first such text that no neighbouring page holds.
    static std::string OnScreen(std::string_view name) {
        for (const Inspection::VisibleObject& object : Inspection::VisibleObjects()) {
            // Neighbouring pages contain nodes of the same names beside the screen, so the name
            // alone is not enough; the centre has to lie within the width.
            const float x = object.Area.Center().x;
            if (object.Target->Name == name && x > 0 && x < static_cast<float>(Screen::Size().x)) {
                return object.Text;
            }
        }
        return {};
    }

private:
    int _pageCount = 0;
};

TEST_F(ComicsTest, EveryComicHasAnItemAndATextForEachBox) {
    for (const MasterData::Comic& comic : MasterUtility::GetComics()) {
        // Boxes and texts are paired by position, so a box too many or too few would leave a text
        // without a place or a box without words.
        const Ref<Node> boxes = Templates::Load("ui/comics/" + comic.Prefab())->FindDescendant("textRoot");
        EXPECT_EQ(boxes->ChildCount(), std::ssize(MasterUtility::GetComicTextList(comic.Id()))) << comic.Prefab();
        EXPECT_TRUE(MasterUtility::GetItemComic(comic.Id()).IsValid());
    }
}

TEST_F(ComicsTest, ATurnedBoxWritesDownwardsAndBracesBecomeReadingAids) {
    // The text holds a backslash and an n, which become a real line break. 20 * 1.51 = 30.2 rounds
    // up to a size of 31.
    const Ref<Text> across = Write("", "A\\nB", 1510);
    EXPECT_EQ(across->GetText(), "<line-height=100%>A\nB");
    EXPECT_EQ(across->FontSize(), 31);

    // In a box turned by 270 degrees, characters are turned back by 90 to stand upright. Those
    // listed as not rotatable get 0, after which 90 is set again for what follows. The b in the
    // list must not touch the letter inside the tag.
    EXPECT_EQ(Write("rotation='0 0 270' nonrotatableCharacters='ーb'", "<b>あー")->GetText(),
              "<line-height=100%><rotate=90><b>あ<rotate=0>ー</rotate><rotate=90>");

    const Ref<Text> aided = Write("", "A{one}B{two}");
    Loop::RunFrames(1);
    // The words in braces leave the line and spaces take their place, while the taller line height
    // makes room above. Each aid becomes a text of its own under the line, so with the line itself
    // there are three.
    EXPECT_EQ(aided->GetText(), "<line-height=175%>A　 B　 ");
    ASSERT_EQ(aided->GetComponentsInChildren<Text>().size(), 3U);
    EXPECT_EQ(aided->GetNode()->Child(1)->GetComponent<Text>()->GetText(), "two");
}

TEST_F(ComicsTest, AnAuthorTurnsABoxAndEachDirectionKeepsItsPlacement) {
    const Ref<Text> line = Write("rotation='0 0 270'", "A");
    const auto box = line->GetComponent<ComicTextBox>();
    const auto page = line->GetNode()->Parent()->Parent()->GetComponent<ComicContentsView>();
    EXPECT_TRUE(page->IsExitComitTransformParameter("ja") && !page->IsExitComitTransformParameter("en"));

    box->ToggleIsVerticalWriting();
    EXPECT_EQ(line->GetText(), "<line-height=100%>A");
    line->GetRect()->SetAnchoredPosition({30, 40});
    // Records the new position for writing across before the direction changes. The downward
    // direction still has its old place at zero, and turning back restores 30, 40.
    box->GetComicTransformSettings()->UpdateComitTransformParameterList();
    box->ToggleIsVerticalWriting();
    EXPECT_EQ(line->GetRect()->AnchoredPosition(), Vector2());
    EXPECT_EQ(line->GetText(), "<line-height=100%><rotate=90>A");
    box->ToggleIsVerticalWriting();
    EXPECT_EQ(line->GetRect()->AnchoredPosition(), (Vector2{30, 40}));
}

TEST_F(ComicsTest, TheReaderPassesOverAComicWithoutARow) {
    // Comic 999 is owned but has no row. Going left from 3 must land on 1 in a single step, with
    // no blank page between.
    for (const int id : {1, 999, 3}) {
        GetDataStore<ComicDataStore>()->Set(Share(Models::UserComic{.ComicId = id}));
    }
    std::vector<int> viewed;
    CustomDialog<ComicContentsDialogView>::Show(Share(
        ComicContentsDialogParameter{.Comic = GetComic(3), .SetViewedComic = [&](int id) { viewed.push_back(id); }}));
    Tap("leftButton");
    Loop::RunSeconds(1);
    // The buttons vanish at the ends, which also shows that 999 does not count as a further page.
    EXPECT_FALSE(Inspection::Find("leftButton"));
    Tap("rightButton");
    Loop::RunSeconds(1);
    EXPECT_FALSE(Inspection::Find("rightButton"));
    // The comic shown on opening is reported too, and coming back to it reports it once more.
    EXPECT_THAT(viewed, testing::ElementsAre(3, 1, 3));
}

TEST_F(ComicsTest, TheReaderShowsEveryComicOnItsOwnPageAndOpensAgainOnAnother) {
    const std::vector<MasterData::Comic> comics = MasterUtility::GetComics();
    for (const MasterData::Comic& comic : comics) {
        GetDataStore<ComicDataStore>()->Set(Share(Models::UserComic{.ComicId = comic.Id()}));
    }
    const auto read = [](const MasterData::Comic& first) {
        return CustomDialog<ComicContentsDialogView>::Show(
            Share(ComicContentsDialogParameter{.Comic = first, .SetViewedComic = [](int) {}}));
    };
    const Task<> reader = read(comics.front());
    for (const MasterData::Comic& comic : comics) {
        // Gives the page time to finish sliding, so that its centre is on the screen when the
        // texts are read.
        Loop::RunSeconds(1);
        EXPECT_EQ(OnScreen("titleText"), comic.TitleEn());
        EXPECT_EQ(OnScreen("line"), Replace(MasterUtility::GetComicTextList(comic.Id()).front().En(), "\\n", "\n"));
        if (comic.Id() != comics.back().Id()) {
            Tap("rightButton");
        }
    }
    // The first reader has to end completely before the second opens; the last checks would
    // otherwise find the old page. Opening on the second comic shows that no position is kept from
    // the first reader.
    PressBack();
    RunUntilDone(reader);
    read(comics.at(1));
    Loop::RunSeconds(1);
    EXPECT_EQ(OnScreen("titleText"), comics.at(1).TitleEn());
}

TEST_F(ComicsTest, TwoFingersEnlargeAPageAndLiftingThemIsNoTap) {
    GetDataStore<ComicDataStore>()->Set(Share(Models::UserComic{.ComicId = 1}));
    CustomDialog<ComicContentsDialogView>::Show(
        Share(ComicContentsDialogParameter{.Comic = GetComic(1), .SetViewedComic = [](int) {}}));
    Loop::RunSeconds(1);
    const auto pageWidth = [] { return Inspection::Find("0/contentRoot")->Area.width; };
    const float atRest = pageWidth();
    const Vector2 middle = Inspection::Find("pages")->Area.Center();
    // Moves both fingers before a frame runs, so the page sees them change together. They stay
    // opposite each other around the middle, and the distance between them grows from 80 to 320.
    const auto withBothFingers = [&](void (*inject)(Vector2, int), float reach) {
        inject(middle + Vector2::Up * reach, 0);
        inject(middle - Vector2::Up * reach, 1);
        Loop::RunFrames(1);
    };
    withBothFingers(Input::InjectPointerDown, 40);
    for (const float reach : {80.0F, 120.0F, 160.0F}) {
        withBothFingers(Input::InjectPointerMove, reach);
    }
    withBothFingers(Input::InjectPointerUp, 160);
    // A tap returns the page to its resting size, as the next lines show. The page still being
    // large here proves that lifting two fingers was not taken for one.
    EXPECT_GT(pageWidth(), atRest);
    Tap("pages");
    EXPECT_EQ(pageWidth(), atRest);
}

TEST_F(ComicsTest, TheNoticeTakesATapForEachComicWhileTimeStandsStill) {
    // With game time stopped, the notice can only advance if its animations do not depend on the
    // time scale.
    GameManager::StopTimeScale();
    // The empty comic in the middle takes no tap: two taps are enough to end a list of three.
    const Task<> notice = Announce({GetComic(1), {}, GetComic(2)});
    for (const int id : {1, 2}) {
        // Waits for the title first, since a tap sent before the comic is shown could be lost; the
        // assertion stops the test if the title never comes.
        ASSERT_TRUE(RunUntil([&] { return TextOf("comicTitleText") == GetComic(id).TitleEn(); }));
        Tap("tapButton");
    }
    RunUntilDone(notice);
}

TEST_F(ComicsTest, ANoticeThatFailsStillEnds) {
    const Task<> notice = Announce({GetComic(1)});
    // Removes a node the notice needs after it has started, so that it fails while running.
    // Whoever waits for the task must still be released, and the failure must be reported exactly
    // once.
    CustomDialog<InGameGetComicDialogView>::Original()->GetNode()->FindDescendant("iconView")->Destroy();
    RunUntilDone(notice);
    EXPECT_EQ(TakeErrors().size(), 1U);
}

} // namespace
} // namespace Quor
