#include "outgame/home/home_model.h"

#include "app/game_manager.h"
#include "engine/scene/scenes.h"
#include "network/endpoints/home.h"

namespace Quor {

REGISTER_COMPONENT(HomeModel);

void HomeModel::Initialize() {
    _initializing.Begin();
    GameManager::IsLoaded().Subscribe(this, [this] { IsInitialized = true; });
}

void HomeModel::TransitionTitle() {
    GameManager::ChangeScene(SceneName::Title);
}

// Any call may have changed the badges.
void HomeModel::Update() {
    NetworkModelBase::Update();
    if (IsInitialized && _chapterMaster.IsValid() && CalledApi() && _homeRefresh.IsDone()) {
        _homeRefresh = GetHomeInfo();
    }
}

Task<> HomeModel::GetHomeInfo() {
    co_await WaitForTurn();
    if (Scenes::Active()->Name == EnumName(SceneName::Home)) {
        co_await RequestGetHomeInfo();
    }
}

Task<int> HomeModel::RequestGetHomeInfo() {
    const auto [response, ok] = co_await CallApi(Server::Home::HomeGetHomeInfoPost);
    // Also after a failure, so that the next call sets off another refresh.
    FinishCallApi();
    if (!ok) {
        co_return response.ResultCode;
    }
    UpdateHome(response.Data);
    co_return 0;
}

} // namespace Quor
