/*
 * Carries calls to the game server, from a path and a body writer to a result that holds data or
 * an error. Both senders build the request through `BuildRequest`, which runs the replaceable
 * resolvers in turn, and hand a JSON reply to `ResponseResolver`. `SendRequest` awaits the reply
 * in place, while `SendBinaryRequest` fetches on a background thread and may write a file. The
 * session, its key and the base address are statics of `Api`, so a call can find them changed when
 * it resumes.
 */
#include "network/api.h"

#include "base/files.h"
#include "base/log.h"
#include "engine/async/background.h"
#include "network/resolvers.h"
#include "platform/http/address.h"
#include "platform/http/http.h"
#include "protocol/wire/envelope.h"

namespace Quor::Kestrel::Network {
namespace {

constexpr int DefaultTimeoutSeconds = 10;
// 60 * 60 = 3600 seconds, so that a slow but moving download is not cut off by the limit for
// ordinary calls.
constexpr int DownloadTimeoutSeconds = 60 * 60;
constexpr std::int64_t LargestDownload = 64 << 20;
/// Nothing limits how much gear a player keeps, and the start-up data has all of it.
constexpr std::int64_t LargestReply = 16 << 20;

Http::Request BuildRequest(const std::string& url, std::string json) {
    // A full address is used as it is. Anything else is joined to `BaseUri` with no separator, so
    // a base ending in "/api" and the url "/app/x" give "/api/app/x".
    Http::Request request{
        .Method = Http::Method::Post, .Url = Http::PathOf(url) ? url : Api::BaseUri + url, .MaxBytes = LargestReply};
    const auto path = Http::PathOf(request.Url);
    if (!path) {
        throw std::invalid_argument("Not an http or https address: " + request.Url);
    }
    // The hash below covers the resolved body, so resolving it has to come first.
    request.Body = Api::RequestBodyResolver->Resolve(std::move(json));
    request.HoldsSecrets = !Api::SessionId.IsNull();
    request.Headers.push_back({"Content-Type", Wire::JsonContentType});
    Api::RequestHeaderResolver->SetRequestHeaders(request, Api::RequestHashResolver->CreateHash(*path, request.Body));
    return request;
}

ApiResult LocalFailure(const std::string& url, const std::exception& exception) {
    Log::Error("Request Parse Error " + url + "\n" + exception.what());
    return Api::ResponseResolver->ResolveException(exception);
}

/// Whoever has moved is asked at the new address from now on, since no redirect takes a session to another host.
void FollowMove(const std::string& url, const std::string& finalUrl) {
    // The new base is the final address without the path: one ending in "/new/app/x", for the url
    // "/app/x", leaves a base ending in "/new". A full url fails the first test and changes
    // nothing.
    if (url.starts_with('/') && finalUrl.ends_with(url)) {
        Api::BaseUri = finalUrl.substr(0, finalUrl.size() - url.size());
    }
}

// A JSON reply to a download is a message of the server and not the file, so it must not be saved.
bool IsFile(const Http::Response& reply) {
    return !reply.Failed() && reply.ContentType.find(Wire::JsonContentType) == std::string::npos;
}

/// Off the main thread.
Http::Response DownloadTo(const Http::Request& request, const std::string& savePath) {
    Http::Response reply = Http::SendBlocking(request);
    if (IsFile(reply) && !savePath.empty()) {
        Files::Write(savePath, reply.Body);
    }
    return reply;
}

} // namespace

Shared<IApiCryptographicResolver> Api::CryptographicResolver = MakeShared<DefaultApiCryptographicResolver>();
Shared<IRequestBodyResolver> Api::RequestBodyResolver = MakeShared<DefaultRequestBodyResolver>();
Shared<IRequestHashResolver> Api::RequestHashResolver = MakeShared<DefaultRequestHashResolver>();
Shared<IRequestHeaderResolver> Api::RequestHeaderResolver = MakeShared<DefaultRequestHeaderResolver>();
Shared<IResponseResolver> Api::ResponseResolver = MakeShared<DefaultResponseResolver>();

// Dropping both makes `CurrentCryptoKey` fall back to the profile's key and lets `SendRequest`
// notice replies to the old session.
void Api::ClearSession() {
    SessionId = nullptr;
    TemporaryCommonKey = nullptr;
}

std::string Api::SiteAddress() {
    constexpr std::string_view Folder = "/api";
    // An address ending in "/api" loses those four characters; without that ending it is returned
    // whole.
    return BaseUri.substr(0, BaseUri.size() - (BaseUri.ends_with(Folder) ? Folder.size() : 0));
}

// The reference may point into `TemporaryCommonKey`, so do not hold it across a change of session.
const std::string& Api::CurrentCryptoKey() {
    return TemporaryCommonKey.IsNull() ? DefaultTemporaryCryptoKey : TemporaryCommonKey.Text();
}

Task<ApiResult> Api::SendRequest(std::string url, BodyWriter writeBody, DataReader readData) {
    try {
        Http::Request request = BuildRequest(url, writeBody ? writeBody() : std::string());
        request.TimeoutSeconds = TimeoutSeconds == 0 ? DefaultTimeoutSeconds : TimeoutSeconds;
        request.IdleTimeoutSeconds = request.TimeoutSeconds;
        // Copied before the wait, because `SessionId` can change while the coroutine is suspended.
        const NullableText session = SessionId;
        const Http::Response reply = co_await Http::Send(std::move(request));
        if (!session.IsNull() && session != SessionId) {
            throw Cancelled();
        }
        const ApiResult result = ResponseResolver->Resolve(reply, readData);
        if (!result.Error && session.IsNull()) {
            FollowMove(url, reply.FinalUrl);
        }
        co_return result;
    } catch (const std::exception& exception) {
        co_return LocalFailure(url, exception);
    }
}

Api::BodyWriter Api::WriterOf(Bytes jsonBytes) {
    return [json = std::move(jsonBytes)] { return std::string(json.begin(), json.end()); };
}

Api::Download Api::PostBinaryRequest(std::string url, std::string savePath, DownloadProgress progress) {
    return PostBinaryRequest(std::move(url), Bytes(), std::move(savePath), std::move(progress));
}

Api::Download Api::PostBinaryRequest(std::string url, Bytes jsonBytes, std::string savePath,
                                     DownloadProgress progress) {
    return SendBinaryRequest(std::move(url), WriterOf(std::move(jsonBytes)), std::move(savePath), std::move(progress));
}

Api::Download Api::SendBinaryRequest(std::string url, BodyWriter writeBody, std::string savePath,
                                     DownloadProgress progress) {
    try {
        Http::Request request = BuildRequest(url, writeBody());
        request.TimeoutSeconds = DownloadTimeoutSeconds;
        request.MaxBytes = LargestDownload;
        request.Progress = std::move(progress);
        // The job gets copies, since it runs on another thread and must not reach into this
        // coroutine's frame.
        Http::Response reply = co_await RunInBackground([request, savePath] { return DownloadTo(request, savePath); });
        if (!IsFile(reply)) {
            co_return {ResponseResolver->Resolve(reply, nullptr)};
        }
        co_return {{.Time = DateTime::Now()}, Share(std::move(reply.Body))};
    } catch (const std::exception& exception) {
        co_return {LocalFailure(url, exception)};
    }
}

} // namespace Quor::Kestrel::Network
