/*
 * Covers what comes round with the calendar: monthly terms in the tables, season numbers, login
 * cards, daily gifts and items that expire. The first two tests call the table functions directly,
 * and the others drive an account by moving Now or, through TimeZone, the zone in which local days
 * are reckoned. Several of them make sure that a changed clock or zone does not pay the same day
 * or month twice.
 */
#include "protocol/models/shop.h"
#include "protocol/schema/event_login_bonus_rewards.h"
#include "protocol/schema/event_login_bonuses.h"
#include "protocol/schema/event_managements.h"
#include "protocol/schema/event_quest_levels.h"
#include "protocol/schema/event_quests.h"
#include "protocol/schema/exchange_items.h"
#include "protocol/schema/seasons.h"
#include "protocol/schema/shops.h"
#include "protocol/schema/table_archive.h"
#include "tests/server/server_test.h"

namespace Quor::LocalServer {
namespace {

namespace Master = MasterData;

UnixTime At(int year, int month, int day, int hour = 12, int minute = 0, int second = 0) {
    return ToUnix(DateTime(year, month, day, hour, minute, second, DateTimeKind::Local));
}

TEST(MonthlyTerms, AreServedAsDatesOfTheCurrentMonth) {
    // Day counts from the start of the month and LastDay back from its end. February 2032 has 29
    // days, so LastDay(9) to LastDay(7) becomes the 20th to the 22nd. The plain times 5 and 6 of
    // shop 4 must come through unchanged.
    const Master::TableFiles packed{
        {"shops", TestTables::File<Master::Shops>({
                      {{"Id", 1}, {"StartAt", Terms::Day(1)}, {"EndAt", Terms::LastDay()}},
                      {{"Id", 2}, {"StartAt", Terms::Day(8)}, {"EndAt", Terms::Day(24)}},
                      {{"Id", 3}, {"StartAt", Terms::LastDay(9)}, {"EndAt", Terms::LastDay(7)}},
                      {{"Id", 4}, {"StartAt", 5}, {"EndAt", 6}},
                  })}};
    const Bytes original = Files::ReadBytes(ExecutableFolder() + "/../content/server/master.zip");
    const Bytes archive = Master::ReviseZip(original, Terms::Place(packed, At(2032, 2, 3)), "");

    std::vector<std::pair<UnixTime, UnixTime>> terms;
    for (const Master::Shop& shop : Master::ExtractZip(archive, {}).Get<Master::Shops>()) {
        terms.emplace_back(shop.StartAt(), shop.EndAt());
    }
    const auto days = [](int first, int last) {
        return std::pair(At(2032, 2, first, 0), At(2032, 2, last, 23, 59, 59));
    };
    EXPECT_EQ(terms, (std::vector{days(1, 29), days(8, 24), days(20, 22), {5, 6}}));
    // Any day of the month must give the same archive byte for byte, here the 3rd and the 29th.
    EXPECT_EQ(archive, Master::ReviseZip(original, Terms::Place(packed, At(2032, 2, 29)), ""));
}

TEST(MonthlyTerms, NumberTheirSeasons) {
    // A Number of -1 is replaced by one made from the month, 14 for February 2027, while the 7 is
    // kept.
    const Master::TableFiles packed{
        {"seasons", TestTables::File<Master::Seasons>({{{"Id", 1}, {"Number", -1}}, {{"Id", 2}, {"Number", 7}}})}};
    const auto seasons = Master::LoadTables(Terms::Place(packed, At(2027, 2, 3))).Get<Master::Seasons>();
    EXPECT_EQ(seasons.Find(1).Number(), 14);
    EXPECT_EQ(seasons.Find(2).Number(), 7);
}

using Rounds = ServerTest;

TEST_F(Rounds, ANewMonthRestartsOnlyWhatComesRoundAndAClockSetBackRestartsNothing) {
    constexpr int Monthly = 1;
    constexpr int Lasting = 2;
    Use<Master::EventManagements>({{{"StartAt", Terms::Day(1)}, {"EndAt", Terms::LastDay()}}});
    // The first card hangs on the monthly event and the second on none, so a new month may restart
    // the first alone. Both have a single day to pay, and the logins during the set-up use it up.
    // After February has paid, going back to 20 January and on to 2 February must not pay again.
    Use<Master::EventLoginBonuses>({{{"RewardGroupId", 1}, {"EventManagementId", 1}}, {{"RewardGroupId", 1}}});
    Use<Master::EventLoginBonusRewards>({{{"GroupId", 1}, {"Days", 1}}});
    const auto cardsPaidAt = [&](UnixTime time) {
        Now = time;
        return Login().ReceiveEventLoginBonusIds.View();
    };
    SignUpAsNewPlayer();
    Post("/user/set_user_tutorial");
    Login();

    EXPECT_EQ(Login().UserEventLoginBonuses.at(Lasting - 1)->LoginDays, 1);
    EXPECT_EQ(cardsPaidAt(At(2031, 1, 31)), std::vector<int>());
    EXPECT_EQ(cardsPaidAt(At(2031, 2, 1)), std::vector{Monthly});
    EXPECT_EQ(cardsPaidAt(At(2031, 1, 20)), std::vector<int>());
    EXPECT_EQ(cardsPaidAt(At(2031, 2, 2)), std::vector<int>());
}

/// Puts the machine into another time zone.
class TimeZone {
public:
    // Changing TZ is not enough by itself, since tzset makes the C library read it again.
    explicit TimeZone(const char* name) {
        setenv("TZ", name, /*overwrite=*/1);
        tzset();
    }
    ~TimeZone() {
        if (_before) {
            setenv("TZ", _before->c_str(), 1);
        } else {
            unsetenv("TZ");
        }
        tzset();
    }

private:
    // Initialised before the constructor's body changes TZ, and held as a copy because setenv may
    // invalidate the pointer from getenv. Nested objects restore the outer zone as they are
    // destroyed.
    std::optional<std::string> _before =
        std::getenv("TZ") ? std::optional<std::string>(std::getenv("TZ")) : std::nullopt;
};

TEST_F(Rounds, AJourneyWestStartsNoMonthAndNoDay) {
    constexpr int Ticket = 98020;
    Use<Master::ExchangeItems>({{{"FromItemId", Ticket}, {"ToItemId", 98001}, {"FromRate", 1}, {"ToRate", 1}}});
    Use<Master::EventQuests>({{{"TimeLimit", 1}}});
    Use<Master::EventQuestLevels>({{{"EventQuestId", 1}, {"ChapterId", 3001}}});
    Scenario.Account.Items = {{.ItemId = Ticket, .ItemCount = 7}};
    // Noon in UTC is 13:00 in Berlin, 07:00 in New York and 02:00 in Honolulu. It is 10 January at
    // every stop, and only the moment at which that day began shifts.
    Now = ToUnix(DateTime(2031, 1, 10, 12, 0, 0, DateTimeKind::Utc));
    const auto tickets = [&] { return FindBy(Stored().Items, &Models::UserItem::ItemId, Ticket)->ItemCount; };
    const auto play = [&] {
        return CodeOf("/battle/start_battle",
                      Models::StartBattleRequest{.ChapterId = 3001, .UserParty = Owned().UserParty});
    };
    const TimeZone berlin("Europe/Berlin");
    SignUp();
    EXPECT_EQ(play(), Code::Success);
    for (const char* zone : {"Europe/London", "America/New_York", "Pacific/Honolulu", "Europe/Berlin"}) {
        const TimeZone there(zone);
        Login();
        EXPECT_EQ(tickets(), 7) << zone;
        EXPECT_EQ(play(), Code::ChapterCannotPlay) << zone;
    }
    Now += 31 * Day;
    Login();
    EXPECT_EQ(tickets(), 0);
}

class DailyGifts : public ServerTest {
protected:
    void Begin() {
        SignUpAsNewPlayer();
        Post("/user/set_user_tutorial");
        EXPECT_EQ(Take(), std::pair(true, true));
    }

