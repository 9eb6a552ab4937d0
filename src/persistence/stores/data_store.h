#pragma once

#include "base/shared.h"
#include "base/shared_list.h"
#include "engine/scene/object.h"
#include "protocol/models/fwd.h"

#include <typeindex>

namespace Quor {

namespace Models = Server::Models;

/// A list of the server's records. Stores and their readers share both the list and the records.
template <class T>
using RecordList = SharedList<Shared<T>>;

/// Converts to a new list of any type that is empty rather than null.
struct EmptyListTag {
    template <class T>
    operator SharedList<T>() const {
        return SharedList<T>::Empty();
    }
};
constexpr EmptyListTag EmptyList;

/// Keeps, in memory, one piece of what the server last said. Get a store with `GetDataStore`.
class DataStoreBase : public Object {
public:
    /// Runs once, before anybody sees the store.
    virtual void Initialize() { IsInitialized = true; }

    bool IsInitialized = false;

protected:
    /// Throws `std::invalid_argument` for a null record or list.
    template <class T>
    static const T& Required(const T& argument) {
        if (!argument) {
            ThrowMissingArgument();
        }
        return argument;
    }

    /// For the stores that must not be initialised twice. Throws `std::logic_error`.
    void RequireUninitialized() const;

private:
    [[noreturn]] static void ThrowMissingArgument();
};

/// Owns one store of each type, made when it is first asked for.
class DataStoreManager {
public:
    static DataStoreManager& Instance();

    template <class T>
    Owned<T> GetDataStore() {
        DataStoreBase* store = Find(typeid(T));
        return store ? Owned<T>(static_cast<T*>(store)) : GenerateDataStore<T>();
    }

    /// Later requests get fresh stores. Whoever holds an old one can still read it, but nothing writes to it again.
    void DeleteAllDataStore();

private:
    DataStoreManager() = default;

    template <class T>
    Owned<T> GenerateDataStore() {
        Owned<T> store = New<T>();
        store->Initialize();
        _list.push_back({typeid(T), store});
        return store;
    }

    DataStoreBase* Find(std::type_index type) const;

    struct Entry {
        std::type_index Type;
        Owned<DataStoreBase> Store;
    };
    std::vector<Entry> _list;
};

template <class T>
Owned<T> GetDataStore() {
    return DataStoreManager::Instance().GetDataStore<T>();
}

} // namespace Quor
