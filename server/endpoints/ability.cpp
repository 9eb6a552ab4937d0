/*
 * Raises one ability, drawn by the server's dice, by one level for gold. The handler gathers the
 * abilities that can still rise, finds the price by the number of levels gained so far, takes the
 * payment and then draws.
 */
#include "protocol/schema/abilities.h"
#include "protocol/schema/ability_levels.h"
#include "protocol/schema/ability_specs.h"
#include "server/endpoint.h"
#include "server/rules/player/new_account.h"
#include "server/rules/rewards/deeds.h"
#include "server/rules/tables/campaigns.h"

namespace Quor::LocalServer {
namespace {

using namespace Models;

bool CanRise(const Player& player, const MasterData::Ability& ability) {
    const bool awaitsTimeBonus =
        ability.Id() == player.Data.Int("time_bonus_ability_id") && !player.User.TimeBonusReceivedAt;
    const auto owned = FindBy(player.Account.Abilities, &UserAbility::AbilityId, ability.Id());
    // An ability not yet owned counts as level 0. One owned at level 3 needs a row for level 4 or
    // above, so an ability at its highest level drops out.
    const auto isHigherLevel = [&](const MasterData::AbilitySpec& spec) {
        return spec.AbilityId() == ability.Id() && spec.Level() > (owned ? owned->Level : 0);
    };
    return ability.Weight() > 0 && !awaitsTimeBonus &&
           player.Data.Get<MasterData::AbilitySpecs>().First(isHigherLevel).IsValid();
}

// The sum over the owned abilities selects the price row: levels 2, 3 and 1 lead to the row whose
// `Times` is 6.
int LevelTotal(const Player& player) {
    int total = 0;
    for (const auto& ability : player.Account.Abilities.View()) {
        total += static_cast<int>(ability->Level);
    }
    return total;
}

ReinforceAbilityResponse ReinforceAbility(Player& player) {
    const auto candidates =
        player.Data.Get<MasterData::Abilities>().Where([&](const auto& row) { return CanRise(player, row); });
    const auto price =
        player.Data.Get<MasterData::AbilityLevels>().First(&MasterData::AbilityLevel::Times, LevelTotal(player));
    // Checked before the payment, so that no gold goes when nothing can rise or the price table
    // has no row for this total.
    Require(!candidates.empty() && price.IsValid(), Code::AbilityCannotReinforce);
    player.Spend(LocalAppConst::ItemId::FreeGold,
                 Discounted(player, price.RequireGold(), CampaignType::Gold, TargetQuestType::AbilityEnhancement));
    // The tutorial's last deed. Were the client's own report lost, it would ask for this once more.
    player.User.TutorialState = TutorialEnd;

    auto reply = player.Report<ReinforceAbilityResponse>();
    // The draw may hit an ability the player does not own, which is then added before its level
    // goes up.
    reply.UserAbility =
        player.FindOrAdd(player.Account.Abilities, &UserAbility::AbilityId, player.Dice.Pick(candidates).Id());
    ++reply.UserAbility->Level;
    CountDeed(player, Deed::RaiseAbility);
    return reply;
}

const Endpoints AbilityEndpoints{{"/ability/reinforce_ability", ReinforceAbility}};

} // namespace
} // namespace Quor::LocalServer
