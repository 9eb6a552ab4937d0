#pragma once

#include "protocol/wire/api_response.h"

namespace Quor::NetworkUtility {

/// The key of the error table: 0 for a success, 20000 plus the HTTP status for a network error, else the result code.
inline int GetErrorCode(const Kestrel::Network::ApiResult& response) {
    constexpr int FirstNetworkErrorCode = 20000;
    if (!response.Error) {
        return 0;
    }
    const bool isNetworkError = response.Error->ErrorType == Kestrel::Network::ApiErrorType::NetworkError;
    return isNetworkError ? FirstNetworkErrorCode + response.Error->ResponseCode : response.ResultCode;
}

} // namespace Quor::NetworkUtility
