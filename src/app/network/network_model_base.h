#pragma once

#include "engine/async/cancellation.h"
#include "framework/core/model_base.h"
#include "network/endpoints/api_task.h"
#include "network/store_writers.h"
#include "protocol/master_const.h"

#include <functional>

namespace Quor {

struct CommonDialogParameter;

using Kestrel::Network::ApiResponse;
using Kestrel::Network::ApiResult;

/// What `CallApi` gives back. When `Ok` is false the player has been told already, unless the caller asked otherwise.
template <class Data>
struct ApiCall {
    ApiResponse<Data> Response;
    bool Ok = false;
};

/// The base of every model that talks to the game server.
class NetworkModelBase : public Kestrel::ModelBase, public StoreWriters {
public:
    using ReactionType = MasterConst::ReactionType;
    using ErrorDialogueType = MasterConst::ErrorDialogueType;

    /// What follows an error.
    struct Reaction {
        ReactionType Type = ReactionType::None;
        std::string JumpSceneName;
    };

    /// The verdict on a reply.
    struct ResponseCheck {
        ReactionType Type = ReactionType::None;
        std::string JumpSceneName;
        bool Ok = false;
    };

    /// A row of either error table.
    struct ErrorResponce {
        int Id = 0;
        int ErrorCode = 0;
        ErrorDialogueType ResponseDialogue = ErrorDialogueType::None;
        std::string DialogueHeaderText;
        std::string DialogueMainText;
        int Buttons = 0;
        std::string Button1Text;
        ReactionType Button1Process = ReactionType::None;
        std::string Button1JumpScene;
        std::string Button2Text;
        ReactionType Button2Process = ReactionType::None;
        std::string Button2JumpScene;
    };

    /// An error dialog, and what its buttons lead to.
    struct ErrorDialogParameter {
        Shared<CommonDialogParameter> Parameter;
        bool IsOpenDialog = true;
        ReactionType PositiveAction = ReactionType::None;
        ReactionType NegativeAction = ReactionType::None;
        std::string PositiveJumpSceneName;
        std::string NegativeJumpSceneName;
    };

    struct ServerInfo {
        int ResultCode = 0;
        std::string MasterCryptoKey;
        MasterConst::ClientUpdateType UpdateType = MasterConst::ClientUpdateType::None;
    };

    struct SetupResult {
        bool Ok = false;
        int ResultCode = 0;
    };

    /// Sends a request under the connecting indicator, repeats it where the error table or the endpoint says so, and
    /// shows and reacts to an error unless `isUseErrorHandling` is false.
    template <class Data, class Request>
    Task<ApiCall<Data>> CallApi(Server::Endpoint<Data, Request> endpoint, std::type_identity_t<Request> request,
                                bool isUseErrorHandling = true) {
        return Call<Data>([endpoint, request = std::move(request)] { return endpoint(request); }, isUseErrorHandling,
                          endpoint.IsRepeatable);
    }

    template <class Data>
    Task<ApiCall<Data>> CallApi(Server::Endpoint<Data> endpoint) {
        return Call<Data>(endpoint, true);
    }

    /// A bare call whose reply turns into a network error if the token was cancelled meanwhile.
    template <class Data, class Request>
    static Server::ApiTask<Data> CancellationApiCall(Server::Endpoint<Data, Request> endpoint,
                                                     std::type_identity_t<Request> request, CancellationToken token) {
        ApiResponse<Data> response = co_await endpoint(std::move(request));
        if (token.IsCancelled()) {
            MarkCancelled(response);
        }
        co_return response;
    }

    /// One flag for all models: of two overlapping calls, the first to end clears it.
    static bool CallingApi() { return _callingApi; }

    /// Whether a call has ended since `FinishCallApi`, so that the home information may be stale.
    static bool CalledApi() { return _calledApi; }
    static void FinishCallApi() { _calledApi = false; }

    /// Fetches the server's settings, then loads the master data and the asset catalogue.
    Task<SetupResult> SetupRemoteData();
    /// With `canRecursive`, follows the server to another address once.
    Task<ServerInfo> RequestGetServerInfo(bool canRecursive);
    Task<int> RequestGetRemoteData(std::string masterCryptoKey);
    /// Copies the settings of the reply into `Api` and the asset catalogue.
    static void ApplyServerInfo(const Models::GetServerInfoResponse& info);

    /// For a refresh that nobody asked for: waits until no call is under way, and is cancelled in a scene that is being
    /// left.
    Task<> WaitForTurn();

    virtual Task<ResponseCheck> CheckResponse(ApiResult response);
    Task<Reaction> ShowApiErrorDialog(int errorCode);
    virtual Task<Reaction> ShowApiErrorDialog(ErrorDialogParameter errorDialog);
    Task<ReactionType> ShowTimeOutDialog();
    Task<Reaction> ShowUnknownApiErrorDialog(int errorCode);

    /// None for a code that the error table does not know.
    static std::optional<ErrorDialogParameter> CreateApiErrorDialogParameter(int errorCode);
    /// The downloaded rows, then those that ship with the game.
    static std::vector<ErrorResponce> GetApiErrorResponce();

    /// The end of the service, by the device's clock: its refund period has begun, is running, or is over.
    static bool StartServesEnd();
    static bool IsRefundPeriod();
    static bool IsServesEnd();

private:
    using Attempt = std::function<Task<ApiResult>()>;

    /// Keeps the typed reply aside, so that the rest of a call is compiled only once.
    template <class Data>
    Task<ApiCall<Data>> Call(auto send, bool isUseErrorHandling, bool isRepeatable = false) {
        Server::ApiTask<Data> latest;
        const Attempt attempt = [&] { return WithoutData(latest = send()); };
        const bool stalesHome = !std::is_same_v<Data, Models::GetComicListResponse>;
        const bool ok = co_await RunCall(attempt, isRepeatable, isUseErrorHandling, stalesHome);
        co_return {latest.Result(), ok};
    }

    template <class Data>
    static Task<ApiResult> WithoutData(Server::ApiTask<Data> call) {
        co_return co_await call;
    }

    Task<bool> RunCall(Attempt attempt, bool isRepeatable, bool isUseErrorHandling, bool stalesHome);
    Task<ApiResult> SendWithRepeats(Attempt attempt);
    static Task<ApiResult> SendUntilAnswered(Attempt attempt);
    /// Tells the player of a failed call and follows the error's reaction, one error at a time. Nobody hears of an
    /// error whose screen is gone, or is being left: the call ends as cancelled.
    Task<ReactionType> React(ApiResult response);
    static void MarkCancelled(ApiResult& response);

    /// Whether the reaction changed the scene.
    static bool FollowReaction(ReactionType type, const std::string& jumpSceneName);

    static inline bool _callingApi = false;
    static inline bool _calledApi = false;
};

} // namespace Quor
