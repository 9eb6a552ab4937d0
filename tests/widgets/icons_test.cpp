/*
 * Drives the icon, card and preview widgets with master data and user data, then reads back their
 * captions, visible parts and clicks. Most tests clone a widget template onto the fixture's shelf,
 * refresh it one or more times and check what the last refresh left behind. Refreshing the same
 * widget again is deliberate in several of them, because state or listeners kept from an earlier
 * call would show up there. One test covers the level-up rules without a widget, and the last one
 * draws many variants together for screenshots.
 */
#include "app/dialogs/custom_dialog.h"
#include "engine/assets/templates.h"
#include "engine/render/world/camera.h"
#include "engine/render/world/sprite_renderer.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/agents.h"
#include "masterdata/queries/items.h"
#include "masterdata/queries/weapons.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/schema/equipment_levels.h"
#include "protocol/schema/equipments.h"
#include "protocol/schema/veyras.h"
#include "rules/equipment_extensions.h"
#include "tests/support/battle_test.h"
#include "widgets/characters/character_texture_view.h"
#include "widgets/dialogs/equip_skill_detail_dialog.h"
#include "widgets/icons/chara_icon_view.h"
#include "widgets/icons/equip_icon_view.h"
#include "widgets/icons/item_icon_view.h"
#include "widgets/icons/treasure_box_icon_view.h"

namespace Quor {
namespace {

constexpr int Kaelis = 8;
constexpr int Pellis = 9;
constexpr int Pistol = 208001;
constexpr int Scroll = 110002;

// Fixture that owns the shelf and the helpers for filling it. GoogleTest builds a new fixture for
// each test, so each one starts with a shelf of its own, spawned after the BattleTest base is
// constructed.
class IconTest : public BattleTest {
protected:
    // Every call clones another copy under the shelf, so several widgets of one kind can stand
    // side by side. View must sit on the root node of the template.
    template <class View>
    Ref<View> Add(const std::string& widget) {
        return Clone(Templates::Load("ui/widgets/" + widget), _shelf)->GetComponent<View>();
    }

    // A part counts as hidden when any of its ancestors is inactive, even if the part itself is
    // switched on.
    static bool Shows(Ref<Component> icon, std::string_view part) {
        return icon->GetNode()->FindDescendant(part)->IsActiveInHierarchy();
    }

