/*
 * Joins the ability model to its view. Initialize starts both and returns before the binding is
 * done; BindWhenReady waits for readiness, forwards clicks to the model, lets the model run the
 * view's roulette, and redraws when the level-up count reports a change.
 */
#include "outgame/characters/abilities/ability_presenter.h"

#include "outgame/characters/abilities/ability_model.h"
#include "outgame/characters/abilities/ability_view.h"
#include "protocol/local_app_const.h"
#include "widgets/dialogs/quor_dialog_utility.h"

namespace Quor {

REGISTER_COMPONENT(AbilityPresenter);

void AbilityPresenter::Initialize() {
    _initializing.Begin();
    _model->Initialize();
    _view->Initialize();
    BindWhenReady();
}

Task<> AbilityPresenter::BindWhenReady() {
    co_await WaitUntil([this] { return IsReady && _model->IsInitialized; });
    _view->OnClickLevelUpButton().Subscribe(this, [this] { _model->OnClickLevelUpButton(); });
    _view->OnClickTipsButton().Subscribe(
        this, [] { QuorDialogUtility::ShowTipsDialog(LocalAppConst::TriggerHelpScene::Ability); });
    _model->OnReinforceAbility = [view = _view](int abilityId) { return view->ReinforceAbility(abilityId); };

    // The icons must exist before the subscription below, whose handler copies levels into their
    // entries.
    _view->CreateAbilityIcons();
    _model->CountLevelUpAbility();
    _model->LevelUpAbilityCount().Subscribe(this, [this] {
        // The levels are copied first, because UpdateUI draws from that copy.
        _view->UpdateUserAbilities();
        UpdateUI();
    });
    IsInitialized = true;
}

void AbilityPresenter::UpdateUI() {
    _view->RefreshAbilityList();
    _view->RefreshAbilityUI(_model->LevelUpAbilityCount().Value());
}

} // namespace Quor
