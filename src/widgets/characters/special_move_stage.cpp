/*
 * Plays an agent's special move on a stage opened over the current screen. `Play` looks the move
 * up, blocks the back key, opens the stage and loads the move's template, then hands over to
 * `Perform`, which clones the template and follows its start and end streams. The stage and the
 * caller's screen are switched together, so one shows while the other is hidden.
 */
#include "widgets/characters/special_move_stage.h"

#include "app/dialogs/custom_dialog.h"
#include "app/dialogs/dialog_const.h"
#include "app/input_guard.h"
#include "base/scope_guard.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphics/text.h"
#include "framework/assets/remote_asset_utility.h"
#include "masterdata/queries/agents.h"
#include "protocol/schema/special_skills.h"
#include "protocol/schema/veyras.h"
#include "rules/queries/skills.h"
#include "rules/text/text_manager.h"
#include "widgets/characters/model_controller.h"
#include "widgets/characters/special_move_cut_in.h"

namespace Quor {

REGISTER_COMPONENT(SpecialMoveStage);

Task<bool> SpecialMoveStage::Play(int veyraId, SpecialMoveCues cues) {
    const MasterData::Veyra veyra = MasterUtility::GetVeyra(veyraId);
    const MasterData::SpecialSkill special = MasterUtility::GetSpecialSkill(veyra.SpecialSkill());
    // The move is looked up before the agent is known to be valid, so both results are checked
    // here, before anything opens.
    if (!veyra.IsValid() || !special.IsValid()) {
        co_return false;
    }
    const Disposable noBackKey = InputGuard::BlockBackKey();
    const auto stage = co_await CustomDialog<SpecialMoveStage>::Open();

    const ModelController::TemplateHandle load = ModelController::ResourceLoadOugi(special.Prefab());
    // Set up before the load is awaited, so the handle is released on each way out from here, a
    // failed load included.
    const ScopeGuard release([load] { Kestrel::RemoteAssetUtility::ReleaseHandle(load); });
    const Ref<Node> original = co_await load;
    if (!original) {
        co_return false;
    }
    if (cues.OnLoaded) {
        co_await cues.OnLoaded();
    }
    co_await stage->Perform(original, TextManager::Get(veyra.Name()), cues);
    co_return true;
}

Ref<Canvas> SpecialMoveStage::RootCanvas() const {
    return _rootCanvas;
}

Task<> SpecialMoveStage::OnOpen() {
    GetNode()->SetTag(DialogConst::Tag);
    // Stays invisible while the move loads; `Perform` reveals it when the move reports its start.
    SetVisible(false);
    return {};
}

/// The move fades the screen out before it reports its start and its end, which hides both changes of scenery.
Task<> SpecialMoveStage::Perform(Ref<Node> original, std::string agentName, SpecialMoveCues cues) {
    const auto showStage = [&](bool isShown) {
        SetVisible(isShown);
        if (cues.SetScreenVisible) {
            cues.SetScreenVisible(!isShown);
        }
    };
    _agentName->SetText(std::move(agentName));
    const Ref<SpecialMoveCutIn> move = CloneWhileOpen(original, _set)->GetComponent<SpecialMoveCutIn>();
    // Taken before the move plays, so that a start reported at once is not missed.
    const Task<Unit> started = move->StartTimelineObservable().ToTask();
    move->PlayBuyCharacter();
    co_await started;
    showStage(true);
    co_await move->EndTimelineObservable();
    showStage(false);
}

void SpecialMoveStage::SetVisible(bool isVisible) {
    _rootCanvasGroup->Alpha = isVisible ? 1 : 0;
    _trimmings->SetActive(isVisible);
}

} // namespace Quor
