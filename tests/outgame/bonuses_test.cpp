/*
 * Opens the dialogs for bonuses and passes with made-up data and checks them by the names and
 * texts of the visible objects. What a dialog reads, such as tables, the account or the clock, is
 * set up before it opens. A dialog that runs as a task is started, worked by taps and then run to
 * its end. The last test needs no dialog and checks a single icon.
 */
#include "app/dialogs/custom_dialog.h"
#include "engine/assets/templates.h"
#include "outgame/bonuses/login/login_bonus_dialog.h"
#include "outgame/bonuses/season_reward_buy_pass_confirm_dialog.h"
#include "outgame/bonuses/time/time_bounus_icon_view.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/models/event.h"
#include "protocol/schema/event_login_bonuses.h"
#include "tests/support/battle_test.h"
#include "widgets/dialogs/common_bonus_dialog.h"

#include <algorithm>

namespace Quor {
namespace {

class BonusDialogs : public BattleTest {
protected:
    // Rows of a list share one name, so the count of a name is the number of rows shown. Hidden
    // objects do not count.
    static int CountVisible(std::string_view name) {
        return static_cast<int>(std::ranges::count_if(Inspection::VisibleObjects(),
                                                      [&](const auto& object) { return object.Target->Name == name; }));
    }
};

TEST_F(BonusDialogs, EachPassHasItsOwnSellingPoints) {
    using Offer = SeasonRewardBuyPassConfirmDialogParameter;
    using enum Offer::PassCategory;
    // Each case holds the pass, its price, the number of selling points expected and the price as
    // shown. A price of 0 reads "Free", not "¥0".
    const std::tuple<Offer::PassCategory, int, int, const char*> cases[] = {{TutorialADSkipPass, 0, 4, "Free"},
                                                                            {Season, 980, 5, "¥980"},
                                                                            {ADSkipPass, 480, 4, "¥480"},
                                                                            {FirstADSkipPass, 160, 6, "¥160"}};
    for (const auto& [category, price, lines, priceText] : cases) {
        const auto offer = Share(Offer{.Price = price, .Category = category, .Banner = "shop_banner_ad_skip_001"});
        const auto opening = CustomDialog<SeasonRewardBuyPassConfirmDialogView>::Open(offer);
        ASSERT_TRUE(RunUntil([&] { return opening.IsDone(); }));
        EXPECT_EQ(CountVisible("messageTextList"), lines);
        // The comparison counts as 1 or 0, so the area must appear once for the season pass and
        // not at all for the others.
        EXPECT_EQ(CountVisible("remainingArea"), category == Season);
        EXPECT_EQ(TextOf("priceText"), priceText);
        for (const auto& object : Inspection::VisibleObjects()) {
            EXPECT_FALSE(object.Text.starts_with("NotCorrectKey")) << object.Text;
        }
        Shot("video_pass");
    }
}

TEST_F(BonusDialogs, ABonusShowsEachKindOfRewardAndSkipsUnknownOnes) {
    const auto bonus = MakeShared<CommonBonusDialogParameter>();
    // Five ids go in and three icons are expected, one of each kind. The other two must be skipped
    // without stopping those after them: 100003 comes behind 7.
    for (const int itemId : {0, 208001, 600001, 7, 100003}) {
        bonus->ItemObjects.push_back(Share(Models::ItemObject{.ItemId = itemId, .ItemCount = 1}));
    }
    // Kept as a task and not awaited, because it ends only after the dialog has been closed below.
    const Task<> showing = CommonBonusDialogView::Show(bonus);
    for (const char* icon : {"equipIconButton", "charaIconButton", "itemIconButton"}) {
        Tap(icon);
        EXPECT_EQ(CountVisible(icon), 1);
        EXPECT_NE(TextOf("tipText"), "") << icon;
    }
    // Neither count can be negative, so a sum of 0 means that both are absent.
    EXPECT_EQ(CountVisible("footerButton") + CountVisible("bannerImage"), 0);
    Tap("closeButton");
    RunUntilDone(showing);
}

TEST_F(BonusDialogs, TheLoginCardReceivesADayThatNoLoginHasPaid) {
    constexpr int Day = 24 * 60 * 60;
    Scenario.Account.LoginBonusDays = 2;
    SignUp();
    // The clock moves on by 86,400 seconds only after the sign-up, so a new day begins without a
    // login that pays it. With two days received, day 3 is the next one.
    Scenario.ClockOffsetSeconds = Day;
    StageScenario();

    const auto card = RunUntilDone(CustomDialog<LoginBonusDialogView>::Open(MakeShared<LoginBonusDialogParameter>()));
    EXPECT_TRUE(Inspection::Find("day3/nextObject"));
    const Task<> receiving = card->OnClickReceiveToUpdateData();
    // The full path picks the close button of the dialog that shows what was received. The task is
    // run to its end only after this tap.
    Tap("mail_detail_get_dialog/popup/dialogRect/footer/closeButton");
    RunUntilDone(receiving);
    // Receiving moves the card on by one: day 3 is stamped and day 4 becomes the next.
    EXPECT_TRUE(Inspection::Find("day3/getStampObject"));
    EXPECT_TRUE(Inspection::Find("day4/nextObject"));
}

TEST_F(BonusDialogs, ALoginCardOfNoEventShowsItsOwnNameWithinItsTerm) {
    // The first card has no term and must be shown. The term of the second, from 1 to 2, is long
    // over, so it must not appear although the user has a day on it.
    TestTables::Use<MasterData::EventLoginBonuses>(
        {{{"Name", "event_login_bonus_name_sunflower"}, {"RewardGroupId", 401}},
         {{"Name", "loginbonus_header_text"}, {"RewardGroupId", 401}, {"StartAt", 1}, {"EndAt", 2}}});
    for (const int cardId : {1, 2}) {
        GetDataStore<UserDataStore>()->UserEventLoginBonus.push_back(
            Share(Models::UserEventLoginBonus{.EventLoginBonusId = cardId, .LoginDays = 1}));
    }
    CustomDialog<LoginBonusDialogView>::Show(MakeShared<LoginBonusDialogParameter>());
    Tap("eventToggle");
    EXPECT_EQ(TextOf("eventTitleText"), TextManager::Get("event_login_bonus_name_sunflower"));
    // A second card on show would make this 2.
    EXPECT_EQ(CountVisible("eventDay1"), 1);
    // LoginDays is 1, so the next day to receive is the second.
    EXPECT_TRUE(Inspection::Find("eventDay2/nextObject"));
    // A card without a term has no time to show.
    EXPECT_FALSE(Inspection::Find("eventTimeObject"));
    Tap("itemIconButton");
    EXPECT_FALSE(TextOf("tipText").empty());
}

TEST_F(BonusDialogs, ALockedSourceOfTheTimeBonusNamesItsGrade) {
    // Provided before Spawn, which looks the template up by its name. It puts an unLockText inside
    // the icon for the view to fill.
    Provide("source.xml", R"(
        <Canvas>
          <Include template="ui/bonuses/kit/RateIcon" color="blue" label="TimeBonusLevel">
            <Text name="unLockText"/>
          </Include>
        </Canvas>)");
    const auto icon = Templates::Spawn("source")->GetComponentInChildren<TimeBounusIconView>();
    icon->SetSkillGradeUnlockText(/*isAvailable=*/false, 3);
    EXPECT_EQ(TextOf("unLockText"), "Unlocks at grade 3");
    // The grade is the same as before, so only the flag differs, and the text left by the first
    // call must be cleared.
    icon->SetSkillGradeUnlockText(/*isAvailable=*/true, 3);
    EXPECT_EQ(TextOf("unLockText"), "");
}

} // namespace
} // namespace Quor
