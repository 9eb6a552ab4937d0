/*
 * Finds a store by its exact type in the list of those made so far, and throws the errors that the
 * stores share. A null from Find is what makes GetDataStore create and register a new store.
 */
#include "persistence/stores/data_store.h"

namespace Quor {

void DataStoreBase::RequireUninitialized() const {
    if (IsInitialized) {
        throw std::logic_error("初期化済みです。");
    }
}

void DataStoreBase::ThrowMissingArgument() {
    throw std::invalid_argument("情報が無効です。");
}

DataStoreManager& DataStoreManager::Instance() {
    static DataStoreManager manager;
    return manager;
}

void DataStoreManager::DeleteAllDataStore() {
    _list.clear();
}

DataStoreBase* DataStoreManager::Find(std::type_index type) const {
    for (const Entry& entry : _list) {
        if (entry.Type == type) {
            return entry.Store.Get();
        }
    }
    return nullptr;
}

} // namespace Quor
