#pragma once

#include "engine/reactive/stream.h"
#include "persistence/server_date_time.h"
#include "persistence/stores/data_store.h"
#include "protocol/wire/api_response.h"

namespace Quor {

/// Publishes the server's clock. Until the first reply, that is the device's.
class ApiAccessDataStore final : public DataStoreBase {
public:
    void Initialize() override {
        RequireUninitialized();
        DataStoreBase::Initialize();
    }

    /// A reply that states no time leaves the clock running as it was.
    void Apply(const Kestrel::Network::ApiResult& response) {
        if (response.Time != DateTime::MinValue()) {
            ServerDateTime.SetAndNotify(Quor::ServerDateTime(response.Time));
        }
    }

    Property<Quor::ServerDateTime> ServerDateTime;
};

inline ServerDateTime ServerClock() {
    return GetDataStore<ApiAccessDataStore>()->ServerDateTime.Value();
}

} // namespace Quor
