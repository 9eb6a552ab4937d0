#pragma once

#include "engine/async/task.h"
#include "protocol/wire/api_response.h"

namespace Quor::Server {

/// What calling an endpoint gives.
template <class Reply = Models::ApiModel>
using ApiTask = Task<Kestrel::Network::ApiResponse<Reply>>;

template <class Reply = Models::ApiModel, class Request = void>
struct Endpoint;

} // namespace Quor::Server
