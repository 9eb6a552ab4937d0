/*
 * Runs the mission dialog, collects mission rewards, and carries the player to the place a mission
 * points at. ShowAchievement fetches the list into the data store, opens the dialog on the stored
 * copy and stays subscribed to it until it finishes. A chosen mission goes to TransitionChallenge,
 * which selects a footer tab and leaves the finer target to JumpOnHome, JumpOnEquipment or a
 * signal. Daily points taken in the dialog raise the shared season count.
 */
#include "outgame/home/home_model.h"

#include "app/dialogs/custom_dialog.h"
#include "app/game_manager.h"
#include "base/text.h"
#include "engine/scene/lookup.h"
#include "masterdata/queries/constants.h"
#include "network/endpoints/achievement.h"
#include "outgame/achievements/achievement_list_dialog.h"
#include "outgame/shell/footer/footer_model.h"
#include "outgame/shell/header/header_model.h"
#include "persistence/stores/achievement_list_data_store.h"
#include "persistence/stores/home_data_store.h"
#include "persistence/stores/reply_stores.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/schema/achievements.h"
#include "widgets/dialogs/quor_dialog_utility.h"

namespace Quor {
namespace {

void StoreRewards(const Shared<Models::ReceiveAchievementRewardsResponse>& reply) {
    StoreWriters::UpdatePossessions(*reply);
    StoreWriters::UpdateAchievementList(reply);
    const auto shopList = GetDataStore<ShopListDataStore>()->GetShopListResponse();
    // Pack lists missing from the reply keep their stored values; overwriting them unconditionally
    // would lose the shop's current packs.
    if (reply->ShopPacks) {
        shopList->ShopPacks = reply->ShopPacks;
    }
    if (reply->UserShopPacks) {
        shopList->UserShopPacks = reply->UserShopPacks;
    }
}

} // namespace

Task<bool> HomeModel::GetAchievementList() {
    const auto [response, ok] = co_await CallApi(Server::Achievement::AchievementGetUserAchievementsPost);
    if (ok) {
        UpdateAchievementList(response.Data);
    }
    co_return ok;
}

Task<> HomeModel::ShowAchievement(SeasonGaugeAction onSeasonRewardGaugeAction, bool isFirst) {
    // The event check comes first, so when it gives true the list is not even requested.
    if (co_await IslivingEvent() || !co_await GetAchievementList()) {
        co_return;
    }
    const auto dialog = co_await CustomDialog<AchievementListDialogView>::Open(Share(AchievementListDialogParameter{
        .Response = GetDataStore<AchievementListDataStore>()->GetAchievementListResponse(),
        .IsShowStampTab = isFirst,
    }));
    // The handlers belong to this one showing of the dialog, and the group lets them be dropped
    // together once it has finished.
    SubscriptionGroup whileOpen;
    whileOpen += dialog->AchievementDisp.Subscribe(this, [this](Mission mission) { TransitionChallenge(mission); });
    whileOpen += dialog->OnGetDailyPoint.Subscribe(this, [this, onSeasonRewardGaugeAction](int points) {
        // The callback wants the count before the gain, so it has to run ahead of the addition.
        // With 120 points and a gain of 30 it receives (30, 120), and the count then becomes 150.
        // The count rises even when no callback was given.
        if (onSeasonRewardGaugeAction) {
            onSeasonRewardGaugeAction(points, _seasonPoint);
        }
        _seasonPoint += points;
    });
    whileOpen += dialog->OnDayEnded.Subscribe(this, [this, view = dialog.View()] { RenewAchievements(view); });

    co_await dialog->OnFinished();
    // The badge is worked out from the dialog's own state, so this is read before the dialog is
    // closed.
    GetDataStore<HomeDataStore>()->SetIsBadgeAchievement(dialog->IsHasNotBeenTakenAchievement());
    whileOpen.Clear();
    co_await dialog->Close();
}

Task<> HomeModel::RenewAchievements(Ref<AchievementListDialogView> dialog) {
    // The dialog may have been closed while the request was under way, so its state is checked
    // after the await and not before.
    if (co_await GetAchievementList() && dialog->State() == DialogState::Open) {
        dialog->Renew(GetDataStore<AchievementListDataStore>()->GetAchievementListResponse());
    }
}

void HomeModel::TransitionChallenge(const Mission& userAchievement) {
    using Scene = LocalAppConst::AchievementDialogJumpSceneType;
    const MasterData::Achievement row = UserAchievements::RowOf(userAchievement);
    // Both jump columns are text in the master data. Text that is not a number counts as 0 instead
    // of failing.
    const int subTarget = TryParseInt(row.SubTarget()).value_or(0);
    const Ref<FooterModel> footer = FindComponent<FooterModel>();
    switch (static_cast<Scene>(TryParseInt(row.JumpScene()).value_or(0))) {
    case Scene::Home:
        // The tab is selected before the finer jump, so that dialogs and signals come after the
        // switch. The same order holds for the shop and equipment.
        footer->SelectHome();
        return JumpOnHome(subTarget);
    case Scene::Shop:
        footer->SelectShop();
        if (subTarget == static_cast<int>(LocalAppConst::ShopSubJumpSceneType::Gold)) {
            GoldShopAction.Send();
        }
        return;
    case Scene::Equipment:
        footer->SelectEquip();
        return JumpOnEquipment(subTarget);
    case Scene::Ability:
        return footer->SelectAbility();
    case Scene::Event:
        return footer->SelectEvent();
    case Scene::None:
        return;
    }
}

void HomeModel::JumpOnHome(int subTarget) {
    using Target = LocalAppConst::HomeSubJumpSceneType;
    // The dialogs started here are not awaited: this is a plain function called from a signal
    // handler, which cannot suspend.
    switch (static_cast<Target>(subTarget)) {
    case Target::Daily:
        ShowDailyPack();
        break;
    case Target::SeasonPass:
        ShowSeasonDialog([this] { SeasonpassAction.Send(); });
        break;
    case Target::LoginBonus:
        ShowLoginBonusDialog(false);
        break;
    case Target::RecoveryActionPoint:
        FindComponent<HeaderModel>()->ShowRecoveryActionPointDialog(false);
        break;
    case Target::None:
        break;
    }
}

void HomeModel::JumpOnEquipment(int subTarget) {
    using Target = LocalAppConst::EquipSubJumpSceneType;
    switch (static_cast<Target>(subTarget)) {
    case Target::GladeUp:
        return GradeUpAction.Send();
    case Target::Select:
        return ChangeCharaAction.Send();
    case Target::Synthesis:
        return SynthesizeAction.Send();
    case Target::None:
        return;
    }
}

Task<bool> HomeModel::RequestGetReward(Missions userAchievements, bool isSkipDialog) {
    Models::ReceiveAchievementRewardsRequest request;
    for (const Mission& mission : userAchievements) {
        request.AchievementIds.push_back(static_cast<int>(mission->AchievementId));
    }
    const auto [response, ok] =
        co_await CallApi(Server::Achievement::AchievementReceiveAchievementRewardsPost, request);
    if (!ok) {
        co_return false;
    }
    // The rewards are stored before any dialog is shown, so the stores are already up to date
    // while the player looks at the gains.
    StoreRewards(response.Data);
    // Skipping leaves out both dialogs, yet the result is still true, because it tells whether the
    // server granted the rewards. With no items in the reply, only the unlock step runs.
    if (!isSkipDialog) {
        if (!response.Data->ReceiveItems.empty()) {
            co_await QuorDialogUtility::ShowDetailGetDialog(response.Data->ReceiveItems);
        }
        co_await GameManager::ShowUnlockEquipDialog();
    }
    co_return true;
}

bool HomeModel::IsShowLoginBeginnerAchievement(DateTime now) const {
    const DateTime registeredAt = GetDataStore<UserDataStore>()->RegisteredAt.Value();
    // Date() drops the time of day, so the period ends at a midnight. With a constant of 7,
    // someone registered on 1 May at 15:00 gets true up to 8 May 00:00 and false from then on.
    return registeredAt.AddDays(MasterUtility::GetConstInt("beginner_achievement_period")).Date() >= now;
}

} // namespace Quor
