/*
 * Carries a paid reinforcement from the click to its presentation. The price comes from the total
 * that CountLevelUpAbility last stored, so that has to run before the first click, and
 * OnReinforceAbility has to be set by then. After a successful call the pick is presented, and
 * then the total and the equipment screen catch up.
 */
#include "outgame/characters/abilities/ability_model.h"

#include "app/game_manager.h"
#include "app/tutorial_manager.h"
#include "base/numeric.h"
#include "engine/scene/lookup.h"
#include "network/endpoints/ability.h"
#include "outgame/equipment/equip_presenter.h"
#include "outgame/shell/shell_links.h"
#include "persistence/stores/inventory_stores.h"
#include "persistence/stores/user_data_store.h"
#include "rules/campaign_utility.h"
#include "rules/queries/player_holdings.h"

namespace Quor {

REGISTER_COMPONENT(AbilityModel);

void AbilityModel::Initialize() {
    _initializing.Begin();
    // The model reports itself ready only when the game manager has loaded, not when this method
    // returns.
    GameManager::IsLoaded().Subscribe(this, [this] { IsInitialized = true; });
}

void AbilityModel::CountLevelUpAbility() {
    int total = 0;
    for (const auto& ability : GetDataStore<UserAbilitiesDataStore>()->List.View()) {
        total += WrapToInt(ability->Level);
    }
    // Levels 3, 2 and 5 give 10; with no abilities the total is 0.
    _levelUpAbilityCount.Set(total);
}

Task<> AbilityModel::OnClickLevelUpButton() {
    const int gold = MasterUtility::CheckLevelUpAbilityGold(_levelUpAbilityCount.Value()).second;
    // The campaign is applied before the comparison, so that the player is measured against the
    // price in force. Gold equal to the cost is enough.
    const int cost = CampaignUtility::GetCalcGoldValue(CampaignUtility::TargetQuestType::AbilityEnhancement, gold);
    if (GetDataStore<UserDataStore>()->AllGold.Value() < cost) {
        co_await ShellLinks::OfferGoldShop("shop_shortage_gold");
        co_return;
    }
    const std::optional<int> abilityId = co_await RequestReinforceAbility();
    if (!abilityId) {
        // A failed call repeats the tutorial step, which only a success may end.
        TutorialManager::Instance()->RepeatCurrentTutorial();
        co_return;
    }
    co_await TutorialManager::Instance()->RequestEndTutorial();
    co_await OnReinforceAbility(*abilityId);
    CountLevelUpAbility();
    // Comes after the presentation, like the count, because changed values would reveal the pick.
    FindComponent<EquipPresenter>()->UpdateVeyraStatus();
}

Task<std::optional<int>> AbilityModel::RequestReinforceAbility() {
    const auto [response, ok] = co_await CallApi(Server::Ability::AbilityReinforceAbilityPost);
    if (!ok) {
        co_return std::nullopt;
    }
    // The stores change here, before the presentation; only the total is held back.
    UpdateUser(response.Data->User);
    UpdateSomeUserAbility(response.Data->UserAbility);
    co_return WrapToInt(response.Data->UserAbility->AbilityId);
}

} // namespace Quor
