/*
 * Sets up the out-game shell and wires the pager, tabs and balances together. Initialize prepares
 * the model and view, registers the tabs and starts a wait that outlives the call. Once the scene,
 * model and view are ready, FinishSetUpWhenReady releases the tabs, subscribes to the pager and
 * opens the home page. From then on pager events reach both the model and the tabs, and changes of
 * size, balance or tab state mark or refit what they touch. GetDataAsync runs the model's start
 * requests separately.
 */
#include "outgame/shell/base_home_presenter.h"

#include "app/dialogs/common_dialog.h"
#include "app/tutorial_manager.h"
#include "engine/reactive/streams.h"
#include "engine/render/screen.h"
#include "engine/ui/controls/button.h"
#include "masterdata/system_voice.h"
#include "outgame/characters/abilities/ability_presenter.h"
#include "outgame/equipment/equip_presenter.h"
#include "outgame/events/event_presenter.h"
#include "outgame/home/home_presenter.h"
#include "outgame/shell/base_home_view.h"
#include "outgame/shop/shop_presenter.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/local_app_const.h"
#include "rules/text/text_manager.h"
#include "sound/sound_manager.h"

namespace Quor {

REGISTER_COMPONENT(BaseHomePresenter);

BaseHomePresenter::BaseHomePresenter() = default;

void BaseHomePresenter::Initialize() {
    _initializing.Begin();
    _model->Initialize();
    _view->Initialize();
    _model->SetBaseHomePresenter(this);
    RegisterTutorialTargets();
    AdoptTabs();
    FinishSetUpWhenReady();
}

// The order must match ObjectType, since positions in this list serve as tab indices in AdoptTabs
// and GetObjectTypeByPresenter.
std::vector<Ref<HomeUIPresenterBase>> BaseHomePresenter::Tabs() const {
    return {_view->ShopUIPresenter, _view->EquipUIPresenter, _view->HomeUIPresenter, _view->AbilityUIPresenter,
            _view->EventUIPresenter};
}

void BaseHomePresenter::RegisterTutorialTargets() {
    using Step = TutorialManager::TutorialType;
    TutorialManager::Instance()->SetTutorialButtonList({{Step::GoToBattle, _goToBattleButton},
                                                        {Step::GoToEquip, _equipButton},
                                                        {Step::GoToAbility, _abilityButton},
                                                        {Step::GetAbility, _getAbilityButton},
                                                        {Step::GoToHome, _homeButton}});
}

void BaseHomePresenter::AdoptTabs() {
    for (int index = 0; const Ref<HomeUIPresenterBase>& tab : Tabs()) {
        _model->SetBaseObject(GetObjectTypeByIndex(index++), tab);
        // One tab's request marks all five as stale, the sender included, because they draw on
        // shared stores.
        tab->OnShouldUpdateUI.Subscribe(this, [this] {
            for (const Ref<HomeUIPresenterBase>& stale : Tabs()) {
                stale->ShouldUpdateUI = true;
            }
        });
    }
    _view->EquipUIPresenter->ShouldUpdateUI = true;
    Streams::ValueChanges(Screen::Size).Subscribe(this, [this] { FitTabs(); });
}

void BaseHomePresenter::FitTabs() {
    for (const Ref<HomeUIPresenterBase>& tab : Tabs()) {
        tab->SetSize(_view->RT);
    }
    // IsInitialized is set at the end of the set-up, so a change of size before then resizes the
    // tabs without realigning the pager.
    if (IsInitialized) {
        _view->Realign();
    }
}

Task<> BaseHomePresenter::FinishSetUpWhenReady() {
    // IsReady comes from the scene, the other two from the model and view. If one of them stays
    // false, the tabs are not released and the home page is not opened.
    co_await WaitUntil([this] { return IsReady && _model->IsInitialized && _view->IsInitialized; });
    for (const Ref<HomeUIPresenterBase>& tab : Tabs()) {
        tab->IsReady = true;
    }
    // Subscribed before the first move, so that the pager's events from that move are not missed.
    FollowPager();
    _model->ChangeActiveBaseObject(ObjectType::Home, true);
    // Runs the arrival work for the first page directly. _lastObjectType starts as Home, so no
    // leaving work for the shop or equipment is done.
    _model->ChangeActiveBaseContent(BaseHomeModel::GetIndexByObjectType(ObjectType::Home));

    _model->SetActiveShopBadge();
    _model->SetActiveEquipBadge();
    _view->ShopUIPresenter->ContentObject()->SetActive(true);
    _model->UpdateShopContent();
    FollowBalances();
    _model->SetActiveEquipBadgeEvent();
    IsInitialized = true;
}

void BaseHomePresenter::FollowPager() {
    _view->OnChangeScrollIndex.Subscribe(this, [this](int index) { OnChangeScrollIndex.Send(index); });
    // The same pager event goes to the model with its index, and below to the tabs without one.
    // The model activates the pages around the index, while a tab does its own work for the move.
    _view->OnUpdateMoveScroll.Subscribe(this, [this](int index) { _model->ChangeActiveAroundBaseContent(index); });
    _view->OnFinishMoveScroll.Subscribe(this, [this](int index) { _model->ChangeActiveBaseContent(index); });
    for (const Ref<HomeUIPresenterBase>& tab : Tabs()) {
        _view->OnStartMoveScroll.Subscribe(tab, [tab] { tab->StartMoveScroll(); });
        _view->OnUpdateMoveScroll.Subscribe(tab, [tab] { tab->UpdateMoveScroll(); });
        _view->OnFinishMoveScroll.Subscribe(tab, [tab] { tab->FinishMoveScroll(); });
    }
}

void BaseHomePresenter::FollowBalances() {
    const auto user = GetDataStore<UserDataStore>();
    // Either balance marks the shop and ability tabs as stale. They are flagged rather than
    // redrawn here.
    user->AllGold.Merge(user->AllCrystal).Subscribe(this, [this] {
        _view->ShopUIPresenter->ShouldUpdateUI = true;
        _view->AbilityUIPresenter->ShouldUpdateUI = true;
    });
}

Task<bool> BaseHomePresenter::GetDataAsync() {
    try {
        // The requests run one after another in this order. If the shop list gives a code other
        // than 0, the event, season and campaign requests are not sent, but the home data already
        // stored stays.
        for (const auto request : {&BaseHomeModel::RequestGetHomeInfo, &BaseHomeModel::RequestGetShopList,
                                   &BaseHomeModel::RequestGetEventList, &BaseHomeModel::RequestGetSeasonData,
                                   &BaseHomeModel::RequestGetCampaignList}) {
            if (co_await ((*_model).*request)() != 0) {
                co_return false;
            }
        }
    } catch (const std::exception&) {
        // The wait may outlast this component, and an exception that arrives after its destruction
        // is not worth a log entry. The result is false either way.
        if (!IsDestroyed()) {
            Log::CurrentException("fetching the start data");
        }
        co_return false;
    }
    // Reached when all five have succeeded. A failure returns earlier and skips it.
    BaseHomeModel::FinishCallApi();
    co_return true;
}

void BaseHomePresenter::ChangeActiveBaseObject(ObjectType type) {
    using Voice = SystemVoiceConstants::SystemVoiceType;
    // Indexed by page, so it must follow ObjectType. Equip and Home have no voice and change
    // silently.
    constexpr std::optional<Voice> TabVoices[BaseHomeView::TotalUI] = {Voice::ShopVoice, std::nullopt, std::nullopt,
                                                                       Voice::AbilityVoice, Voice::EventSelectVoice};
    if (const auto voice = TabVoices[BaseHomeModel::GetIndexByObjectType(type)]) {
        SoundManager::Instance()->PlaySystemVoice(*voice);
    }
    _model->ChangeActiveBaseObject(type, false);
}

// An index outside the pages gives the shop's help, because GetObjectTypeByIndex falls back to the
// shop.
LocalAppConst::TriggerHelpScene BaseHomePresenter::GetHelpTypeByIndex(int index) {
    using enum LocalAppConst::TriggerHelpScene;
    return std::array{Shop, Equip, Home, Ability, Event}[static_cast<int>(GetObjectTypeByIndex(index))];
}

Ref<HomeUIPresenterBase> BaseHomePresenter::GetObjectTypeByPresenter(ObjectType type) const {
    // As unsigned, a negative value becomes very large, so one comparison rejects both ends.
    // Unlike GetObjectTypeByIndex, this gives null instead of the shop.
    const auto index = static_cast<unsigned>(type);
    return index < BaseHomeView::TotalUI ? Tabs()[index] : nullptr;
}

void BaseHomePresenter::SetActiveForMainCanvas(bool active) {
    _view->SetActiveForMainCanvas(active);
}

Task<bool> BaseHomePresenter::ComfirmBackTitleDialog() {
    // This is a plain function that returns the dialog's task, so the sound plays at the call
    // itself.
    SoundManager::Instance()->SE()->Play(SoundDefine::SEType::Ok);
    return CommonDialog::ShowConfirmDialog(TextManager::Get("back_title_dialog_title_text"),
                                           TextManager::Get("back_title_dialog_message_text"), {}, Size::Small);
}

} // namespace Quor
