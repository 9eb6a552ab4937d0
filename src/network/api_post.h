/*
 * Turns typed requests into body writers and JSON replies into checked records, as the template
 * half of `Api`. The `Post` overloads differ in how the body is made and meet in `PostAndRead`,
 * which gives `SendRequest` a reader built on `ReadData`. Writer and reader run inside
 * `SendRequest`, so what they throw can end there as an error result.
 */
#pragma once

#include "base/crypto.h"
#include "engine/async/task.h"
#include "network/api.h"
#include "protocol/wire/api_response.h"
#include "protocol/wire/formatter.h"

namespace Quor::Kestrel::Network {

/// Whether a list, at any depth, holds null in place of a record. These overloads compile quicker than one with
/// conditions, for every reply of every caller.
template <class T>
bool HasNullItem(const T&) {
    return false;
}
// Declared ahead so that the overloads for pointers and lists pick the walk over members for a
// record, not the catch-all above.
template <Record T>
bool HasNullItem(const T& record);

template <class T>
bool HasNullItem(const Shared<T>& record) {
    // A null pointer outside a list does not count: an optional member may be unset.
    return record && HasNullItem(*record);
}

template <class T>
bool HasNullItem(const SharedList<Shared<T>>& list) {
    for (const Shared<T>& item : list.View()) {
        if (!item || HasNullItem(*item)) {
            return true;
        }
    }
    return false;
}

template <Record T>
bool HasNullItem(const T& record) {
    return record.WithFields([](const auto&... members) { return (HasNullItem(members) || ...); });
}

/// Throws `Json::ParseError`, also for a success that its callers could not use, and `CryptoError` for a forged secret.
template <class Response>
Shared<Response> ReadData(Json::Value payload, PayloadState state) {
    // This check comes before parsing, so a forged secret is never read into a record.
    if constexpr (requires { Response::IsSecret; }) {
        if (state.IsSuccess && !state.IsAuthentic) {
            throw CryptoError("the reply should have been enciphered");
        }
    }
    auto data = Share(Json::Deserialize<Response>(payload));
    if (state.IsSuccess && HasNullItem(*data)) {
        throw Json::ParseError("a list of the reply holds null");
    }
    // Runs before `IsUsable`, which thereby judges the completed record.
    if constexpr (requires { data->Complete(); }) {
        data->Complete();
    }
    if constexpr (requires { data->IsUsable(); }) {
        if (state.IsSuccess && !data->IsUsable()) {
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
    // A null writer stands for an empty body.
    return PostAndRead<Response>(std::move(url), nullptr);
}

template <class Response>
Task<ApiResponse<Response>> Api::Post(std::string url, Bytes jsonBytes) {
    return PostAndRead<Response>(std::move(url), WriterOf(std::move(jsonBytes)));
}

template <Record Request>
Api::Download Api::PostBinaryRequest(std::string url, Request body, std::string savePath, DownloadProgress progress) {
    const auto writeBody = [body = std::move(body)] { return Json::Serialize(body); };
    return SendBinaryRequest(std::move(url), writeBody, std::move(savePath), std::move(progress));
}

template <class Response>
Task<ApiResponse<Response>> Api::PostAndRead(std::string url, BodyWriter writeBody) {
    Shared<Response> data;
    DataReader readData;
    if constexpr (Record<Response>) {
        // `data` lives in this coroutine's frame, which waits for `SendRequest`, so the reference
        // stays valid. If `ReadData` throws, `data` stays null.
        readData = [&data](Json::Value payload, PayloadState state) { data = ReadData<Response>(payload, state); };
    }
    const ApiResult result = co_await SendRequest(std::move(url), std::move(writeBody), std::move(readData));
    co_return ApiResponse<Response>{result, data};
}

} // namespace Quor::Kestrel::Network
