#pragma once

#include "protocol/wire/result_code.h"

namespace Quor::LocalServer {

using Code = Server::AppResultCode;

/// Thrown to answer a request with a result code. Whatever the request had changed is undone.
struct Refusal {
    int ResultCode;
};

/// Refuses the request with `resultCode` unless the condition holds.
template <class Condition>
void Require(const Condition& condition, int resultCode) {
    if (!condition) {
        throw Refusal{resultCode};
    }
}

} // namespace Quor::LocalServer
