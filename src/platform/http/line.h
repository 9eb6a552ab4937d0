#pragma once

#include "platform/http/http.h"

#include <functional>

namespace Quor::Http {

/// What a request passes through on its way to the server.
using Line = std::function<Response(const Request& request)>;

/// For tests: puts something in the place of `SendDirectly`. Set it before anything is sent.
void SetLine(Line line);

Response SendDirectly(const Request& request);

} // namespace Quor::Http
