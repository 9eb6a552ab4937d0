/*
 * Pins down the JSON text exchanged for the models, in both directions, and the date forms
 * accepted in it. Writing is compared character by character, so key order and the difference
 * between null and empty are part of the contract. Reading tolerates unknown keys, but a wrong
 * kind of value or broken text ends in a ParseError.
 */
#include "protocol/models/all.h"
#include "protocol/wire/api_response.h"
#include "protocol/wire/formatter.h"
#include "protocol/wire/wire_time.h"

#include <gtest/gtest.h>

namespace Quor {
namespace {

using namespace Models;

TEST(Formatter, WritesEveryMemberInOrderAndKeepsNullApartFromEmpty) {
    EXPECT_EQ(Json::Serialize(MailObject{}),
              R"({"user_delivery_item_id":0,"mail_id":0,"title":null,"body":null,"items":null,"state":0,)"
              R"("state_changed_at":"0001-01-01T00:00:00"})");
    EXPECT_EQ(Json::Serialize(PurchaseItemRequest{.Receipt = "", .CurrencyPrice = 0.0f}),
              R"({"shop_pack_id":0,"count":0,"receipt":"","signature":null,"currency":null,"currency_price":0,)"
              R"("is_skip_ad":null})");
    EXPECT_EQ(Json::Serialize(ConfirmMailRequest{.UserDeliveryItemIds = SharedList<int>::Empty()}),
              R"({"user_delivery_item_ids":[]})");
    EXPECT_EQ(Json::Serialize(Shared<MailObject>()), "null");
    EXPECT_EQ(Json::Serialize(Kestrel::Network::ErrorObject{}), R"({"ResponseCode":0,"message":null,"trace":null})");
}

TEST(Formatter, WritesShortestFloatsAndEscapesControlCharacters) {
    // The shortest digits that read back as the same float, not those of its value as a double.
    EXPECT_EQ(Json::Serialize(0.1f), "0.1");
    EXPECT_EQ(Json::Serialize(NullableText("\"\\\n\x01é")), R"("\"\\\n\u0001é")");
}

TEST(Formatter, DerivesKeysFromMemberNames) {
    const std::vector<std::string> keys{"user_veyra_id_1", "rarity_weight_r1", "s_rank_count", "hp"};
    // A digit is split off after a lowercase letter, as in Id1, but stays with a single capital,
    // as in R1.
    EXPECT_EQ(Json::SnakeCaseKeys("UserVeyraId1, RarityWeightR1, SRankCount, Hp"), keys);
}

TEST(Formatter, ReadsKeysInAnyOrderAndSkipsThoseItDoesNotKnow) {
    const auto mail = Json::Deserialize<MailObject>(R"({
        "state": 1, "extra": {"mail_id": [5, {}]}, "mail_id": 2, "mail_id": 3, "Mail_Id": 4, "mail_i\u0064": 6,
        "title": "\u00e9", "body": "", "items": [{"item_count": 7}, null]})");

    EXPECT_EQ(mail.State, 1);
    // The later of two equal keys wins, so 3 replaces 2. The key in other case, the one spelled
    // with an escape and the one nested in the unknown value are not matched. Escapes in values
    // are decoded, as the title shows.
    EXPECT_EQ(mail.MailId, 3);
    EXPECT_EQ(mail.Title.Text(), "é");
    EXPECT_FALSE(mail.Body.IsNull());
    EXPECT_EQ(mail.Items.at(0)->ItemCount, 7);
    EXPECT_FALSE(mail.Items.at(1));
    // This is 2^53 + 1, which a double cannot hold, so the number must not pass through one.
    EXPECT_EQ(Json::Deserialize<UserItem>(R"({"id":9007199254740993})").Id, 9007199254740993);
}

TEST(Formatter, RefusesWrongKindsAndBrokenText) {
    const std::string cases[] = {
        "",
        "[]",
        "{} {}",
        std::string("{}\0x", 4),
        R"({"mail_id":"1"})",
        R"({"mail_id":null})",
        R"({"mail_id":1.5})",
        R"({"mail_id":2147483648})",
        R"({"title":1})",
        R"({"items":{}})",
        R"({"items":[{"item_id":1})",
        R"({"state_changed_at":null})",
        R"({"extra":)" + std::string(100'000, '[') + std::string(100'000, ']') + "}",
    };
    // The case with a zero byte is given its length, since it would otherwise end as a valid "{}".
    // 2147483648 is one more than an int holds. The deep nesting sits under an unknown key, so
    // skipped values are limited in depth too.
    for (const std::string& text : cases) {
        EXPECT_THROW(Json::Deserialize<Shared<MailObject>>(text), Json::ParseError) << text.substr(0, 40);
    }
}

TEST(WireTime, ReadsEachForm) {
    const std::pair<const char*, const char*> cases[] = {
        {"2024", "2024-01-01T00:00:00"},
        {"2024-05", "2024-05-01T00:00:00"},
        {"2024-05-06", "2024-05-06T00:00:00"},
        {"2024-05-06T07:08:09.5", "2024-05-06T07:08:09.5000000"},
        {"2024-05-06T07:08:09.123456789", "2024-05-06T07:08:09.1234567"},
        {"2024-05-06T07:08:09+09", "2024-05-06T07:08:09"},
    };
    // Missing months and days become 1. Digits beyond the seventh are cut, not rounded: .123456789
    // ends in 67, not 68.
    for (const auto& [text, expected] : cases) {
        EXPECT_EQ(Json::ParseWireTime(text).ToIso8601(), expected);
    }

    for (const char* text : {"2024-05-06T07:08:09+09:30", "2024-05-05T21:38:09Z"}) {
        const DateTime time = Json::ParseWireTime(text);
        EXPECT_EQ(time.Kind(), DateTimeKind::Local);
        EXPECT_EQ(time.ToUniversalTime().ToIso8601(), "2024-05-05T21:38:09Z");
    }
    // The two extremes are kept as they are whatever the zone, since converting them could leave
    // the range of DateTime. One hour past the minimum, +09:00 is applied and refused below.
    for (const std::string zone : {"", "Z", "+09:00", "-08:00"}) {
        EXPECT_EQ(Json::ParseWireTime("0001-01-01T00:00:00" + zone), DateTime::MinValue());
        EXPECT_EQ(Json::ParseWireTime("9999-12-31T23:59:59" + zone), DateTime(9999, 12, 31, 23, 59, 59));
    }
}

TEST(WireTime, RefusesOtherForms) {
    for (const char* text : {"", "2024-5-6", "2024/05/06", "2024-05-06 07:08:09", "2024-05-06T07:08", "2024-13-01",
                             "0001-01-01T01:00:00+09:00"}) {
        EXPECT_THROW(Json::ParseWireTime(text), Json::ParseError) << text;
    }
}

} // namespace
} // namespace Quor
