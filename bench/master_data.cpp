/*
 * Measures loading a table of 100,000 items from its bytes, and looking up a single item by id in
 * such a table.
 */
#include "masterdata/queries/items.h"
#include "protocol/schema/items.h"
#include "tests/support/master_tables.h"

#include <benchmark/benchmark.h>

namespace Quor {
namespace {

using MasterData::Items;

constexpr int RowCount = 100'000;
/// Shares no factor with the row count, so lookups visit every row and defeat the caches.
constexpr int Stride = 38'197;

std::vector<TestTables::RowCells> ManyItems() {
    std::vector<TestTables::RowCells> rows;
    for (int id = 0; id < RowCount; ++id) {
        rows.push_back({{"Id", id}, {"Name", "item_name_" + std::to_string(id)}, {"Rarity", id % 5}, {"Value1", id}});
    }
    return rows;
}

void MasterTableLoad(benchmark::State& state) {
    const Bytes file = TestTables::File<Items>(ManyItems());
    for (auto _ : state) {
        // Add takes the bytes by move, so each round needs a fresh copy, and the clock stands
        // still while it is made.
        state.PauseTiming();
        Bytes copy = file;
        state.ResumeTiming();
        MasterData::TableSet().Add(TestTables::LayoutOf<Items>(), std::move(copy));
    }
}
BENCHMARK(MasterTableLoad)->Unit(benchmark::kMillisecond);

void MasterLookupById(benchmark::State& state) {
    TestTables::Use<Items>(ManyItems());
    int id = 0;
    for (auto _ : state) {
        // Ids run from 0 to 99,999 and the remainder keeps within them: 38,197, 76,394, then
        // 114,591 becomes 14,591.
        id = (id + Stride) % RowCount;
        benchmark::DoNotOptimize(MasterUtility::GetItem(id).Value1());
    }
}
BENCHMARK(MasterLookupById);

} // namespace
} // namespace Quor
