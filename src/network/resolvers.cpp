#include "network/resolvers.h"

#include "base/crypto.h"
#include "base/log.h"
#include "base/text.h"
#include "platform/http/address.h"
#include "platform/http/http.h"
#include "protocol/wire/envelope.h"
#include "protocol/wire/formatter.h"

#include <fmt/core.h>

namespace Quor::Kestrel::Network {
namespace {

ApiResult NoAnswer(ErrorObject error) {
    return {.ResultCode = ResultCode::NoAnswer, .Error = Share(std::move(error)), .Time = DateTime::Now()};
}

ApiErrorType Classify(const std::exception& exception) {
    if (dynamic_cast<const Json::ParseError*>(&exception)) {
        return ApiErrorType::JsonParseError;
    }
    return dynamic_cast<const CryptoError*>(&exception) ? ApiErrorType::CryptoError : ApiErrorType::ClientError;
}

Shared<ErrorObject> ReadServerError(Json::Value payload, int httpStatus) {
    Shared<ErrorObject> error = Json::Deserialize<ErrorResponseFormat>(payload).Error;
    if (!error) {
        error = Share(ErrorObject{.ResponseCode = httpStatus});
    }
    error->ErrorType = ApiErrorType::ServerError;
    return error;
}

ApiResult ReadPayload(const ResponseFormat& head, Json::Value payload, bool isAuthentic, int httpStatus,
                      const DataReader& readData) {
    ApiResult result{.ResultCode = head.ResultCode, .Time = head.Time};
    const bool isSuccess = head.ResultCode == ResultCode::Success;
    if (!isSuccess) {
        result.Error = ReadServerError(payload, httpStatus);
    }
    if (readData) {
        readData(payload, {isSuccess, isAuthentic});
    }
    return result;
}

Bytes DecodeCrypt(std::string_view crypt) {
    try {
        return FromBase64(crypt);
    } catch (const FormatError&) {
        throw Json::ParseError("expected Base64");
    }
}

ApiResult ReadReply(const Http::Response& reply, const DataReader& readData) {
    Log::Info("<b>Recv: <color=green>" + reply.Url + "</color></b>\n");
    const Json::Document outer(reply.Body);
    const auto head = Json::Deserialize<ResponseFormat>(outer.Root());
    if (!Api::UseEncrypt || head.Crypt.IsNull()) {
        const bool isAuthentic = !Api::UseEncrypt || Http::IsSecure(reply.Url);
        return ReadPayload(head, outer.Root(), isAuthentic, reply.Status, readData);
    }

    std::string payload = Api::CryptographicResolver->Decrypt(AsText(DecodeCrypt(head.Crypt)), Api::CurrentCryptoKey());
    Log::Info("Decrypt " + reply.Url);
    const bool hasNothingToRead = !readData && head.ResultCode == ResultCode::Success;
    if (hasNothingToRead) {
        return {.Time = head.Time};
    }
    return ReadPayload(head, Json::Document(std::move(payload)).Root(), true, reply.Status, readData);
}

} // namespace

std::string DefaultApiCryptographicResolver::Decrypt(std::string_view text, std::string_view key) {
    return Wire::Decrypt(text, key);
}

std::string DefaultApiCryptographicResolver::Encrypt(std::string_view body, std::string_view key) {
    return Wire::Encrypt(body, key);
}

std::string DefaultRequestBodyResolver::Resolve(std::string json) {
    if (!Api::UseEncrypt) {
        return json;
    }
    return Json::Serialize(CryptRequest{Api::CryptographicResolver->Encrypt(json, Api::CurrentCryptoKey())});
}

std::string DefaultRequestHashResolver::CreateHash(std::string_view path, std::string_view body) {
    return Wire::CreateHash(path, body, Api::SessionId, Api::HashSecret);
}

void DefaultRequestHeaderResolver::SetRequestHeaders(Http::Request& request, std::string_view requestHash) {
    const auto add = [&](const char* name, std::string_view value) {
        if (!value.empty()) {
            request.Headers.push_back({name, std::string(value)});
        }
    };
    add(Wire::SessionIdKey, Api::SessionId);
    add(Wire::MasterDataVersionHashKey, Api::MasterDataVersionHash);
    add(Wire::RequestHashKey, requestHash);
    add(Wire::AssetBundleVersionHashKey, Api::ClientAssetBundleVersionHash);
    add(Wire::ClientVersionKey, Api::ClientVersion);
    add(Wire::PlatformIdKey, Api::PlatformId);
}

ApiResult DefaultResponseResolver::Resolve(const Http::Response& reply, const DataReader& readData) {
    if (reply.Failed()) {
        Log::Error(fmt::format("Network Error : {0}, ResponseCode : {1}\n", reply.Url, reply.Status) + reply.Error);
        return NoAnswer(
            {.ResponseCode = reply.Status, .Message = reply.Error, .ErrorType = ApiErrorType::NetworkError});
    }
    try {
        return ReadReply(reply, readData);
    } catch (const std::exception& exception) {
        Log::Error("Response Parse Error " + reply.Url + "\n" + exception.what());
        return ResolveException(exception);
    }
}

ApiResult DefaultResponseResolver::ResolveException(const std::exception& exception) {
    return NoAnswer({.Message = exception.what(), .ErrorType = Classify(exception)});
}

} // namespace Quor::Kestrel::Network