    /// Whether there was a login bonus, and a free pack.
    std::pair<bool, bool> Take() {
        constexpr int FreePack = 10101;
        // The question uses up the gifts: a call that returns true has also taken them, so a
        // second call on the same day must return false.
        const bool isPackFree = CodeOf("/shop/purchase_daily_pack",
                                       Models::PurchaseDailyPackRequest{.ShopPackId = FreePack}) == Code::Success;
        return {!Login().ReceiveLoginBonusItems.empty(), isPackFree};
    }
};

TEST_F(DailyGifts, DoNotComeAgainWithAMidnightThatIsMetAgainAndAgainOnTheWayWest) {
    constexpr int MostHoursWest = 12;
    const TimeZone greenwich("UTC0");
    Now = ToUnix(DateTime(2031, 1, 10, 0, 30, 0, DateTimeKind::Utc));
    Begin();
    for (int hours = 1; hours <= MostHoursWest; ++hours) {
        // In a TZ value a positive number lies west of Greenwich. Clock and zone move together: at
        // hours 3 it is 03:30 in UTC but again 00:30 on 10 January locally, so midnight is always
        // half an hour ago.
        const TimeZone there(("WEST" + std::to_string(hours)).c_str());
        Now += Hour;
        EXPECT_EQ(Take(), std::pair(false, false)) << hours;
    }
    Now += Day;
    EXPECT_EQ(Take(), std::pair(true, true));
}

TEST_F(DailyGifts, DoNotComeAgainOnTheDayOfAnUpdate) {
    Begin();
    Account account = Stored();
    account.Date = 0; // Earlier versions stored neither.
    account.DayStart = 0;
    Store(account);
    Now += Hour;
    EXPECT_EQ(Take(), std::pair(false, false));
    Now += Day;
    EXPECT_EQ(Take(), std::pair(true, true));
}

TEST_F(Rounds, WhatExpiresIsExchangedOnceAndTheNextLoginTellsOfIt) {
    constexpr int Gold = 100003;
    constexpr int Ticket = 98020;
    Use<Master::ExchangeItems>(
        {{{"FromItemId", Ticket}, {"ToItemId", Gold}, {"FromRate", 2}, {"ToRate", 30}}, {{"FromItemId", 98001}}});
    Scenario.Account.Items = {{.ItemId = Ticket, .ItemCount = 7}};
    SignUp();
    const auto gold = Me().Gold;
    EXPECT_TRUE(Login().ExchangeFromItems.empty());

    Now = At(2031, 2, 1);
    // The 7 tickets at a rate of 30 for 2 give 7 * 30 / 2 = 105. Exchanging whole pairs alone
    // would give 90, so the odd ticket counts too.
    const auto told = Login();
    EXPECT_EQ(told.ExchangeFromItems.at(0)->ItemCount, 7);
    EXPECT_EQ(told.ExchangeToItems.at(0)->ItemCount, 105);
    EXPECT_EQ(told.User->Gold, gold + 105);
    EXPECT_TRUE(Login().ExchangeFromItems.empty());
}

} // namespace
} // namespace Quor::LocalServer
