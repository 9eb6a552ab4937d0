/*
 * Connects the home tab's view, its model and the neighbouring tabs. Taps go from the view's
 * buttons to the model or to a presenter method, while store values and model events flow back
 * into the view's setters. Some model events are passed straight to the shell, the equipment tab
 * and the equipment model. The view must be initialized before the buttons are bound, because that
 * is when the tutorial copies of two buttons are made. The methods after the bindings end the
 * tutorials or hand requests on to the model.
 */
#include "outgame/home/home_presenter.h"

#include "engine/scene/lookup.h"
#include "engine/ui/controls/button.h"
#include "outgame/bonuses/season_pass_item_view.h"
#include "outgame/equipment/equip_model.h"
#include "outgame/equipment/equip_presenter.h"
#include "outgame/home/home_model.h"
#include "outgame/home/home_view.h"
#include "outgame/home/season_gauge_view.h"
#include "outgame/shell/base_home_model.h"
#include "outgame/shell/base_home_view.h"
#include "outgame/shop/daily/daily_pack_list_content_view.h"
#include "outgame/shop/shop_presenter.h"
#include "persistence/stores/achievement_list_data_store.h"
#include "persistence/stores/home_data_store.h"
#include "purchases/purchaser_manager.h"
#include "settings/news_board.h"

