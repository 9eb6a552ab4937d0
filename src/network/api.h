#pragma once

#include "base/bytes.h"
#include "base/nullable_text.h"
#include "base/record.h"
#include "base/shared.h"
#include "engine/async/task.h"

#include <functional>
#include <memory>
#include <string>

namespace Quor::Http {
struct Progress;
}

namespace Quor::Json {
class Value;
}

namespace Quor::Kestrel::Network {

class IApiCryptographicResolver;
class IRequestBodyResolver;
class IRequestHashResolver;
class IRequestHeaderResolver;
class IResponseResolver;
struct ApiResult;
template <class T>
struct ApiResponse;

struct PayloadState {
    bool IsSuccess = false;
    /// With encryption on, only whoever knows the key can have made it, or the server itself over https.
    bool IsAuthentic = false;
};

/// Takes the data out of a reply's payload, or throws. Empty for a call without data.
using DataReader = std::function<void(Json::Value payload, PayloadState state)>;

/// The process's one conversation with the game server. Main thread only.
///
/// Game code calls the endpoint functions through `NetworkModelBase::CallApi`, not this. No operation throws: whatever
/// goes wrong comes back as a result with an error. A call whose session has ended meanwhile is cancelled.
class Api {
public:
    // From the server profile.
    static inline std::string BaseUri;
    static inline std::string HashSecret;
    static inline std::string DefaultTemporaryCryptoKey;
    static inline std::string PlatformId;
    static inline bool UseEncrypt = false;
    static inline int TimeoutSeconds = 0; ///< Zero for the default.

    // From /app/make_session.
    static inline NullableText SessionId;
    static inline NullableText TemporaryCommonKey;

    // What the device holds.
    static inline std::string MasterDataVersionHash;
    static inline std::string ClientAssetBundleVersionHash;

    // From /app/get_server_info.
    static inline std::string ClientVersion;
    static inline int AssetBundleVersion = 0;
    static inline std::string ServerAssetBundleVersionHash;
    static inline std::string StoreLocation;
    static inline int ForcedUpdate = 0;
    static inline int MaintenanceState = 0;
    static inline std::string ResourcesHostName;
    static inline std::string TermsOfUseUpdateAt;
    static inline int DisplayComicSiteButton = 0;

    // The steps of a request, each replaceable.
    static Shared<IApiCryptographicResolver> CryptographicResolver;
    static Shared<IRequestBodyResolver> RequestBodyResolver;
    static Shared<IRequestHashResolver> RequestHashResolver;
    static Shared<IRequestHeaderResolver> RequestHeaderResolver;
    static Shared<IResponseResolver> ResponseResolver;

    static void ClearSession();

    /// Where the server has its pages and files, unless it names another place. Without a final "/".
    static std::string SiteAddress();

    /// The session's key, or the profile's while there is no session.
    static const std::string& CurrentCryptoKey();

    // Defined in api_post.h.
    template <class Response, class Request>
    static Task<ApiResponse<Response>> Post(std::string url, Request body);
    template <class Response>
    static Task<ApiResponse<Response>> Post(std::string url);
    /// For a body that is JSON already.
    template <class Response>
    static Task<ApiResponse<Response>> Post(std::string url, Bytes jsonBytes);

    using Download = Task<ApiResponse<std::string>>;
    using DownloadProgress = std::shared_ptr<Http::Progress>;

    /// Downloads a file, for as long as bytes keep coming. `savePath` is replaced only by a complete download.
    static Download PostBinaryRequest(std::string url, std::string savePath, DownloadProgress progress = {});
    static Download PostBinaryRequest(std::string url, Bytes jsonBytes, std::string savePath,
                                      DownloadProgress progress = {});
    template <Record Request>
    static Download PostBinaryRequest(std::string url, Request body, std::string savePath,
                                      DownloadProgress progress = {});

private:
    using BodyWriter = std::function<std::string()>;

    template <class Response>
    static Task<ApiResponse<Response>> PostAndRead(std::string url, BodyWriter writeBody);
    static Task<ApiResult> SendRequest(std::string url, BodyWriter writeBody, DataReader readData);
    static Download SendBinaryRequest(std::string url, BodyWriter writeBody, std::string savePath,
                                      DownloadProgress progress);
    static BodyWriter WriterOf(Bytes jsonBytes);
};

} // namespace Quor::Kestrel::Network
