#include "persistence/save/payload.h"

#include "base/crypto.h"
#include "persistence/records/local_battle_save_data.h"
#include "persistence/records/small_records.h"

#include <gtest/gtest.h>

namespace Quor {
namespace {

using ObjectGraph::Array;
using ObjectGraph::Instance;
using ObjectGraph::PayloadError;
using ObjectGraph::Value;

Bytes FromHex(std::string_view hex) {
    Bytes bytes;
    for (std::size_t index = 0; index < hex.size(); index += 2) {
        bytes.push_back(static_cast<std::uint8_t>(std::stoi(std::string(hex.substr(index, 2)), nullptr, 16)));
    }
    return bytes;
}

const std::string Header = "0001000000ffffffff0100000000000000";

LocalBattleSaveData BusyRun() {
    LocalBattleSaveData run{.TransactionId = std::string(300, 't'), .PlayerHp = -7, .IsKillHiddenBoss = true};
    run.WaveList = {{.StageNumber = 1, .WaveIds = {5, 6}, .WaveRouletteIds = SharedList<int>::Empty()}};
    run.EnemyDataList = {{.Hp = 3, .GenerationId = 9}};
    run.QuestEnterDateTime = DateTime(2031, 5, 6, 7, 8, 9, DateTimeKind::Local);
    return run;
}

TEST(Payload, HasThePublishedLayout) {
    const std::string library = "0c020000000451756f72";
    const std::string array = "0f01000000020000000807000000ffffffff";
    EXPECT_EQ(ToHex(Payload::Encode(std::vector{7, -1})), Header + library + array + "0b");

    const std::string boxedInt = "050100000003696e74010000000576616c756500080200000005000000";
    EXPECT_EQ(ToHex(Payload::Encode(5)), Header + library + boxedInt + "0b");
}

TEST(Payload, KeepsValuesAndTellsNullFromEmpty) {
    const auto run = Payload::Decode<LocalBattleSaveData>(Payload::Encode(BusyRun())).value();
    EXPECT_EQ(Payload::Encode(run), Payload::Encode(BusyRun()));
    EXPECT_EQ(run.TransactionId.size(), 300u);
    EXPECT_EQ(run.EnemyDataList.at(0).GenerationId, 9);
    EXPECT_EQ(run.QuestEnterDateTime.Kind(), DateTimeKind::Local);
    EXPECT_EQ(run.WaveList.at(0).WaveIds.View(), (std::vector{5, 6}));
    EXPECT_TRUE(run.WaveList.at(0).WaveRouletteIds);
    EXPECT_FALSE(run.WaveList.at(0).StageRouletteIds);
    EXPECT_TRUE(Payload::Decode<LocalBattleSaveData>(Payload::Encode(LocalBattleSaveData()))->TransactionId.IsNull());
}

TEST(Payload, AnotherTypeIsAbsentAndAMissingMemberKeepsItsDefault) {
    EXPECT_FALSE(Payload::Decode<int>(Payload::Encode(LocalSettingData())));
    EXPECT_FALSE(Payload::Decode<NpcAppearType>(Payload::Encode(1)));
    EXPECT_FALSE(Payload::Decode<std::string>(Payload::Encode(std::vector{1})));

    const auto older = ObjectGraph::Write({Instance{"LocalSettingData", {"Retired"}, {Value{1}}}});
    EXPECT_EQ(Payload::Decode<LocalSettingData>(older)->CoinDisplayStates, LocalGameConstants::CoinDisplayStates::All);
}

TEST(Payload, RefusesEveryCut) {
    const Bytes whole = Payload::Encode(BusyRun());
    for (std::size_t size = 0; size < whole.size(); ++size) {
        EXPECT_THROW(ObjectGraph::Read(ByteView(whole).first(size)), PayloadError) << size;
    }
}

TEST(Payload, RefusesForgeries) {
    const std::pair<const char*, const char*> cases[] = {
        {"a huge array", "0f01000000ffffff7f080b"},
        {"a huge text", "0601000000ffffffff070b"},
        {"an array that holds itself", "10010000000100000009010000000b"},
        {"two references to one array", "100100000002000000090200000009020000000f0200000000000000080b"},
        {"an unknown record", "07010000000b"},
    };
    for (const auto& [name, records] : cases) {
        EXPECT_THROW(ObjectGraph::Read(FromHex(Header + records)), PayloadError) << name;
    }

    Value deep{Array()};
    for (int level = 0; level < 100; ++level) {
        deep = {Array{deep}};
    }
    EXPECT_THROW(ObjectGraph::Read(ObjectGraph::Write(deep)), PayloadError);

    const auto farFuture =
        ObjectGraph::Write({Instance{"LocalLoginData", {"SaveDay"}, {{ObjectGraph::PackedDate{~0ull}}}}});
    EXPECT_THROW(Payload::Decode<LocalLoginData>(farFuture), PayloadError);
}

} // namespace
} // namespace Quor