namespace Quor {

// No two of these can act in one frame: after a tap, all the game's buttons share a lock.
void HomePresenter::BindButtons() {
    const auto bind = [this](const Ref<Button>& button, std::function<void()> action) {
        button->OnClick().Subscribe(this, std::move(action));
    };
    const HomeView& view = *_view;
    bind(view.StartButton, [this] { _model->StartBattle(); });
    bind(view.SelectChapterButton, [this] { _model->SelectChapter(); });
    bind(view.ModeSelectButton, [this] { SwitchMode(); });
    bind(view.DailypackButton, [this] { _model->ShowDailyPack(); });
    bind(view.AchievementButton, [this] { ShowAchievement(false); });
    // Both arguments are false, so a tap gets past the once-a-day test and opens the dialog each
    // time.
    bind(view.BeginnerAchievementButton, [this] { ShowBeginnerAchievementDialog(false, false); });
    bind(view.MailButton, [this] { _model->ShowMailDialog(); });
    bind(view.NewsButton, [this] { _model->News()->ShowNewsDialog(); });
    bind(view.DeckButton, [this] { _model->ShowDeckDialog(); });
    bind(view.TimeBonusButton, [this] { _model->ShowTimeBonusDialog(false); });
    bind(view.MenuButton, [this] { _model->ShowMenuDialog(); });
    bind(view.SeasonMerit, HomeModel::ShowConstantSkil);
    bind(view.EventShopButton, [this] { _model->EventShopButton(); });
    bind(view.PurchaseBonusCampaignButton, [this] { _model->ShowPurchaseBonusCampaignDialog(); });
    // The gauge is captured by itself, so the callback given to the dialog does not go through
    // this presenter to refresh it.
    bind(view.Season->SeasonButton,
         [this] { _model->ShowSeasonDialog([season = _view->Season] { season->SetSeasonData(); }); });
    view.Season->SeasonPassItemView->OnClickBuyButton().Subscribe(this,
                                                                  [this] { _model->ShowPurchaseBattlePassDialog(); });
    // A tap on the copy over the mask is what ends the tutorial. The copy is bound without a check
    // since HomeView::Initialize makes it in every case, unlike the one below.
    bind(view.AchievementCloneButton, [this] { FinishAchievementTutorial(); });
    if (view.CloneButton) {
        bind(view.CloneButton, [this] { FinishTimeBonusTutorial(); });
    }
}

void HomePresenter::BindBadges() {
    // T is deduced from both the stream and the setter, so the two must agree: the time bonus
    // badge is a number and its setter takes an int, while the other setters here take a bool.
    const auto bind = [this]<class T>(const Stream<T>& source, void (HomeView::*show)(T)) {
        source.Subscribe(this, [this, show](T value) { ((*_view).*show)(value); });
    };
    const auto home = GetDataStore<HomeDataStore>();
    bind(home->IsBadgeMail, &HomeView::SetBadgeMail);
    bind(home->IsBadgeDailyPack, &HomeView::SetBadgeDailyPack);
    bind(home->IsBadgeSeasonBonus, &HomeView::SetBadgeSeason);
    bind(home->IsBadgeAchievement, &HomeView::SetBadgeAchieve);
    bind(home->IsBadgeTimeBonus, &HomeView::SetBadgeTimeBonus);
    bind(home->IsPurchaseBonusCampaign, &HomeView::SetPurchaseBonus);
    // That stream keeps no value, and the home information arrived before this tab was built.
    home->SetUserPurchaseCampaign(home->UserPurchaseBonusCampaign);
    bind(_model->News()->IsNewsBatch(), &HomeView::SetBadgeNews);

    // The event serves only as a signal; whether the icon shows is read afresh from the store each
    // time.
    GetDataStore<AchievementListDataStore>()->OnUpdateAchieveList.Subscribe(this, [this] {
        _view->SetBeginnerAchievementIcon(GetDataStore<AchievementListDataStore>()->IsActiveBeginnerMission());
    });
}

void HomePresenter::BindCallbacks() {
    const HomeModel& model = *_model;
    // The chapter is asked for when the event fires, so the view gets the one selected at that
    // moment.
    model.OnChangeChapter.Subscribe(this, [this] { _view->ShowChapter(_model->SelectedChapter()); });
    // Closing a scenario loads the figures again, which undoes the hiding done when it opened.
    // SetDeckUI itself waits until the pager is at rest.
    model.OnChangeDeck.Merge(model.OnCloseScenario).Subscribe(this, [this] { _view->SetDeckUI(false); });
    model.OnOpenScenario.Subscribe(this, [this] { _view->HideCharacterView(); });
    model.IsShowCharaAction.Subscribe(this, [this](bool isShown) { SetActiveCharacter(isShown); });
    // A restored order may have been the pass.
    model.SeasonpassAction.Merge(PurchaserManager::Instance()->Restored).Subscribe(this, [this] {
        _view->Season->SetSeasonData();
    });
    // Goes through Greet because an order can be restored at any moment: if a dialog is open or
    // the arrival run is busy, the message waits its turn.
    PurchaserManager::Instance()->Restored.Subscribe(
        this, [this] { Greet([] { return PurchaserManager::Instance()->ShowRestored(); }); });

    const Ref<BaseHomeView> shell = FindComponent<BaseHomeView>();
    // From here on the subscriber passed is the object the handler acts on, not this presenter.
    model.GoldShopAction.Subscribe(shell, [shell] {
        // Brings the shop tab into view first, then scrolls inside it to the gold section.
        shell->MoveScroll(BaseHomeModel::GetIndexByObjectType(BaseHomeModel::ObjectType::Shop));
        shell->ShopUIPresenter->ScrollGoldShop();
    });

    const Ref<EquipPresenter> equipTab = shell->EquipUIPresenter;
    // A second listener to the deck change: the one above redraws the figures on the home tab,
    // this one the party on the equipment tab.
    model.OnChangeDeck.Subscribe(equipTab, [equipTab] { equipTab->ShowPartyPlace(); });
    model.CheckPossibleEquipSynthesis.Subscribe(equipTab, [equipTab] { equipTab->UpdateSynthesisBadge(); });

    const Ref<EquipModel> equipment = FindComponent<EquipModel>();
    model.GradeUpAction.Subscribe(equipment, [equipment] { equipment->ShowGradeUpDialog(); });
    model.ChangeCharaAction.Subscribe(equipment, [equipment] { equipment->OnClickChangeChara(0); });
    model.SynthesizeAction.Subscribe(equipment, [equipment] { equipment->OnClickSynthesize(true); });
}

Task<> HomePresenter::ShowAchievement(bool isFirst) {
    // The callback lets the season gauge animate from the earlier value by the amount gained.
    return _model->ShowAchievement(
        [season = _view->Season](int gain, int before) { season->SeasonDataAnimation(gain, before); }, isFirst);
}

Task<> HomePresenter::FinishTimeBonusTutorial() {
    co_await _model->ShowTimeBonusDialog(true);
    // The mask stays up until the dialog has closed. The task can be dropped here, since with
    // false it has nothing to wait for.
    _view->PlayTimeBonusTutorial(false);
    // Comes last because the tutorial's own wait ends when this id appears in the user's record;
    // that in turn lets the arrival dialogs continue.
    co_await _model->RequestSetTriggerTutorial(HomeView::TimeBonusTutorial);
}

Task<> HomePresenter::FinishAchievementTutorial() {
    // Here the mask goes before the dialog opens, the reverse of the time bonus tutorial.
    _view->AchivementTutorial(false);
    co_await ShowAchievement(true);
    co_await _model->RequestSetTriggerTutorial(HomeView::AchievementTutorial);
}

Task<bool> HomePresenter::GetMailList(bool isHistory) {
    return _model->GetMailList(isHistory);
}

Task<bool> HomePresenter::GetAchievementReward(Missions userAchievements, bool isSkipDialog) {
    return _model->RequestGetReward(std::move(userAchievements), isSkipDialog);
}

Task<> HomePresenter::BuyDailyPackShop(DailyPackContent dailyPackContent, bool isSkipAd) {
    co_await _model->PurchaseItem(dailyPackContent, isSkipAd);
}

} // namespace Quor
