/*
 * Checks the mapping between JSON trees and records, the text dump of a tree, and a time type tied
 * to a zone. Text is first decoded into a Tree, then copied into a record through the members that
 * RECORD names. A static switch selects strict or lenient reading, so tests that change it must
 * put it back.
 */
#include "purchases/iap/json_utility.h"

#include "base/scope_guard.h"
#include "base/shared_list.h"
#include "framework/utility/dump_log.h"
#include "purchases/iap/unix_time.h"

#include <gtest/gtest.h>

#include <map>

namespace Quor::QuorIAP {
namespace {

using Json::Tree;
using TokyoTime = UnixTime<9 * 60>;

enum class Grade { Plain, Fine };

struct Line {
    int Count = 0;
    RECORD(Count)
};

struct Order {
    NullableText Name;
    int Price = 0;
    bool IsPaid = false;
    std::optional<float> Discount;
    // The type is qualified because the member takes the same name.
    QuorIAP::Grade Grade = Grade::Plain;
    TokyoTime At;
    SharedList<Line> Lines;
    std::map<int, std::string> Notes;
    Shared<Order> Earlier;
    RECORD(Name, Price, IsPaid, Discount, Grade, At, Lines, Notes, Earlier)
};

TEST(JsonUtility, ARecordSurvivesTheRoundTrip) {
    const Tree tree = Tree::Decode(R"({"Name": "box", "Price": 160, "IsPaid": true, "Discount": 0.5, "Grade": 1,
        "At": 86400, "Lines": [{"Count": 2}], "Notes": {"7": "x"}, "Earlier": null})");
    Order order;

    ASSERT_TRUE(JsonUtility::JsonToObject(order, tree));

    // Enums travel as their number, and map keys as text that is turned back into an int.
    EXPECT_EQ(order.Grade, Grade::Fine);
    EXPECT_EQ(order.Lines[0].Count, 2);
    EXPECT_EQ(order.Notes.at(7), "x");
    EXPECT_EQ(JsonUtility::ToJson(order), tree);
    // A list is refused at the top level, although it is written as a member of a record.
    EXPECT_THROW(JsonUtility::ToJson(order.Lines), std::invalid_argument);
    static_assert(JsonUtility::IsPrimitiveType<std::optional<Grade>>() && !JsonUtility::IsPrimitiveType<Order>());
}

TEST(JsonUtility, AStrictReadStopsAtWhatALenientOneSkips) {
    const struct {
        const char* Json;
        bool IsStrictlyRead;
        int LenientPrice;
    } cases[] = {
        {R"({"Name": "a", "Lines": [], "Price": 7.6})", true, 8},
        {R"({"Name": null, "Lines": null})", true, 0},
        {R"({"Name": "a", "Lines": [], "Price": "7"})", false, 0},
        {R"({"Name": "a", "Lines": [], "Price": 5000000000})", false, 0},
        {R"({"Name": "a", "Lines": [3], "Price": 7})", false, 7},
        {R"({"Name": "a", "Lines": [], "Notes": {"x": ""}, "Price": 7})", false, 7},
        {R"({"Lines": [], "Price": 7})", false, 7},
    };
    const ScopeGuard restore([] { JsonUtility::IsIgnoreParameterSuccess = false; });
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.Json);
        Order order;
        JsonUtility::IsIgnoreParameterSuccess = false;
        EXPECT_EQ(JsonUtility::JsonToObject(order, Tree::Decode(expected.Json)), expected.IsStrictlyRead);
        // A failed strict read leaves Price at 0 even where the fault lies in another member and
        // the 7 is readable. A lenient read skips just the faulty part. 7.6 is rounded to 8 in
        // both, and 5000000000 does not fit an int.
        EXPECT_EQ(order.Price, expected.IsStrictlyRead ? expected.LenientPrice : 0);

        JsonUtility::IsIgnoreParameterSuccess = true;
        EXPECT_TRUE(JsonUtility::JsonToObject(order, Tree::Decode(expected.Json)));
        EXPECT_EQ(order.Price, expected.LenientPrice);
    }
}

TEST(JsonUtility, WhatIsNoJsonOrTooDeepDecodesAsNull) {
    // Decoding answers with a null tree here instead of throwing, also for nesting that is too
    // deep.
    for (const std::string& text : {std::string("{"), std::string(100'000, '[') + std::string(100'000, ']')}) {
        EXPECT_TRUE(Tree::Decode(text).IsNull());
    }
}

TEST(JsonUtility, TheDumpIndentsWhatIsNested) {
    DumpLog log;
    JsonUtility::DumpJson(Tree::Decode(R"({"a": [1], "b": null})"), "", log);
    // Each level indents by two more for its markers and again for its elements, so the 1 inside
    // the list stands at six spaces.
    EXPECT_EQ(log.Buffer, "===== START =========================\n"
                          "  key[a] = [] List\n"
                          "    ----- start -------------------------\n"
                          "      0 = [1] Int64\n"
                          "    ----- end -------------------------\n"
                          "  key[b] = [] null\n"
                          "====== END ========================\n");
}

TEST(UnixTime, ItsDatesAreTheClockOfItsZone) {
    // Nine in the morning on January 2 in a zone nine hours ahead is midnight UTC, one day after
    // the epoch: 86,400 seconds. The clock is marked Utc although it shows the zone's time; a
    // Local one is refused.
    const DateTime clock(1970, 1, 2, 9, 0, 0, DateTimeKind::Utc);
    const TokyoTime time(clock);

    EXPECT_EQ(time.Second, 86'400);
    EXPECT_EQ(time.ToDateTime(), clock);
    EXPECT_EQ(time.ToString(), "1970/01/02-09:00:00");
    EXPECT_EQ(time - TokyoTime(400), 86'000);
    EXPECT_LT(TokyoTime(), time);
    EXPECT_THROW(TokyoTime(clock.WithKind(DateTimeKind::Local)), std::invalid_argument);
}

} // namespace
} // namespace Quor::QuorIAP
