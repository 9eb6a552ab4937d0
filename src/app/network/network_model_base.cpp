/*
 * Carries a request from sending to reaction. RunCall sends through SendWithRepeats, which repeats
 * errors that the table marks for retry; for repeatable endpoints each of its attempts is a
 * SendUntilAnswered, which also sits out missing answers. An error that remains goes to React,
 * which handles one at a time across all models and may change the scene. A Retry from there
 * starts the whole round again.
 */
#include "app/network/network_model_base.h"

#include "app/game_manager.h"
#include "app/loading_manager.h"
#include "base/enum_names.h"
#include "base/scope_guard.h"
#include "engine/async/scheduler.h"
#include "engine/async/wait.h"
#include "engine/loop/time.h"
#include "persistence/quor_save_utility.h"

#include <fmt/core.h>

#include <algorithm>

namespace Quor {
namespace {

using Kestrel::Network::ResultCode;

constexpr int MaxRepeats = 3;
constexpr double RepeatDelaySeconds = 0.1;
/// For a repeatable request without an answer.
constexpr double PatienceSeconds = 30;
constexpr double LongRepeatDelaySeconds = 3;

// One matching row in either table is enough, even if the dialog would be built from another row
// with the same code.
bool IsRepeatable(int resultCode) {
    return std::ranges::any_of(NetworkModelBase::GetApiErrorResponce(), [&](const auto& row) {
        return row.ErrorCode == resultCode && row.Button1Process == NetworkModelBase::ReactionType::Retry;
    });
}

} // namespace

Task<bool> NetworkModelBase::RunCall(Attempt attempt, bool isRepeatable, bool isUseErrorHandling, bool stalesHome) {
    _callingApi = true;
    // Clears the flag on exceptions as well, such as the Cancelled that React throws; otherwise
    // WaitForTurn would wait on.
    const ScopeGuard endCall([] { _callingApi = false; });

    ApiResult response;
    bool isToRepeat = false;
    do {
        response = co_await SendWithRepeats(isRepeatable ? [=] { return SendUntilAnswered(attempt); } : attempt);
        if (response.Error && response.ResultCode == ResultCode::Success) {
            throw std::logic_error("エラー情報があるのにResultCode.Successが返ってきています。");
        }
        if (response.Error && !isUseErrorHandling) {
            co_return false;
        }
        isToRepeat = response.Error && co_await React(response) == ReactionType::Retry;
    } while (isToRepeat);

    if (!response.Error) {
        UpdateApiAccessData(response);
    }
    // Also reached after a failed call whose error was shown. An earlier true is kept until
    // FinishCallApi.
    _calledApi = _calledApi || stalesHome;
    co_return !response.Error;
}

Task<> NetworkModelBase::WaitForTurn() {
    co_await WaitWhile(CallingApi);
    // Checked after the wait, since the call that was waited for may itself have led to a change
    // of scene.
    if (GameManager::IsChangingScene()) {
        throw Cancelled();
    }
}

Task<NetworkModelBase::ReactionType> NetworkModelBase::React(ApiResult response) {
    static bool isReacting = false;
    co_await WaitWhile([] { return isReacting; });
    // The reaction waited for may have changed the scene or outlived this model, so both are
    // checked only now.
    if (IsDestroyed() || GameManager::IsChangingScene()) {
        throw Cancelled();
    }
    isReacting = true;
    const ScopeGuard endReaction([] { isReacting = false; });
    const ResponseCheck check = co_await CheckResponse(response);
    // Retry is kept out because FollowReaction throws on it; RunCall's loop deals with it.
    if (check.Type != ReactionType::Retry && FollowReaction(check.Type, check.JumpSceneName)) {
        GameManager::SetDisplayDeleteAccountDialog(false);
    }
    co_return check.Type;
}

Task<ApiResult> NetworkModelBase::SendWithRepeats(Attempt attempt) {
    // Held through the pauses between attempts and released on return, so the block on touches is
    // gone before React opens a dialog.
    const auto indicator = LoadingManager::CreateConnectingTypeView();
    // What the server is about to do must find the device's records as they are now, even if the game is killed.
    co_await QuorSaveUtility::Written();
    ApiResult response = co_await attempt();
    // Three repeats after the first attempt make at most four, with 0.1 seconds before each
    // repeat.
    for (int repeat = 0; repeat < MaxRepeats && response.Error && IsRepeatable(response.ResultCode); ++repeat) {
        co_await DelayUnscaled(RepeatDelaySeconds);
        response = co_await attempt();
    }
    co_return response;
}

Task<ApiResult> NetworkModelBase::SendUntilAnswered(Attempt attempt) {
    const double end = Time::UnscaledNow() + PatienceSeconds;
    ApiResult response = co_await attempt();
    const auto isWanted = [] { return !Scheduler::IsOrphaned() && !GameManager::IsChangingScene(); };
    // The time is checked before the pause, so a check at 29 seconds still passes and the last
    // request goes out at about 32.
    while (response.ResultCode == ResultCode::NoAnswer && Time::UnscaledNow() < end && isWanted()) {
        co_await DelayUnscaled(LongRepeatDelaySeconds);
        response = co_await attempt();
    }
    co_return response;
}

// Sets the code along with the error, since RunCall treats an error beside a Success code as a
// broken reply.
void NetworkModelBase::MarkCancelled(ApiResult& response) {
    response.ResultCode = ResultCode::NoAnswer;
    response.Error = Share(Kestrel::Network::ErrorObject{.ErrorType = Kestrel::Network::ApiErrorType::NetworkError});
}

bool NetworkModelBase::FollowReaction(ReactionType type, const std::string& jumpSceneName) {
    std::optional<SceneName> scene;
    if (type == ReactionType::MoveTitle) {
        scene = SceneName::Title;
    } else if (type == ReactionType::JumpScene) {
        scene = ParseEnum<SceneName>(jumpSceneName);
    } else if (type != ReactionType::None) {
        throw std::logic_error(fmt::format("未知のcaseです。 case {0}", static_cast<int>(type)));
    }
    if (scene) {
        GameManager::ChangeScene(*scene);
    }
    return scene.has_value();
}

} // namespace Quor
