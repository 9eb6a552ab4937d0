/*
 * Checks the byte layout of saved values, from single numbers to whole records, against streams
 * spelled out in hex. Payload turns typed values into bytes and back, while ObjectGraph reads and
 * writes the untyped objects of the same format and serves for input that no C++ value would
 * produce. Small helpers spell the pieces of a stream, which the tests join between Header and
 * End. A value of another type decodes to nothing, whereas broken bytes throw PayloadError.
 */
#include "persistence/save/payload.h"

#include "base/crypto.h"
#include "persistence/records/local_battle_save_data.h"
#include "persistence/records/local_watched_news_data.h"
#include "persistence/records/small_records.h"
#include "persistence/records/trigger_tips_data.h"

#include <gtest/gtest.h>

#include <array>
#include <bit>

namespace Quor {
namespace {

using ObjectGraph::Array;
using ObjectGraph::Instance;
using ObjectGraph::PayloadError;
using ObjectGraph::Value;

// Takes two digits a byte, so the text needs an even number of them; a lone last digit would
// become a byte of its own.
Bytes FromHex(std::string_view hex) {
    Bytes bytes;
    for (std::size_t index = 0; index < hex.size(); index += 2) {
        bytes.push_back(static_cast<std::uint8_t>(std::stoi(std::string(hex.substr(index, 2)), nullptr, 16)));
    }
    return bytes;
}

const std::string Header = "0001000000ffffffff0100000000000000";
const std::string End = "0b";

/// A text of less than 128 bytes, after its length.
std::string Text(const std::string& text) {
    Bytes bytes(text.begin(), text.end());
    bytes.insert(bytes.begin(), static_cast<std::uint8_t>(text.size()));
    return ToHex(bytes);
}

// Copies the number as it lies in memory, which gives the stream's order on a little-endian
// machine: 5 becomes 05000000.
std::string Int(std::int32_t number) {
    return ToHex(std::bit_cast<std::array<std::uint8_t, sizeof number>>(number));
}

// Takes id 2, which the records of the game's own classes name as their library, so the objects in
// those streams leave 2 out.
const std::string GameLibrary = "0c" + Int(2) + Text("Quor, Version=0.0.0.0, Culture=neutral, PublicKeyToken=null");
const std::string IntList = Text("System.Collections.Generic.List`1[[System.Int32, mscorlib, Version=4.0.0.0, "
                                 "Culture=neutral, PublicKeyToken=b77a5c561934e089]]");
const std::string ListMembers = Int(3) + Text("_items") + Text("_size") + Text("_version");

// Adds the Header but no End, so the records have to bring their own. value() throws when the
// payload holds another type, which fails the test.
template <class T>
T Decoded(const std::string& records) {
    return Payload::Decode<T>(FromHex(Header + records)).value();
}

// Checks both directions. The second comparison decodes the expected bytes and encodes the result
// again, so T needs no equality operator.
template <class T>
void ExpectStoredAs(const T& value, const std::string& records) {
    EXPECT_EQ(ToHex(Payload::Encode(value)), Header + records + End);
    EXPECT_EQ(Payload::Encode(Decoded<T>(records + End)), Payload::Encode(value));
}

// Holds values that are easy to lose: a text of 300 bytes, whose length does not fit in one byte,
// a negative number, a local time, an empty list for WaveRouletteIds and none at all for
// StageRouletteIds.
LocalBattleSaveData BusyRun() {
    LocalBattleSaveData run{.TransactionId = std::string(300, 't'), .PlayerHp = -7, .IsKillHiddenBoss = true};
    run.WaveList = {{.StageNumber = 1, .WaveIds = {5, 6}, .WaveRouletteIds = SharedList<int>::Empty()}};
    run.EnemyDataList = {{.Hp = 3, .GenerationId = 9}};
    run.QuestEnterDateTime = DateTime(2031, 5, 6, 7, 8, 9, DateTimeKind::Local);
    return run;
}

TEST(Payload, HasThePublishedLayout) {
    ExpectStoredAs(-5, "04" + Int(1) + Text("System.Int32") + Int(1) + Text("m_value") + "0008" + Int(-5));
    ExpectStoredAs(true, "04" + Int(1) + Text("System.Boolean") + Int(1) + Text("m_value") + "000101");
    ExpectStoredAs(std::string("ab"), "06" + Int(1) + Text("ab"));
    // The date is stored twice: as plain ticks, 255 or ff, and as ticks with the kind in the two
    // highest bits. Utc sets the lower of these, so the last byte, which is the highest, is 40.
    ExpectStoredAs(DateTime(255, DateTimeKind::Utc), "04" + Int(1) + Text("System.DateTime") + Int(2) + Text("ticks") +
                                                         Text("dateData") + "00000910" + "ff00000000000000" +
                                                         "ff00000000000040");

    // The list refers to its array by id 2 and then gives its size and version, both 2 here. The
    // array follows as a record of its own under that id.
    const std::string list = "04" + Int(1) + IntList + ListMembers + "070000080808" + "09" + Int(2) + Int(2) + Int(2);
    ExpectStoredAs(std::vector{7, -1}, list + "0f" + Int(2) + Int(2) + "08" + Int(7) + Int(-1));

    const std::string states = Text("Quor.LocalGameConstants.CoinDisplayStates");
    const std::string record =
        "05" + Int(1) + Text("LocalSettingData") + Int(1) + Text("CoinDisplayStates") + "04" + states + Int(2) + Int(2);
    // The enum is written inside its owner, without a reference to it, and takes a negative id.
    const std::string all = "05" + Int(-3) + states + Int(1) + Text("value__") + "0008" + Int(2) + Int(1);
    ExpectStoredAs(LocalSettingData(), GameLibrary + record + all);
}

TEST(Payload, ReadsSpareRoomSharedObjectsAndRepeatedClasses) {
    // The three members refer to objects 3, 4 and 5, which come later in the stream, so a
    // reference cannot be resolved at the moment it is met.
    const std::string record = "05" + Int(1) + Text("LocalBattleSaveData") + Int(3) + Text("Player1stSkillList") +
                               Text("Player2ndSkillList") + Text("EnemyDataList") + "020202" + Int(2) + "09" + Int(3) +
                               "09" + Int(4) + "09" + Int(5);
    const std::string first = "04" + Int(3) + IntList + ListMembers + "070000080808" + "09" + Int(6) + Int(1) + Int(9);
    // Object 4 borrows the class description of object 3 instead of repeating it, and shares array
    // 6 with it.
    const std::string second = "01" + Int(4) + Int(3) + "09" + Int(6) + Int(0) + Int(0);
    const std::string enemies = "04" + Int(5) + Text("List") + ListMembers + "040000" + Text("LocalEnemyData[]") +
                                Int(2) + "0808" + "09" + Int(7) + Int(1) + Int(1);
    // The array has two places but the lists have sizes 1 and 0, so the first yields only 41 and
    // the second nothing.
    const std::string numbers = "0f" + Int(6) + Int(2) + "08" + Int(41) + Int(0);
    // One reference and a run of three nulls fill the four places; the list's size of 1 keeps the
    // nulls out of the result.
    const std::string oneOfFour =
        "07" + Int(7) + "00" + Int(1) + Int(4) + "04" + Text("LocalEnemyData") + Int(2) + "09" + Int(8) + "0d03";
    const std::string enemy = "05" + Int(8) + Text("LocalEnemyData") + Int(1) + Text("Hp") + "0008" + Int(2) + Int(30);

    const auto run = Decoded<LocalBattleSaveData>(GameLibrary + record + first + second + enemies + numbers +
                                                  oneOfFour + enemy + End);
    EXPECT_EQ(run.Player1stSkillList, std::vector{41});
    EXPECT_TRUE(run.Player2ndSkillList.empty());
    ASSERT_EQ(run.EnemyDataList.size(), 1u);
    EXPECT_EQ(run.EnemyDataList[0].Hp, 30);
}

/// What an earlier version wrote, after it has been read, saved and read again.
template <class T>
T CarriedOver(const std::string& records) {
    // Where the older records name a library, it is id 2, so that record goes in front. They carry
    // their own end mark.
    return Payload::Decode<T>(Payload::Encode(Decoded<T>("0c" + Int(2) + Text("Quor") + records))).value();
}

TEST(Payload, ReadsWhatEarlierVersionsWrote) {
    EXPECT_EQ(CarriedOver<int>("050100000003696e74010000000576616c7565000802000000050000000b"), 5);
    EXPECT_TRUE(CarriedOver<bool>("050100000004626f6f6c010000000576616c7565000102000000010b"));
    EXPECT_EQ(CarriedOver<DateTime>("0501000000084461746554696d65010000000576616c7565000d0200000000009b66c02add080b"),
              DateTime(2025, 1, 2, 0, 0, 0));
    // Here the numbers are a bare array, without the list object that Encode puts around it.
    EXPECT_EQ(CarriedOver<std::vector<int>>("0f01000000020000000807000000ffffffff0b"), (std::vector{7, -1}));

    const auto settings = CarriedOver<LocalSettingData>(
        "0501000000104c6f63616c53657474696e67446174610100000011436f696e446973706c6179537461746573020200000005"
        "03000000244c6f63616c47616d65436f6e7374616e74732b436f696e446973706c6179537461746573010000000576616c75"
        "65000802000000020000000b");
    EXPECT_EQ(settings.CoinDisplayStates, LocalGameConstants::CoinDisplayStates::Half);

    const auto visitors = CarriedOver<LocalBattleNpcSaveData>(
        "0501000000164c6f63616c426174746c654e7063536176654461746101000000084e70634461746173020200000009030000"
        "001003000000010000000504000000104c6f63616c4e7063536176654461746104000000054e706349640a41707065617254"
        "7970650656616c756573084c65617665466c67000202000801020000000300000005050000000d4e70634170706561725479"
        "7065010000000576616c7565000802000000010000000906000000000f060000000100000008080000000b");
    EXPECT_TRUE(visitors.ExistValue(3, NpcAppearType::Stage, 8));

    const auto tips = CarriedOver<TriggerTipsDialogData>(
        "05010000001554726967676572546970734469616c6f6744617461010000000f547269676765725469707344617461020200"
        "0000090300000010030000000100000005040000000f547269676765725469707344617461030000000249640e416c726561"
        "6479536574466c61670f416c726561647952656164466c6167000000080101020000000400000000010b");
    EXPECT_TRUE(tips.TriggerTipsData.at(4).AlreadyReadFlag);

    const auto news = CarriedOver<LocalWatchedNewsData>(
        "0501000000144c6f63616c576174636865644e65777344617461020000000f5f776174636865644e6577734964730f5f6375"
        "7272656e744e657773496473020202000000090300000009040000000f0300000000000000080f0400000001000000080c00"
        "00000b");
    EXPECT_FALSE(news.IsWatchedAllNews());
}

TEST(Payload, KeepsValuesAndTellsNullFromEmpty) {
    const auto run = Payload::Decode<LocalBattleSaveData>(Payload::Encode(BusyRun())).value();
    EXPECT_EQ(Payload::Encode(run), Payload::Encode(BusyRun()));
    EXPECT_EQ(run.TransactionId.size(), 300u);
    EXPECT_EQ(run.EnemyDataList.at(0).GenerationId, 9);
    EXPECT_EQ(run.QuestEnterDateTime.Kind(), DateTimeKind::Local);
    EXPECT_EQ(run.WaveList.at(0).WaveIds.View(), (std::vector{5, 6}));
    EXPECT_TRUE(run.WaveList.at(0).WaveRouletteIds);
    // A list that was never set must come back unset, not as an empty one like WaveRouletteIds.
    EXPECT_FALSE(run.WaveList.at(0).StageRouletteIds);
    EXPECT_TRUE(Payload::Decode<LocalBattleSaveData>(Payload::Encode(LocalBattleSaveData()))->TransactionId.IsNull());

    // Built by hand, as the C++ member is a container and cannot itself be null. A member without
    // a value then has to give an empty container, not an error.
    const auto offers = ObjectGraph::Write({Instance{"LocalOfferData", {"NewsOffewallIdList"}, {Value()}}});
    EXPECT_TRUE(Payload::Decode<LocalOfferData>(offers)->NewsOffewallIdList.empty());
    const auto tips = ObjectGraph::Write({Instance{"TriggerTipsDialogData", {"TriggerTipsData"}, {Value()}}});
    EXPECT_TRUE(Payload::Decode<TriggerTipsDialogData>(tips)->TriggerTipsData.empty());
}

TEST(Payload, AnotherTypeIsAbsentAndAMissingMemberKeepsItsDefault) {
    EXPECT_FALSE(Payload::Decode<int>(Payload::Encode(LocalSettingData())));
    // A fitting number is not enough: a plain int is not taken for an enum.
    EXPECT_FALSE(Payload::Decode<NpcAppearType>(Payload::Encode(1)));
    EXPECT_FALSE(Payload::Decode<std::string>(Payload::Encode(std::vector{1})));

    // The unknown member Retired is passed over, and CoinDisplayStates, which is not there, stays
    // at All.
    const auto older = ObjectGraph::Write({Instance{"LocalSettingData", {"Retired"}, {Value{1}}}});
    EXPECT_EQ(Payload::Decode<LocalSettingData>(older)->CoinDisplayStates, LocalGameConstants::CoinDisplayStates::All);
}

TEST(Payload, RefusesEveryCut) {
    const Bytes whole = Payload::Encode(BusyRun());
    // Goes from no bytes at all to one byte short of the whole, so even a stream that lacks just
    // its end mark is refused.
    for (std::size_t size = 0; size < whole.size(); ++size) {
        EXPECT_THROW(ObjectGraph::Read(ByteView(whole).first(size)), PayloadError) << size;
    }
}

TEST(Payload, RefusesForgeries) {
    // The huge lengths are 2147483647, the largest an int holds, while only a few bytes follow. A
    // reader that set memory aside on the strength of such a length could exhaust it.
    const std::pair<const char*, const char*> cases[] = {
        {"a huge array", "0f01000000ffffff7f080b"},
        {"a huge text", "0601000000ffffffff070b"},
        {"an array that holds itself", "10010000000100000009010000000b"},
        {"a huge run of nulls", "1001000000ffffff7f0effffff7f0b"},
        {"a run of nulls beyond its array", "1001000000010000000d020b"},
        {"a missing object", "10010000000100000009020000000b"},
        {"a missing class", "0101000000070000000b"},
        {"an unknown record", "15010000000b"},
    };
    for (const auto& [name, records] : cases) {
        EXPECT_THROW(ObjectGraph::Read(FromHex(Header + records)), PayloadError) << name;
    }

    // One hundred arrays around an empty one. Such depth is refused because a reader that recurses
    // into each level could run out of stack.
    Value deep{Array()};
    for (int level = 0; level < 100; ++level) {
        deep = {Array{.Elements = {deep}}};
    }
    EXPECT_THROW(ObjectGraph::Read(ObjectGraph::Write(deep)), PayloadError);

    // Each of the 29 arrays holds the next one twice, so under 600 bytes would unfold into 2 to
    // the power of 29, over 500 million, references to the last text.
    std::string doubling;
    for (int id = 1; id < 30; ++id) {
        doubling += "10" + Int(id) + Int(2) + "09" + Int(id + 1) + "09" + Int(id + 1);
    }
    EXPECT_THROW(ObjectGraph::Read(FromHex(Header + doubling + "06" + Int(30) + Text("") + End)), PayloadError);

    // The list claims a size of 1 while its array has length 0; taking the size at its word would
    // read past the array.
    const std::string longerThanItsArray = "04" + Int(1) + IntList + ListMembers + "070000080808" + "09" + Int(2) +
                                           Int(1) + Int(1) + "0f" + Int(2) + Int(0) + "08" + End;
    EXPECT_THROW(Decoded<std::vector<int>>(longerThanItsArray), PayloadError);

    // All 64 bits are set, so the ticks lie beyond the last date that a DateTime can hold.
    const auto farFuture =
        ObjectGraph::Write({Instance{"LocalLoginData", {"SaveDay"}, {{ObjectGraph::PackedDate{~0ull}}}}});
    EXPECT_THROW(Payload::Decode<LocalLoginData>(farFuture), PayloadError);
}

} // namespace
} // namespace Quor
