#pragma once

#include "engine/async/task.h"
#include "protocol/wire/api_response.h"

namespace Quor::Server {

/// What an endpoint function returns.
template <class Data = Models::ApiModel>
using ApiTask = Task<Kestrel::Network::ApiResponse<Data>>;

} // namespace Quor::Server
