#pragma once

#include "protocol/schema/row.h"

#include <array>
#include <iterator>

namespace Quor::MasterData {

/// The root of a master table: its rows in ascending id order. A cheap value; a default one has no rows.
template <class TRow>
class Table {
public:
    /// Yields rows by value.
    class Iterator {
    public:
        using iterator_category = std::input_iterator_tag;
        using value_type = TRow;
        using reference = TRow;
        using pointer = void;
        using difference_type = int;

        Iterator() = default;
        Iterator(const Table* table, int index) : _table(table), _index(index) {}

        TRow operator*() const { return _table->List(_index); }
        Iterator& operator++() {
            ++_index;
            return *this;
        }
        Iterator operator++(int) { return Iterator(_table, _index++); }
        bool operator==(const Iterator&) const = default;

    private:
        const Table* _table = nullptr;
        int _index = 0;
    };

    Table() = default;
    explicit Table(std::shared_ptr<const TableBuffer> buffer) : _buffer(std::move(buffer)) {}

    bool IsValid() const { return _buffer != nullptr; }
    int ListLength() const { return _buffer ? _buffer->RowCount() : 0; }
    Iterator begin() const { return Iterator(this, 0); }
    Iterator end() const { return Iterator(this, ListLength()); }

    /// The empty row when the table has none; otherwise a bad index throws.
    TRow List(int index) const { return ListLength() > 0 ? TRow(_buffer, _buffer->RowAt(index)) : TRow(); }

    /// The first row with this id, or the empty row. A binary search.
    TRow Find(int id) const { return _buffer ? TRow(_buffer, _buffer->FindRow(id)) : TRow(); }

    /// Like `Find`, but of several rows with one id it takes the one that the halving meets first.
    std::optional<TRow> ListByKey(int key) const {
        int start = 0;
        int span = ListLength();
        while (span != 0) {
            const int middle = span / 2;
            const TRow row = List(start + middle);
            if (row.Id() == key) {
                return row;
            }
            if (row.Id() > key) {
                span = middle;
            } else {
                start += middle + 1;
                span -= middle + 1;
            }
        }
        return std::nullopt;
    }

    /// The first row that passes the test, or the empty row.
    template <class Test>
    TRow First(Test test) const {
        for (const TRow& row : *this) {
            if (test(row)) {
                return row;
            }
        }
        return TRow();
    }

    /// `items.First(&Item::Category, 2)`
    template <class Value, class Wanted>
    TRow First(Value (TRow::*column)() const, const Wanted& wanted) const {
        return First([&](const TRow& row) { return (row.*column)() == wanted; });
    }

    template <class Test>
    std::vector<TRow> Where(Test test) const {
        std::vector<TRow> rows;
        for (const TRow& row : *this) {
            if (test(row)) {
                rows.push_back(row);
            }
        }
        return rows;
    }

    /// `stages.Where(&Stage::ChapterId, 101)`
    template <class Value, class Wanted>
    std::vector<TRow> Where(Value (TRow::*column)() const, const Wanted& wanted) const {
        return Where([&](const TRow& row) { return (row.*column)() == wanted; });
    }

    std::vector<TRow> ToList() const { return std::vector<TRow>(begin(), end()); }

private:
    std::shared_ptr<const TableBuffer> _buffer;
};

} // namespace Quor::MasterData
