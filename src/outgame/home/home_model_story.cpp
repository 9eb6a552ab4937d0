#include "outgame/home/home_model.h"

#include "app/dialogs/custom_dialog.h"
#include "network/endpoints/home.h"
#include "scenario/library/scenario_scene_dialog.h"

namespace Quor {

Task<> HomeModel::ShowStoryDialog() {
    const auto [response, ok] = co_await CallApi(Server::Home::HomeGetScenarioListPost);
    if (!ok) {
        co_return;
    }
    UpdateScenarioDataList(response.Data);
    const auto dialog = co_await CustomDialog<ScenarioSceneDialogView>::Open(
        Share(ScenarioSceneDialogParameter{.UserScenarioDataList = response.Data->UserScenarios}));
    OnOpenScenario.Send();
    co_await dialog->OnClickClose();
    OnCloseScenario.Send();
    co_await dialog->Close();
}

} // namespace Quor