    // The Id of 5 differs from the EquipmentId on purpose of telling them apart: a click on an
    // owned piece reports 5, not 208001.
    static Shared<Models::UserEquipment> Piece(int level, int rarity = 1) {
        return Share(Models::UserEquipment{.Id = 5, .EquipmentId = Pistol, .RarityRank = rarity, .Level = level});
    }

private:
    Ref<Node> _shelf = Templates::Spawn("tests/ui/shelf")->FindDescendant("shelf");
};

TEST_F(IconTest, AnItemCountsOnlyStacksAndMarksAShortage) {
    const auto icon = Add<ItemIconView>("item_icon");
    const auto countOf = [&](int itemId, int count, int required, bool isRandom) {
        icon->RefreshIcon(itemId, count, required, {}, true, isRandom);
        return icon->CountText()->GetText();
    };
    EXPECT_EQ(countOf(Scroll, 5, 0, false), "x5");
    EXPECT_EQ(countOf(Scroll, 5, 0, true), "x?");
    EXPECT_EQ(countOf(Scroll, 3, 3, false), "3/3");
    EXPECT_EQ(countOf(Pistol, 5, 0, false), "");
    EXPECT_EQ(countOf(Scroll, 2, 3, false), "<color=red>2</color>/3");
    // An id of -1 leaves the icon as the previous call set it, so the text, the item id and the
    // count of 2 all still belong to the Scroll. This line therefore has to follow the shortage
    // check.
    EXPECT_EQ(countOf(-1, 9, 0, false), "<color=red>2</color>/3");
    EXPECT_EQ(icon->ItemId(), Scroll);
    EXPECT_EQ(icon->ItemCount(), 2);

    icon->SetIconImageActive(false);
    icon->SetIconFrameImageActive(false);
    EXPECT_FALSE(icon->GetIconImageEnabled() || icon->ItemIconButton()->GetComponent<Image>()->IsEnabled());
}

TEST_F(IconTest, APieceShowsWhatItMeansToTheAgent) {
    const auto icon = Add<EquipIconView>("equip_icon");
    const auto piece = Piece(3, 5);
    // The wearer is neither of the agents tried below, so the equipped mark depends here on an
    // agent being passed at all: with 0 it stays hidden although the piece is worn.
    piece->EquipUserVeyraId = 77;
    std::vector<int> clicks;
    for (const int veyraId : {0, Pellis, Kaelis}) {
        icon->RefreshIconWithAction(piece, [&](int id) { clicks.push_back(id); }, veyraId, true, true);
        EXPECT_EQ(Shows(icon, "equippedObject"), veyraId != 0);
        EXPECT_EQ(Shows(icon, "expertFrameView"), veyraId == Kaelis);
        EXPECT_FALSE(Shows(icon, "specialIconView"));
    }
    Tap("equipIconButton");
    // Three refreshes each passed a handler, yet one tap gives one entry, so a refresh has to
    // replace the handler instead of adding to it.
    EXPECT_EQ(clicks, std::vector{5});

    // An agent with a favourite kind of weapon, but none of their own.
    constexpr int Handgun = LocalAppConst::WeaponCategory::HandGun;
    TestTables::Use<MasterData::Veyras>({{{"Id", Kaelis}, {"SpecialWeaponCategory", Handgun}}});
    icon->RefreshIcon(piece, Kaelis);
    // The same pistol and agent lit expertFrameView in the loop above; with this table row the
    // other mark takes its place.
    EXPECT_TRUE(Shows(icon, "specialIconView") && !Shows(icon, "expertFrameView"));

    icon->RefreshLockIcon(true);
    icon->InteractableIconButton(true);
    // The lock wins over the later request to make the button interactable.
    EXPECT_FALSE(icon->EquipIconButton()->IsEnabled());
}

TEST_F(IconTest, AClickTellsBothActionsInTheOrderOfItsIcon) {
    std::vector<std::string> calls;
    const auto click = [&](int itemId) { calls.push_back("icon " + std::to_string(itemId)); };
    // The index and the bottom flag are folded into the text, so a value lost on its way through
    // the icon changes the recorded string.
    const auto balloon = [&](int itemId, int index, BalloonTipView::TailPosition tail, bool isBottom) {
        calls.push_back("balloon " + std::to_string(itemId) + (index == 3 && isBottom ? " below" : ""));
    };
    constexpr auto Left = BalloonTipView::TailPosition::Left;
    const auto item = Add<ItemIconView>("item_icon");
    // Subscribed before the refresh, this listener must be gone by the time of the tap, as the
    // expected calls don't contain it.
    item->OnClickItemIconButtonId().Subscribe(item, [&](int) { calls.push_back("an older listener"); });
    item->RefreshIconWithAction(Scroll, 1, 0, 3, Left, true, balloon, click);
    Tap("itemIconButton");
    const auto piece = Add<EquipIconView>("equip_icon");
    piece->RefreshIconWithAction(MasterUtility::GetItem(Pistol), MasterUtility::GetEquipment(Pistol), click, true,
                                 false, true, balloon, 3, Left, true);
    Tap("equipIconButton");
    // The item icon opens its balloon before the click action, the equipment icon does the
    // reverse. Both report item ids here, since the second icon was given master data and not an
    // owned piece.
    EXPECT_EQ(calls,
              (std::vector<std::string>{"balloon 110002 below", "icon 110002", "icon 208001", "balloon 208001 below"}));
}

TEST_F(IconTest, TheButtonOfAnEventsBuffShowsForTheAgentsThatHaveIt) {
    constexpr int Lenmi = 2;
    const auto icon = Add<ChapterBuffIconView>("chapter_buff_icon");
    icon->Initialize();
    EXPECT_FALSE(icon->IsIconActive());

    int clicks = 0;
    for (const int veyraId : {Kaelis, Lenmi}) {
        icon->SetIconActive(veyraId);
        EXPECT_EQ(icon->IsIconActive(), veyraId == Lenmi);
        icon->RefreshIcon();
        icon->OnClickChapterBuffIconButton().Subscribe(icon, [&] { ++clicks; });
    }
    Tap("chapterBuffButton");
    // Both passes subscribe, but the single tap may count only once, so the subscription from the
    // Kaelis pass must not outlive the Lenmi pass.
    EXPECT_EQ(clicks, 1);
}

TEST_F(IconTest, ACardShowsWhatSuitsItsPrizeAndBringsBackWhatAnAnimationFades) {
    constexpr int Vest = 310014;
    constexpr int DovranesCard = 600003;
    const auto card = Templates::Spawn<TreasureBoxIconView>("ui/widgets/treasure_box_icon");
    const auto show = [&](int itemId) {
        card->GachaRefreshIcon(MasterUtility::GetEquipment(itemId), MasterUtility::GetItem(itemId), 30);
    };
    const auto caption = [&](std::string_view name) {
        return card->GetNode()->FindDescendant(name)->GetComponent<TextRenderer>();
    };
    show(DovranesCard);
    EXPECT_EQ(caption("itemText")->Text, "");
    EXPECT_FALSE(Shows(card, "equipIcon") || Shows(card, "charaIcon"));

    show(Vest);
    EXPECT_EQ(caption("levelText")->Text, "Lv.1");
    EXPECT_TRUE(Shows(card, "starContentArea"));
    EXPECT_FALSE(Shows(card, "elementIconView"));

    show(Scroll);
    // Joining the two captions also proves that the level text left by the Vest was cleared: a
    // leftover would give "Lv.1x30".
    EXPECT_EQ(caption("levelText")->Text + caption("itemText")->Text, "x30");
    EXPECT_TRUE(Shows(card, "equipIcon"));
    EXPECT_FALSE(Shows(card, "starContentArea"));

    for (const bool isRestoring : {true, false}) {
        card->SetEvent(isRestoring);
        // The fade comes after SetEvent, so only work done during the next frame can bring alpha
        // back to 1. The second pass shows that false turns this off again and leaves alpha at 0.
        caption("itemText")->Color = Color::Clear;
        Loop::RunFrames(1);
        EXPECT_EQ(caption("itemText")->Color.a, isRestoring ? 1 : 0);
    }
}

TEST_F(IconTest, LevellingUpNeedsRoomGoldAndMaterial) {
    using namespace UserEquipmentExtensions;
    const MasterData::EquipmentLevel next = GetEquipmentNextLevel(Piece(1));
    // Gold is set to exactly the price, so the comparison has to include equality. CanLevelUp
    // still refuses because the material is not there yet.
    GetDataStore<UserDataStore>()->AllGold.Set(next.RequireGold());
    EXPECT_TRUE(HasLevelUpGold(Piece(1)));
    EXPECT_FALSE(CanLevelUp(Piece(1)));

    GetDataStore<UserItemsDataStore>()->Set(
        Share(Models::UserItem{.ItemId = next.RequireItem(), .ItemCount = next.RequireItemQuantity()}));
    EXPECT_TRUE(CanLevelUp(Piece(1)));

    const auto finished = Piece(GetMaxLevel(Piece(1)));
    // At the top level the price is 0, which any amount of gold covers, so the refusal below has
    // to come from the level itself.
    EXPECT_EQ(GetLevelUpRequireGold(finished), 0);
    EXPECT_FALSE(CanLevelUp(finished));
}

TEST_F(IconTest, APreviewKeepsOneModelAndLeavesTheScenesBulletsAlone) {
    const Ref<Node> bullet = Node::Create("bullet");
    bullet->SetTag("PlayerBullet");
    const auto preview = Add<CharacterTextureView>("character_texture");
    // This load is not awaited, so the second one starts while the first may still be running.
    // Only one model may remain under the shared parent afterwards.
    preview->LoadCharacter(Kaelis);
    RunUntilDone(preview->LoadCharacter(Pellis, true, true));
    Loop::RunFrames(90);

    const Ref<Node> area = preview->CharacterTransform()->Parent();
    EXPECT_TRUE(RunUntil([&] { return area->ChildCount() == 1; }));
    EXPECT_TRUE(bullet->IsActiveSelf());

    preview->Hide();
    EXPECT_FALSE(preview->CharacterCamera()->IsActiveAndEnabled());
    preview->GetNode()->Destroy();
    Loop::RunFrames(2);
    // A Ref turns false once its node is destroyed, so the preview's area must go with it while
    // the unrelated bullet stays.
    EXPECT_FALSE(area);
    EXPECT_TRUE(bullet);
}

TEST_F(IconTest, EveryKindCanBeDrawn) {
    for (const int itemId : {201001, 202001, 203001, 209001, 110001, Scroll, 199992, 199993, 199994, 199995, 199996,
                             199997, 199998, 100001, 600008}) {
        Add<ItemIconView>("item_icon")->RefreshIcon(itemId, 1200);
    }
    // Each flag is tied to a rarity, which spreads the marks over separate icons, and only
    // rarities above 3 are shown for an agent.
    for (int rarity = 1; rarity <= LocalAppConst::MaxRarity; ++rarity) {
        const auto icon = Add<EquipIconView>("equip_icon");
        icon->RefreshIcon(Piece(rarity, rarity), rarity > 3 ? Kaelis : 0, true, rarity == 5);
        icon->RefreshLevelUpIcon(rarity == 1);
        icon->RefreshCheckIcon(rarity == 2);
        icon->SetEquipped(rarity == 3);
    }
    // The first icon has no user record and draws from master data alone; the second has both.
    Add<CharaIconView>("chara_icon")
        ->RefreshIcon(nullptr, MasterUtility::GetVeyra(Pellis), false, false, false, 0, true);
    Add<CharaIconView>("chara_icon")
        ->RefreshIcon(Share(Models::UserVeyra{.VeyraId = Kaelis}), MasterUtility::GetVeyra(Kaelis), false, true, false,
                      1, false);
    RunUntilDone(Add<CharacterTextureView>("character_texture")->LoadCharacter(Kaelis));
    Loop::RunFrames(30);
    Shot("icons");

    CustomDialog<EquipSkillDetailDialogView>::Show(
        Share(EquipSkillDetailDialogParameter{.SkillId = 10010, .UnlockRarity = LocalAppConst::Rarity::Epic}));
    Loop::RunFrames(30);
    EXPECT_EQ(TextOf("skillUnlockConditionText"), "Unlocks at Epic rarity");
    Shot("skill_detail");
}

} // namespace
} // namespace Quor
