#pragma once

#include "protocol/models/api_model.h"
#include "protocol/wire/result_code.h"

namespace Quor::Kestrel::Network {

enum class ApiErrorType { ClientError, ServerError, NetworkError, CryptoError, JsonParseError };

/// Why a call failed.
struct ErrorObject {
    int ResponseCode = 0; ///< The HTTP status, where there was one.
    NullableText Message;
    NullableText Trace;
    RECORD(ResponseCode, Message, Trace)
    static constexpr std::string_view JsonKeys = "ResponseCode, message, trace";

    ApiErrorType ErrorType = ApiErrorType::ClientError; ///< Set by the client; never on the wire.
};

/// How a call ended, whatever its data.
struct ApiResult {
    int ResultCode = Network::ResultCode::Success;
    Shared<ErrorObject> Error; ///< Null exactly when the call succeeded.
    DateTime Time;             ///< The server's, or the device's when there was no reply to read.
    RECORD(ResultCode, Error, Time)
    static constexpr std::string_view JsonKeys = RecordFieldNames;
};

/// How a call ended, and its data. `ApiResponse<>` is the result of a call without data.
template <class T = ApiModel>
struct ApiResponse : ApiResult {
    Shared<T> Data;
};

/// The body of an enciphered request.
struct CryptRequest {
    NullableText Crypt;
    RECORD(Crypt)
};

/// The outer object of every reply. The payload is inside `Crypt`, or else beside these members.
struct ResponseFormat {
    int ResultCode = 0;
    NullableText Crypt; ///< Base64.
    DateTime Time;
    RECORD(ResultCode, Crypt, Time)
};

/// The payload of a reply whose result code is not zero.
struct ErrorResponseFormat {
    Shared<ErrorObject> Error;
    RECORD(Error)
};

} // namespace Quor::Kestrel::Network
