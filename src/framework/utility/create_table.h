#pragma once

#include <algorithm>
#include <functional>
#include <vector>

/// Dense tables from sparse rows: position `getIndex(row)` holds the row's value, and so do the gaps after it.
namespace Quor::Utility {

/// The gap before the first row holds `initialValue`. `toResult` takes a row, and the previous value too if it likes.
template <class Result, class Source, class GetIndex, class ToResult>
std::vector<Result> CreateTable(Result initialValue, std::vector<Source> sources, GetIndex getIndex,
                                ToResult toResult) {
    std::ranges::stable_sort(sources, {}, getIndex);
    std::vector<Result> table;
    Result value = std::move(initialValue);
    for (const Source& source : sources) {
        while (std::ssize(table) < std::invoke(getIndex, source)) {
            table.push_back(value);
        }
        if constexpr (std::is_invocable_v<ToResult, const Source&, const Result&>) {
            value = toResult(source, value);
        } else {
            value = std::invoke(toResult, source);
        }
        table.push_back(value);
    }
    return table;
}

/// The gap before the first row holds that row's value.
template <class Source, class GetIndex, class ToResult>
auto CreateTable(const std::vector<Source>& sources, GetIndex getIndex, ToResult toResult) {
    using Result = std::remove_cvref_t<std::invoke_result_t<ToResult, const Source&>>;
    if (sources.empty()) {
        return std::vector<Result>();
    }
    const Source& first = *std::ranges::min_element(sources, {}, getIndex);
    return CreateTable<Result>(std::invoke(toResult, first), sources, getIndex, toResult);
}

} // namespace Quor::Utility
