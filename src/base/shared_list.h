#pragma once

#include <compare>
#include <cstddef>
#include <initializer_list>
#include <iterator>
#include <memory>
#include <utility>
#include <vector>

namespace Quor {

/// A list of a wire or save record. Copies of the handle share the items, and
/// null differs from empty.
///
/// It starts out null. A null list reads as empty and comes into being with the
/// first write. A bad index throws, and so does a loop whose list shrinks under
/// it.
template <class T>
class SharedList {
public:
    using value_type = T;
    class iterator;
    using const_iterator = iterator;

    SharedList() = default;
    SharedList(std::nullptr_t) {}
    SharedList(std::vector<T> items) : _items(new std::vector<T>(std::move(items))) {}
    SharedList(std::initializer_list<T> items) : SharedList(std::vector<T>(items)) {}

    /// A new list that is empty but not null.
    static SharedList Empty() { return SharedList(std::vector<T>()); }

    /// True unless the list is null.
    explicit operator bool() const { return _items != nullptr; }

    /// Whether both handles name the same list.
    bool operator==(const SharedList&) const = default;

    std::size_t size() const { return View().size(); }
    bool empty() const { return View().empty(); }
    int Count() const { return static_cast<int>(size()); }

    T& at(std::size_t index) const { return (_items ? *_items : NoItems()).at(index); }
    T& operator[](std::size_t index) const { return at(index); }
    T& front() const { return at(0); }
    T& back() const { return at(size() - 1); }

    iterator begin() const { return iterator(*this, 0); }
    iterator end() const { return iterator(*this, static_cast<std::ptrdiff_t>(size())); }

    /// The items, for reading or copying.
    const std::vector<T>& View() const { return _items ? *_items : NoItems(); }

    /// The items, for changing in place.
    std::vector<T>& Items() {
        if (!_items) {
            _items.reset(new std::vector<T>);
        }
        return *_items;
    }

    /// A new list with the same items; never null.
    SharedList Copy() const { return SharedList(View()); }

    void push_back(T item) { Items().push_back(std::move(item)); }

    void Append(const SharedList& others) {
        for (const T& item : others) {
            push_back(item);
        }
    }

    void clear() {
        if (_items) {
            _items->clear();
        }
    }

    template <class Predicate>
    void RemoveIf(Predicate matches) {
        if (_items) {
            std::erase_if(*_items, matches);
        }
    }

    /// The first item that matches, or a default one (null, in a list of
    /// records).
    template <class Predicate>
    T Find(Predicate matches) const {
        for (const T& item : *this) {
            if (matches(item)) {
                return item;
            }
        }
        return T{};
    }

    template <class Predicate>
    bool Any(Predicate matches) const {
        for (const T& item : *this) {
            if (matches(item)) {
                return true;
            }
        }
        return false;
    }

    bool Contains(const T& wanted) const {
        return Any([&](const T& item) { return item == wanted; });
    }

    /// A new list of the items that match.
    template <class Predicate>
    SharedList Where(Predicate matches) const {
        SharedList found = Empty();
        for (const T& item : *this) {
            if (matches(item)) {
                found.push_back(item);
            }
        }
        return found;
    }

private:
    static std::vector<T>& NoItems() {
        static std::vector<T> none;
        return none;
    }

    /// Made with `new`: `std::make_shared` would take every reader of a record noticeably longer to compile.
    std::shared_ptr<std::vector<T>> _items;
};

/// A checked position that keeps its list alive, so that a loop may wait while
/// a store replaces the list.
template <class T>
class SharedList<T>::iterator {
public:
    using iterator_category = std::random_access_iterator_tag;
    using value_type = T;
    using difference_type = std::ptrdiff_t;
    using pointer = T*;
    using reference = T&;

    iterator() = default;
    iterator(SharedList list, difference_type index) : _list(std::move(list)), _index(index) {}

    T& operator[](difference_type offset) const { return _list.at(static_cast<std::size_t>(_index + offset)); }
    T& operator*() const { return (*this)[0]; }
    T* operator->() const { return &**this; }

    iterator& operator+=(difference_type offset) {
        _index += offset;
        return *this;
    }
    iterator& operator-=(difference_type offset) { return *this += -offset; }
    iterator& operator++() { return *this += 1; }
    iterator& operator--() { return *this -= 1; }
    iterator operator++(int) { return std::exchange(*this, *this + 1); }
    iterator operator--(int) { return std::exchange(*this, *this - 1); }

    friend iterator operator+(iterator position, difference_type offset) { return position += offset; }
    friend iterator operator+(difference_type offset, iterator position) { return position += offset; }
    friend iterator operator-(iterator position, difference_type offset) { return position -= offset; }
    difference_type operator-(const iterator& other) const { return _index - other._index; }

    bool operator==(const iterator& other) const { return _index == other._index; }
    std::strong_ordering operator<=>(const iterator& other) const { return _index <=> other._index; }

private:
    SharedList _list;
    difference_type _index = 0;
};

} // namespace Quor
