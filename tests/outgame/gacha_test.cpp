/*
 * Checks the presentation of drawn prizes, the banner row, the count of a box and the question
 * asked before paying with items. Present writes a draw to the store and opens the presentation,
 * whose parameter carries the category and the first-draw flag but not the prizes. Some tests
 * change the chest openings on the dialog's original before they call Present, since the dialog
 * opened afterwards takes those changes over. The other tests fill the store first and then spawn
 * the gacha section or build the stock.
 */
#include "app/dialogs/custom_dialog.h"
#include "engine/assets/templates.h"
#include "network/store_writers.h"
#include "outgame/gacha/box_stock.h"
#include "outgame/gacha/draw/treasure_box_timeline_object.h"
#include "outgame/gacha/draw/treasure_box_view.h"
#include "outgame/gacha/panels/treasure_box_list_item_view.h"
#include "outgame/gacha/treasure_box_content_model.h"
#include "outgame/gacha/treasure_box_content_presenter.h"
#include "outgame/gacha/treasure_box_data.h"
#include "protocol/local_app_const.h"
#include "tests/support/game_test.h"

namespace Quor {
namespace {

constexpr int Scroll = 110002;
constexpr int LegendaryBlade = 201005;
constexpr int NoSuchItem = 42;
constexpr int LuckyBox = 801;

class GachaTest : public GameTest {
protected:
    /// Puts the prizes in the store as the latest draw, and presents them.
    static DialogViewHolder<TreasureBoxView> Present(const std::vector<int>& itemIds, bool isFirst = false) {
        const auto reply = MakeShared<Models::PlayGachaResponse>();
        for (const int itemId : itemIds) {
            reply->GachaItems.push_back(Share(Models::ItemObject{.ItemId = itemId, .ItemCount = 1}));
        }
        // The prizes have to be in the store before the dialog opens, since its parameter does not
        // hold them.
        StoreWriters::UpdateGachaResultData(reply);
        return RunUntilDone(CustomDialog<TreasureBoxView>::Open(Share(TreasureBoxParameter{
            .GachaCategory = LocalAppConst::GachaCategory::SpecialTenShotGacha, .IsFirst = isFirst})));
    }
};

TEST_F(GachaTest, ThePresentationEndsWhateverWasDrawn) {
    // The first element spells out its type because bare braces would give the loop nothing to
    // deduce it from. The cases are an empty draw, an unknown item alone, and an unknown item
    // between two known ones.
    for (const std::vector<int>& prizes : {std::vector<int>{}, {NoSuchItem}, {Scroll, NoSuchItem, LegendaryBlade}}) {
        const auto dialog = Present(prizes);
        EXPECT_TRUE(RunUntil([&] { return dialog->IsEndEffect; })) << prizes.size();
    }

    for (const auto& opening :
         CustomDialog<TreasureBoxView>::Original()->GetComponentsInChildren<TreasureBoxTimelineObject>(
             Inactive::Include)) {
        // With rarity 0 on every opening, none fits the scrolls drawn next, and the presentation
        // still has to reach its end.
        opening->Rarity = 0;
    }
    const auto withoutChests = Present({Scroll, Scroll});
    EXPECT_TRUE(RunUntil([&] { return withoutChests->IsEndEffect; }));
}

TEST_F(GachaTest, TheChestFollowsTheRarityAndTheFirstDrawHasItsOwn) {
    for (const bool isFirst : {true, false}) {
        const auto dialog = Present({LegendaryBlade}, isFirst);
        const auto opening = dialog->GetComponentInChildren<TreasureBoxTimelineObject>();
        EXPECT_EQ(opening->Rarity, LocalAppConst::Rarity::Legend);
        // Exactly one of the two models may be active: the special one for the first draw, the
        // usual one otherwise.
        EXPECT_EQ(opening->GetNode()->FindDescendant("firstGachaModelAnim")->IsActiveSelf(), isFirst);
        EXPECT_NE(opening->GetNode()->FindDescendant("modelAnim")->IsActiveSelf(), isFirst);
    }
}

TEST_F(GachaTest, OfSeveralChestsForARarityTheGachasCategoryDecides) {
    const auto openings = CustomDialog<TreasureBoxView>::Original()->GetComponentsInChildren<TreasureBoxTimelineObject>(
        Inactive::Include);
    for (std::size_t category = 0; category < openings.size(); ++category) {
        openings[category]->Rarity = LocalAppConst::Rarity::Legend;
        // All openings get the same rarity, so that cannot decide. Their lists read "0;9", "1;9"
        // and so on and differ in the first number alone; the category that Present passes has to
        // pick the one with 1.
        openings[category]->Categorys = std::to_string(category) + ";9";
    }
    const auto dialog = Present({LegendaryBlade});
    EXPECT_EQ(dialog->GetComponentInChildren<TreasureBoxTimelineObject>()->Categorys, "1;9");
}

TEST_F(GachaTest, AnAgentShowsItsSpecialMoveBeforeItsChestOpensEvenIfThatIsSkipped) {
    constexpr int DovranesCard = 600003;
    const auto performs = [] { return Inspection::Find("agentName").has_value(); };
    for (const bool isSkipped : {false, true}) {
        const auto dialog = Present({DovranesCard});
        if (isSkipped) {
            Tap("skipButton");
        }
        Loop::RunSeconds(1);
        // After one second the move is on screen if the skip button was pressed, and not yet if it
        // was left alone. Skipping therefore jumps ahead to the move and not past it.
        EXPECT_EQ(performs(), isSkipped);
        EXPECT_TRUE(RunUntil(performs));
        EXPECT_TRUE(RunUntil([&] { return dialog->IsEndEffect; }));
        EXPECT_TRUE(dialog->GetNode()->FindDescendant("charaIcon")->IsActiveInHierarchy());
    }
}

TEST_F(GachaTest, TheTenDrawsRowEnduresMissingRecords) {
    const Ref<Node> row =
        Templates::Spawn("ui/gacha/treasure_box_section")->FindDescendant("specialTenShotTreasureBox");
    const auto view = row->GetComponent<TreasureBoxListItemView>();
    // Data without a gacha hides the row. The same view is then initialized again, so it also has
    // to bring the hidden row back, with its banner, for a gacha that has little more than an id
    // and a name.
    view->Initialize(MakeShared<TreasureBoxData>(nullptr));
    EXPECT_FALSE(row->IsActiveSelf());

    view->Initialize(MakeShared<TreasureBoxData>(Share(Models::Gacha{.Id = 9, .Name = "gacha_name_first"})));
    EXPECT_TRUE(row->IsActiveSelf());
    EXPECT_TRUE(row->FindDescendant("bannerImage")->IsActiveSelf());
}

TEST_F(GachaTest, BoxZeroIsTheFirstBox) {
    const auto gacha = Share(Models::Gacha{.Id = LuckyBox, .ItemSetsGroupId = LuckyBox});
    // The player's record says box 0 and one prize of set 101 is drawn. The stock has to count
    // that prize against the first box, which leaves 29 of 30.
    StoreWriters::UpdateUserGachaData({Share(Models::UserGacha{.GachaId = LuckyBox, .Number = 0})}, {gacha},
                                      {Share(Models::UserBoxGachaItem{.BoxGachaItemSetId = 101, .Count = 1})});
    const BoxStock stock(*gacha);
    EXPECT_EQ(stock.Left(stock.CurrentBox()), 29);
    EXPECT_FALSE(stock.CanOpenNext(1));
}

TEST_F(GachaTest, TheStockQuestionAboutItemsNamesThePlaysAsked) {
    constexpr int Key = 130001;
    StoreWriters::UpdateUserGachaData({},
                                      {Share(Models::Gacha{.Id = 1,
                                                           .Name = "gacha_name_first",
                                                           .PayItemId1 = Key,
                                                           .PayItemNum1 = 1,
                                                           .PayItemId2 = Key,
                                                           .PayItemNum2 = 1})},
                                      {});
    const auto presenter = Templates::Spawn<TreasureBoxContentPresenter>("ui/gacha/treasure_box_section");
    // The model is refreshed after the store has been filled, so that it picks up the gacha with
    // its two prices.
    presenter->Model()->Refresh();
    for (const bool isMultiple : {true, false}) {
        // The task is kept and not awaited at once, because it ends when a button is tapped. Both
        // prices are 1 key, so a multiple play asks for 4 x 1 keys, while a single play asks for 1
        // although 4 is passed here too.
        const Task<bool> answer = presenter->DisplayGachaItemBuyConfirmDialog(isMultiple, 4);
        Loop::RunSeconds(1);
        EXPECT_TRUE(TextOf("scrollMessage").ends_with(isMultiple ? "Key x4" : "Key x1"));
        Tap(isMultiple ? "positiveButton" : "negativeButton");
        EXPECT_EQ(RunUntilDone(answer), isMultiple);
    }
}

} // namespace
} // namespace Quor
