// Feeds one input to the archive reader and, as a table file, to tables of every column type.
// Seed it with build/<preset>/content/tables and content/server/master.zip.

#include "protocol/schema/characters.h"
#include "protocol/schema/shop_packs.h"
#include "protocol/schema/table_archive.h"
#include "protocol/schema/table_layout.h"
#include "protocol/schema/texts.h"

namespace {

using namespace Quor::MasterData;

/// Reads every column of a row.
class RowProbe : public Row {
public:
    explicit RowProbe(const Row& row) : Row(row) {}

    void ReadAll(const TableLayout& layout) const {
        int index = 0;
        for (const Column& column : layout.Columns) {
            Read(index++, column.Type);
        }
    }

private:
    void Read(int index, ColumnType type) const {
        switch (type) {
        case ColumnType::Int:
            ReadInt(index);
            break;
        case ColumnType::Long:
            ReadLong(index);
            break;
        case ColumnType::Float:
            ReadFloat(index);
            break;
        case ColumnType::String:
            ReadString(index);
            break;
        }
    }
};

template <class TRoot>
void ReadAsTable(std::span<const std::uint8_t> input) {
    const TableLayout& layout = MasterDataConstants::FileNameDictionary()[TRoot::Index];
    TableSet tables;
    try {
        tables.Add(layout, {input.begin(), input.end()});
    } catch (const DamagedDataError&) {
        return;
    }
    const TRoot table = tables.Get<TRoot>();
    for (const auto& row : table) {
        RowProbe(row).ReadAll(layout);
        if (!table.Find(row.Id()).IsValid() || !table.ListByKey(row.Id())) {
            __builtin_trap();
        }
    }
}

void ReadAsArchive(std::span<const std::uint8_t> input) {
    try {
        ExtractZip(input, {});
    } catch (const DamagedDataError&) {
        // Refusing is the right answer to most inputs.
    }
}

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    const std::span input(data, size);
    ReadAsArchive(input);
    ReadAsTable<Characters>(input);
    ReadAsTable<ShopPacks>(input);
    ReadAsTable<Texts>(input);
    return 0;
}
