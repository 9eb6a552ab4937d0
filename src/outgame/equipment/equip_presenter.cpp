/*
 * Wires the equipment tab together: taps on the view go to the model, and changes in the model and
 * the data stores come back to the view. Initialize starts both sides, then BindWhenReady waits
 * until they are ready, subscribes to everything and fills the tab for the first time. From then
 * on Update reveals more of the grid as needed. The remaining methods are mostly short forwards
 * through which other screens move, refresh or query the tab.
 */
#include "outgame/equipment/equip_presenter.h"

#include "engine/scene/lookup.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/controls/scroll_view.h"
#include "engine/ui/graphics/text.h"
#include "engine/ui/layout/rect_transform.h"
#include "outgame/equipment/equip_model.h"
#include "outgame/equipment/equip_slot_view.h"
#include "outgame/equipment/equip_view.h"
#include "outgame/shell/base_home_presenter.h"
#include "persistence/stores/inventory_stores.h"
#include "persistence/stores/user_data_store.h"
#include "widgets/dialogs/quor_dialog_utility.h"

namespace Quor {

REGISTER_COMPONENT(EquipPresenter);

EquipPresenter::EquipPresenter() = default;

void EquipPresenter::Initialize() {
    _initializing.Begin();
    _model->Initialize();
    _view->Initialize();
    // Hands the model each slot's icon under the slot's type, ahead of the first
    // RefreshVeyraEquipIcon call in BindWhenReady.
    for (const Ref<EquipSlotView>& slot : _view->Slots) {
        _model->InitSetEquipIcon(slot->Type, slot->Icon);
    }
    // Not awaited, so Initialize can return before anything is bound. IsInitialized tells when the
    // wiring is done.
    BindWhenReady();
}

Task<> EquipPresenter::BindWhenReady() {
    co_await WaitUntil([this] { return IsReady && _model->IsInitialized && _view->IsInitialized; });
    _view->EquipUnLock();
    BindButtons();
    BindModel();
    BindStores();
    BindAgentValues();

    // The first fill comes after the bindings, so whatever these calls send already finds its
    // subscribers. The sort, filter and reveal limit reach the view before the icons are created.
    _model->RefreshVeyraEquipIcon();
    ApplySort();
    _view->CreateEquipmentIcons(_model->VeyraId());
    _view->CreateItemIcons();
    _model->RequestTutorialEquip();
    // Set last, because Update does nothing until it is true.
    IsInitialized = true;
}

void EquipPresenter::BindButtons() {
    // Wraps an action so that the lock left by a tapped empty slot is lifted after it. Actions
    // that start a task are not awaited: for the synthesis button the lock is lifted while the
    // dialog is still being handled, not once it has closed.
    const auto bind = [this](const Ref<Button>& button, std::function<void()> action) {
        button->OnClick().Subscribe(this, [this, action = std::move(action)] {
            action();
            RefreshEquipIcon();
        });
    };
    bind(_view->ChangeCharaButton, [this] { _model->OnClickChangeChara(0); });
    bind(_view->CharaGradeupButton,
         [this] { _model->ShowGradeUpDialog([view = _view](int veyraId) { view->SetGradeUpIcon(veyraId); }); });
    bind(_view->LeaderSubSwapButton, [this] { _model->OnClickLeaderSubSwapButton(); });
    bind(_view->AutoEquipButton, [this] { _model->ShowAutoEquipDialog(); });
    bind(_view->SynthesizeButton, [this] { _model->OnClickSynthesize(true); });
    bind(_view->TipsButton, [] { QuorDialogUtility::ShowTipsDialog(LocalAppConst::TriggerHelpScene::Equip); });
    // Subscribed without the wrapper, so opening the sort dialog keeps the lock on pieces that do
    // not fit the tapped slot.
    _view->EquipListSortButton->OnClick().Subscribe(this, [this] { _model->ShowEquipSortDialog(); });
    _view->OnClickEquipButtonAction.Subscribe(this, [this](int userEquipmentId) {
        // The model handles the tap first, and only then is the slot's lock lifted from the grid.
        _model->OnClickEquipIcon(userEquipmentId);
        RefreshEquipIcon();
    });
}

void EquipPresenter::BindModel() {
    const EquipModel& model = *_model;
    model.OnChangeChara.Subscribe(this, [this](int veyraId) { _view->ChangeCharaEquipIcon(veyraId); });
    // Also sent by OnClickSynthesize after its dialog, so the previews are reloaded then even if
    // the agent is the same.
    model.OnChangeEquip.Subscribe(this, [this](int veyraId) {
        _view->ChangeCharaTexture(veyraId);
        OnShouldUpdateUI.Send();
    });
    model.OnOpenCharaDetailDialog.Subscribe(this, [this] { SetActiveCharacter(false); });
    model.OnCloseCharaDetailDialog.Subscribe(this, [this] { SetActiveCharacter(true); });
    model.OnChangeSort.Subscribe(this, [this] { ApplySort(); });
    model.ClosedEquipSyntesisDialogObservable.Subscribe(this,
                                                        [] { FindComponent<BaseHomePresenter>()->UpdateEquipBadge(); });
}

void EquipPresenter::BindStores() {
    const auto equipment = GetDataStore<UserEquipmentsDataStore>();
    equipment->OnAddEquipData.Subscribe(this, [this](const EquipView::Pieces& pieces) {
        _view->AddEquipIcon(pieces);
        _view->ScrollToTop();
    });
    equipment->OnRemoveEquipData.Subscribe(this,
                                           [this](const EquipView::Pieces& pieces) { _view->RemoveEquipIcon(pieces); });
    GetDataStore<UserItemsDataStore>()->OnAddUserItem.Subscribe(this, [this] {
        _view->CreateItemIcons();
        RefreshUpgradeMarks();
    });
    // Skip(1) drops the first value, so the marks are redone only from the second one on.
    GetDataStore<UserDataStore>()->AllGold.Skip(1).Subscribe(this, [this] { RefreshUpgradeMarks(); });
}

void EquipPresenter::RefreshUpgradeMarks() {
    _view->RefreshUpgradeMarks();
    _model->RefreshVeyraEquipIcon();
}

void EquipPresenter::BindAgentValues() {
    const EquipModel& model = *_model;
    model.SetVeyraId.Subscribe(this, [this](int veyraId) {
        // Not awaited: while the pager moves, the previews wait, but the weapon icon and the party
        // place change at once.
        _view->ChangeCharaTexture(veyraId);
        _view->SetEquipmentWeaponCategoryIcon(veyraId);
        ShowPartyPlace();
    });
    model.GradeCount.Subscribe(this, [this](std::int64_t grade) { _view->SetGradeCountText(grade); });
    model.EquipmentVeyraName.Subscribe(
        this, [this](const std::string& name) { _view->EquipmentVeyraNameText->SetText(name); });
    model.HpCount.Subscribe(this, [this](int hp) { _view->HpCountText->SetText(std::to_string(hp)); });
    model.AttackCount.Subscribe(this, [this](int attack) { _view->AttackCountText->SetText(std::to_string(attack)); });
}

void EquipPresenter::ApplySort() {
    _view->OnChangeSort(EquipModel::GetEquipSortType(), _model->Filter, _model->MaxViewIcon);
}

void EquipPresenter::Update() {
    // The cheap flags are tested first, so IsRevealDue is not called before the tab is ready or
    // once every icon is shown.
    if (IsInitialized && !_view->IsEquipIconActiveAll &&
        IsRevealDue(*_view->ScrollRect, _model->EquipUpdateDelay, EquipModel::DefaultEquipUpdateDelay)) {
        // The raised limit is kept in the model, and ApplySort passes the same field to the view
        // when the sort changes.
        _model->MaxViewIcon += EquipModel::AddMaxViewIcon;
        _view->SetActiveEquipContent(_model->MaxViewIcon);
    }
}

// Must be paired with FinishMoveScroll. While IsMoving is true, ChangeCharaTexture holds its loads
// back, so without the second call new previews would not appear.
void EquipPresenter::StartMoveScroll() {
    SetActiveCharacter(true);
    _view->IsMoving = true;
}

void EquipPresenter::FinishMoveScroll() {
    _view->IsMoving = false;
}

void EquipPresenter::RebuildRootLayout() {
    RT()->RebuildLayout();
}

void EquipPresenter::RefreshEquipIcon() {
    _view->RefreshLockCategory();
}

void EquipPresenter::SetActiveCharacter(bool active) {
    _view->SetActiveCharacterView(active);
}

void EquipPresenter::UpdateUppedPlayerLevel() {
    // Slots open by player level, so a level gained can turn a lock into an empty slot.
    _view->EquipUnLock();
    _view->SetGradeCountText(_model->GradeCount.Value());
}

void EquipPresenter::UpdateVeyraStatus() {
    _model->SetVeyraStatus();
}

// Runs by itself when the agent id changes. Nothing here subscribes to the deck, so a screen that
// changes the party has to call this.
void EquipPresenter::ShowPartyPlace() {
    const EquipModel::Deck& deck = _model->DeckParam();
    _view->SetPartyPlace(deck.PlaceOf(_model->VeyraId()), deck.IsFull());
}

void EquipPresenter::UpdateSynthesisBadge() {
    _view->CheckPossibleEquipSynthesis();
}

void EquipPresenter::EquipDisassemble(EquipView::Pieces disassembleList) {
    _model->ComposeDisassemble(disassembleList);
}

bool EquipPresenter::CanSynthesisEquip() {
    // Counts again before reading, so the answer matches the current store; a changed result also
    // reaches the subscribers of the property.
    UpdateSynthesisBadge();
    return _view->CanSynthesisEquip.Value();
}

void EquipPresenter::BindEvent(Owner owner, std::function<void()> action) {
    _view->CanSynthesisEquip.Subscribe(owner, std::move(action));
}

} // namespace Quor
