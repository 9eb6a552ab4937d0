/*
 * Holds the steps that workspaces share: entering, freeing a piece from its wearer and presenting
 * a result. The parameter stored by `Enter` also carries the calls that change the player's gear,
 * so nothing else here works before it.
 */
#include "outgame/synthesis/workspaces/workspace.h"

#include "app/dialogs/common_dialog.h"
#include "app/game_manager.h"
#include "outgame/synthesis/dialogs/equip_synthesis_result_dialog.h"
#include "outgame/synthesis/workshop_grid.h"
#include "persistence/stores/inventory_stores.h"
#include "protocol/schema/veyras.h"
#include "rules/queries/player_holdings.h"
#include "rules/queries/texts.h"
#include "rules/text/text_manager.h"
#include "widgets/dialogs/quor_dialog_utility.h"

namespace Quor {

Workspace::Workspace() = default;

void Workspace::Enter(Shared<EquipSynthesisDialogParameter> param) {
    // Set before `StartOver`, which may read it, as the gear workspace does for its sort type.
    _param = std::move(param);
    GetNode()->SetActive(true);
    StartOver();
    OnEnter();
}

Task<Workspace::Piece> Workspace::RemoveEquipment(int userEquipmentId) {
    const auto store = GetDataStore<UserEquipmentsDataStore>();
    const int wearer = static_cast<int>(store->GetUserEquipment(userEquipmentId)->EquipUserVeyraId);
    if (wearer > 0) {
        const std::string name = VeyraExtensions::GetName(MasterUtility::GetVeyraByUserVeyraId(wearer));
        const auto question = co_await CommonDialog::OpenConfirmDialog(
            TextManager::Get("not_possession_character_title"), TextManager::Format("synthesis_equipped_text", name),
            {}, {}, {}, Size::Small);
        // The request goes out only after a yes, and the question stays open until it is answered.
        const bool isOff = co_await question->OnAnswer(/*isModalClickable=*/true) &&
                           co_await _param->OnTakeOffEquipment(wearer, userEquipmentId);
        // Runs after a refusal as well, where it redraws the piece unchanged.
        _grid->Renew(store->GetUserEquipment(userEquipmentId));
        co_await question->Close();
        if (!isOff) {
            co_return nullptr;
        }
    }
    // Looked up again, as taking the piece off may have changed its entry in the store.
    co_return store->GetUserEquipment(userEquipmentId);
}

Task<> Workspace::ShowResult(Shared<EquipSynthesisResultDialogParameter> result, std::function<void()> refresh) {
    auto stage = co_await CustomDialog<EquipSynthesisResultDialogView>::Open(result);
    co_await stage->OnDismiss();
    refresh();
    co_await stage->Close();
    stage.Dispose();
    // `result` is held by this coroutine, so its items can still be read after the stage is gone.
    if (!result->ReturnItemList.empty()) {
        co_await QuorDialogUtility::ShowDetailGetDialog(result->ReturnItemList);
        co_await GameManager::CheckItemStackLimitOverDialog();
    }
}

} // namespace Quor
