#pragma once

#include "network/api.h"
#include "protocol/wire/api_response.h"

#include <exception>
#include <string>
#include <string_view>

namespace Quor::Http {
struct Request;
struct Response;
} // namespace Quor::Http

namespace Quor::Kestrel::Network {

/// The cipher of request bodies and reply payloads.
class IApiCryptographicResolver {
public:
    virtual ~IApiCryptographicResolver() = default;
    virtual std::string Decrypt(std::string_view text, std::string_view key) = 0;
    virtual std::string Encrypt(std::string_view body, std::string_view key) = 0;
};

/// Turns a request's JSON into the bytes to send.
class IRequestBodyResolver {
public:
    virtual ~IRequestBodyResolver() = default;
    virtual std::string Resolve(std::string json) = 0;
};

/// Signs a request.
class IRequestHashResolver {
public:
    virtual ~IRequestHashResolver() = default;
    virtual std::string CreateHash(std::string_view path, std::string_view body) = 0;
};

/// Adds the game's headers to a request.
class IRequestHeaderResolver {
public:
    virtual ~IRequestHeaderResolver() = default;
    virtual void SetRequestHeaders(Http::Request& request, std::string_view requestHash) = 0;
};

/// Turns a finished exchange, or the exception that prevented one, into a result.
class IResponseResolver {
public:
    virtual ~IResponseResolver() = default;
    virtual ApiResult Resolve(const Http::Response& reply, const DataReader& readData) = 0;
    virtual ApiResult ResolveException(const std::exception& exception) = 0;
};

/// The envelope of `Wire::Encrypt`.
class DefaultApiCryptographicResolver final : public IApiCryptographicResolver {
public:
    std::string Decrypt(std::string_view text, std::string_view key) override;
    std::string Encrypt(std::string_view body, std::string_view key) override;
};

/// Wraps the JSON in a `CryptRequest` when the profile asks for encryption.
class DefaultRequestBodyResolver final : public IRequestBodyResolver {
public:
    std::string Resolve(std::string json) override;
};

/// Signs with the current session and the profile's secret.
class DefaultRequestHashResolver final : public IRequestHashResolver {
public:
    std::string CreateHash(std::string_view path, std::string_view body) override;
};

/// Sends the session, the signature and the versions, each only once it is known.
class DefaultRequestHeaderResolver final : public IRequestHeaderResolver {
public:
    void SetRequestHeaders(Http::Request& request, std::string_view requestHash) override;
};

/// Reads a `ResponseFormat` and its payload, and classifies what goes wrong.
class DefaultResponseResolver final : public IResponseResolver {
public:
    ApiResult Resolve(const Http::Response& reply, const DataReader& readData) override;
    ApiResult ResolveException(const std::exception& exception) override;
};

} // namespace Quor::Kestrel::Network
