/*
 * Keeps key and value pairs in a vector, so that walking the map follows insertion. Lookups go
 * through Position, which compares keys one by one, and additions through emplace, which refuses a
 * key it finds. Add and at turn a duplicate or a missing key into an exception.
 */
#pragma once

#include <cstddef>
#include <initializer_list>
#include <stdexcept>
#include <utility>
#include <vector>

namespace Quor {

/// A map that is walked in the order of insertion, for lotteries and lists whose order the player sees.
///
/// Lookup is a linear search, which suits the few dozen entries that these maps hold. As with a vector, adding or
/// erasing invalidates iterators and references.
template <class Key, class Value>
class OrderedMap {
public:
    using key_type = Key;
    using mapped_type = Value;
    using value_type = std::pair<Key, Value>;
    using iterator = typename std::vector<value_type>::iterator;
    using const_iterator = typename std::vector<value_type>::const_iterator;

    OrderedMap() = default;

    // A key listed twice throws, as in Add.
    OrderedMap(std::initializer_list<value_type> entries) {
        for (const auto& [key, value] : entries) {
            Add(key, value);
        }
    }

    iterator begin() { return _entries.begin(); }
    iterator end() { return _entries.end(); }
    const_iterator begin() const { return _entries.begin(); }
    const_iterator end() const { return _entries.end(); }
    std::size_t size() const { return _entries.size(); }
    bool empty() const { return _entries.empty(); }
    void clear() { _entries.clear(); }

    // Position gives the size for a missing key, which makes this end().
    iterator find(const Key& key) { return begin() + Position(key); }
    const_iterator find(const Key& key) const { return begin() + Position(key); }
    bool contains(const Key& key) const { return find(key) != end(); }

    Value& at(const Key& key) { return Existing(find(key))->second; }
    const Value& at(const Key& key) const { return Existing(find(key))->second; }
    // Adds a default value for a missing key, so even a read through it can grow the map and
    // invalidate iterators. Use find or at to look without adding.
    Value& operator[](const Key& key) { return emplace(key, Value{}).first->second; }

    /// Leaves an existing entry as it is.
    std::pair<iterator, bool> emplace(Key key, Value value) {
        if (const auto found = find(key); found != end()) {
            return {found, false};
        }
        _entries.emplace_back(std::move(key), std::move(value));
        // Taken after the insertion, which may have moved the entries to new memory.
        return {end() - 1, true};
    }

    /// Throws `std::invalid_argument` when the key is already there.
    void Add(Key key, Value value) {
        if (!emplace(std::move(key), std::move(value)).second) {
            throw std::invalid_argument("the map already has this key");
        }
    }

    // Closes the gap by shifting the later entries, which keeps their order, and returns the entry
    // that followed. When erasing in a loop, go on from that result.
    iterator erase(const_iterator entry) { return _entries.erase(entry); }

    std::size_t erase(const Key& key) {
        const auto found = find(key);
        if (found == end()) {
            return 0;
        }
        _entries.erase(found);
        return 1;
    }

    std::vector<Key> Keys() const { return Column(&value_type::first); }
    std::vector<Value> Values() const { return Column(&value_type::second); }

    // Order counts: the same entries inserted in another order make an unequal map.
    friend bool operator==(const OrderedMap& left, const OrderedMap& right) { return left._entries == right._entries; }

private:
    // Returns an offset and not an iterator, so that both versions of find can use it. Keys need
    // only ==, neither a hash nor an ordering.
    std::ptrdiff_t Position(const Key& key) const {
        auto entry = begin();
        while (entry != end() && !(entry->first == key)) {
            ++entry;
        }
        return entry - begin();
    }

    // A template so that at gets back the kind of iterator it passed in, constant or not.
    template <class Iterator>
    Iterator Existing(Iterator entry) const {
        if (entry == end()) {
            throw std::out_of_range("the map does not have this key");
        }
        return entry;
    }

    // Copies one half of each pair, keys or values, in insertion order. The result stays valid
    // when the map changes.
    template <class Member>
    std::vector<Member> Column(Member value_type::* member) const {
        std::vector<Member> column;
        column.reserve(size());
        for (const value_type& entry : _entries) {
            column.push_back(entry.*member);
        }
        return column;
    }

    // The keys are not const, because erasing assigns pairs over one another. Code that walks the
    // map must not change a key to one already present: lookup would then find just the first.
    std::vector<value_type> _entries;
};

} // namespace Quor
