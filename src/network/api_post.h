#pragma once

#include "engine/async/task.h"
#include "network/api.h"
#include "protocol/wire/api_response.h"
#include "protocol/wire/formatter.h"

namespace Quor::Kestrel::Network {

/// Throws `Json::ParseError`, also for a success that its callers could not use.
template <class Response>
Shared<Response> ReadData(Json::Value payload, bool isSuccess) {
    auto data = Share(Json::Deserialize<Response>(payload));
    if constexpr (requires { data->IsUsable(); }) {
        if (isSuccess && !data->IsUsable()) {
            throw Json::ParseError("the reply lacks a required member or holds an unsafe one");
        }
    }
    return data;
}

template <class Response, class Request>
Task<ApiResponse<Response>> Api::Post(std::string url, Request body) {
    return PostAndRead<Response>(std::move(url), [body = std::move(body)] { return Json::Serialize(body); });
}

template <class Response>
Task<ApiResponse<Response>> Api::Post(std::string url) {
    return PostAndRead<Response>(std::move(url), nullptr);
}

template <class Response>
Task<ApiResponse<Response>> Api::PostAndRead(std::string url, BodyWriter writeBody) {
    Shared<Response> data;
    DataReader readData;
    if constexpr (Record<Response>) {
        readData = [&data](Json::Value payload, bool isSuccess) { data = ReadData<Response>(payload, isSuccess); };
    }
    const ApiResult result = co_await SendRequest(std::move(url), std::move(writeBody), std::move(readData));
    co_return ApiResponse<Response>{result, data};
}

} // namespace Quor::Kestrel::Network
