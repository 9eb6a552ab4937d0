/*
 * Checks how master tables are loaded, searched and rejected, from single files built in memory up
 * to the packed folder and zip. Bytes enter a TableSet, which hands out typed tables, and these
 * hand out rows. Lookups depend on rows sorted by id, so loading refuses any other order. Damage
 * is reported as DamagedDataError while loading, not when a row is read.
 */
#include "base/files.h"
#include "protocol/schema/characters.h"
#include "protocol/schema/items.h"
#include "protocol/schema/local_texts.h"
#include "protocol/schema/shops.h"
#include "protocol/schema/table_archive.h"
#include "protocol/schema/texts.h"
#include "tests/support/master_tables.h"

#include <gmock/gmock.h>

namespace Quor::MasterData {
namespace {

using namespace TestTables;

template <class TRoot>
TRoot Load(Bytes file) {
    // The set dies on return, so the table handed out has to keep the file's bytes alive by
    // itself.
    TableSet tables;
    tables.Add(LayoutOf<TRoot>(), std::move(file));
    return tables.Get<TRoot>();
}

Bytes PackedZip() {
    return Files::ReadBytes(Content::Root() + "/server/master.zip");
}

/// Overwrites the size that both of the zip's headers record for an entry.
Bytes WithClaimedSize(Bytes zip, std::string_view entry, std::uint32_t size) {
    constexpr std::size_t SizeBeforeLocalName = 8;
    constexpr std::size_t SizeBeforeCentralName = 22;
    // The first match is taken as the name in the local header and the last as the one in the
    // central directory, which ends the archive. The size is copied in the machine's byte order,
    // which has to be little-endian as in a zip. If the name is absent, at() throws.
    std::memcpy(&zip.at(AsText(zip).find(entry) - SizeBeforeLocalName), &size, sizeof(size));
    std::memcpy(&zip.at(AsText(zip).rfind(entry) - SizeBeforeCentralName), &size, sizeof(size));
    return zip;
}

TEST(MasterTable, RowsOutliveTheirTableAndTellAbsentFromEmpty) {
    // Needs more than 32 bits, so a value cut to an int would show.
    constexpr std::int64_t FarFuture = 1LL << 40;
    const Shop shop = Load<Shops>(File<Shops>({{{"Id", 7}, {"Name", ""}, {"EndAt", FarFuture}}})).Find(7);

    EXPECT_EQ(shop.EndAt(), FarFuture);
    EXPECT_EQ(shop.StartAt(), 0);
    EXPECT_EQ(shop.GetNameBytes(), "");
    EXPECT_EQ(shop.GetTargetValueBytes(), std::nullopt);
    EXPECT_FALSE(Shop().IsValid());
    EXPECT_EQ(Shop().Id(), 0);
    EXPECT_EQ(Shop().Name(), "");
}

TEST(MasterTable, FindsRowsById) {
    std::vector<RowCells> rows;
    for (const int id : {-5, 3, 3, 3, 7}) {
        // Value1 is the row's index, which tells the three rows with id 3 apart. Find returns the
        // first of them, row 1; ListByKey returns row 2, the middle of rows 0 to 4, where a
        // halving search lands first.
        rows.push_back({{"Id", id}, {"Value1", std::ssize(rows)}});
    }
    const Items items = Load<Items>(File<Items>(rows));

    EXPECT_EQ(items.Find(3).Value1(), 1);
    EXPECT_EQ(items.ListByKey(3)->Value1(), 2);
    for (const int id : {-6, -5, 0, 4, 7, 8}) {
        const bool exists = id == -5 || id == 7;
        EXPECT_EQ(items.Find(id).IsValid(), exists) << id;
        EXPECT_EQ(items.ListByKey(id).has_value(), exists) << id;
    }
    EXPECT_THROW(items.List(5), std::out_of_range);
}

TEST(MasterTable, NoListIsTheSameAsAnEmptyOne) {
    flatbuffers::FlatBufferBuilder builder;
    builder.Finish(flatbuffers::Offset<void>(builder.EndTable(builder.StartTable())));
    const Bytes withoutList(builder.GetBufferPointer(), builder.GetBufferPointer() + builder.GetSize());

    for (const Bytes& file : {withoutList, File<Items>({})}) {
        const Items items = Load<Items>(file);
        EXPECT_TRUE(items.ToList().empty());
        // An index into an empty table gives an invalid row, whereas one past the end of a filled
        // table throws.
        EXPECT_FALSE(items.List(0).IsValid());
        EXPECT_FALSE(items.Find(0).IsValid());
    }
}

TEST(MasterTable, RefusesDamagedFiles) {
    // Seven characters and the terminator fill eight bytes, so the text needs no padding that
    // could be cut unnoticed.
    const Bytes good = File<Items>({{{"Id", 1}, {"Name", "seven.."}}});
    for (std::size_t size = 0; size < good.size(); ++size) {
        EXPECT_THROW(Load<Items>({good.begin(), good.begin() + size}), DamagedDataError) << size;
    }
    EXPECT_THROW(Load<Items>(File<Items>({{{"Id", 2}}, {{"Id", 1}}})), DamagedDataError);
    // Where a shop has a number, an item has the offset of a text.
    EXPECT_THROW(Load<Items>(File<Shops>({{{"Id", 1}, {"BannerId", 1'000'000}}})), DamagedDataError);
}

TEST(MasterTable, ReadsWhatFlatcMakesOfTheSchema) {
    const TableSet packed = TableSet::ReadFolder(Content::Root() + "/tables");

    EXPECT_EQ(MasterDataConstants::FileNameDictionary().size(), 99);
    EXPECT_EQ(MasterDataConstants::FileNameDictionary()[83].FileName, "veyra_grades");
    EXPECT_EQ(MasterDataConstants::FileNameDictionary()[86].FileName, "text_growths");
    EXPECT_EQ(packed.Get<Items>().Find(100003).Name(), "item_name_free_gold");
    const Character enemy = packed.Get<Characters>().First([](const Character& row) { return row.SpawnTime() != 0; });
    // The bounds catch a number read as the wrong type: the bits of a small integer taken as a
    // float come out near zero.
    EXPECT_THAT(enemy.SpawnTime(), testing::AllOf(testing::Gt(0.01F), testing::Lt(10.0F)));
}

TEST(MasterArchive, PassesOverLocalTables) {
    const std::vector<std::string> localMasters = {"texts"};
    const TableSet tables = ExtractZip(PackedZip(), localMasters);

    EXPECT_TRUE(tables.Has<Items>());
    EXPECT_FALSE(tables.Has<Texts>());
    EXPECT_THROW(tables.Get<LocalTexts>(), std::logic_error);
}

TEST(MasterArchive, RefusesDamagedArchives) {
    constexpr std::string_view Entry = "game_constants";
    const Bytes good = PackedZip();
    Bytes corrupt = good;
    // Flips one bit beyond the name of 14 characters, leaving the headers' sizes alone.
    corrupt.at(AsText(good).find(Entry) + 100) ^= 1;

    // A claimed size is refused when it is over the limit, but also when it is within it and
    // differs from what the entry unpacks to.
    const std::map<std::string, Bytes> archives = {
        {"empty", {}},
        {"not a zip", ToBytes("<html>502 Bad Gateway</html>")},
        {"truncated", {good.begin(), good.begin() + good.size() / 2}},
        {"corrupt", corrupt},
        {"claims too little", WithClaimedSize(good, Entry, 16)},
        {"claims too much", WithClaimedSize(good, Entry, MaxExtractedBytes / 2)},
        {"claims beyond the limit", WithClaimedSize(good, Entry, MaxExtractedBytes + 1)},
    };
    for (const auto& [fault, archive] : archives) {
        EXPECT_THROW(ExtractZip(archive, {}), DamagedDataError) << fault;
    }
}

} // namespace
} // namespace Quor::MasterData
