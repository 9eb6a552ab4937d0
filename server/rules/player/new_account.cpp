/*
 * Builds a playable account out of a blank one. The round and the user's basic values come first,
 * as the gifts and records after them rely on the level, the action point maximum and the ids. A
 * deployment may then settle the account, and the scenario's head start follows, so its values win
 * over those set before. The tutorial state is final only after that, and it decides whether the
 * leader's weapon comes off.
 */
#include "server/rules/player/new_account.h"

#include "protocol/schema/initial_items.h"
#include "protocol/schema/initial_veyras.h"
#include "protocol/schema/player_levels.h"
#include "protocol/schema/stages.h"
#include "server/rules/battle/battle_plan.h"
#include "server/rules/battle/chapters.h"
#include "server/rules/player/rounds.h"
#include "server/rules/player/settled_start.h"
#include "server/rules/rewards/deeds.h"
#include "server/secrets.h"

namespace Quor::LocalServer {
namespace {

using namespace MasterData;

constexpr std::size_t ViewIdLength = 9;
constexpr const char* HomeCountry = "JP";

void SetUpUser(Player& player) {
    Models::User& user = player.User;
    user.ViewId = NewCode(ViewIdLength);
    user.Country = HomeCountry;
    user.Comment = "";
    user.RegisteredAt = ToDate(player.Now);
    user.Level = 1;
    user.MaxActionPoint = player.Data.Get<PlayerLevels>().Find(1).ActionPoint();
    // Needs the new maximum in place, since a count below the maximum would start a refill.
    player.SetActionPoints(user.MaxActionPoint);

    user.TutorialState = TutorialStart;
}

void GiveStartingSet(Player& player) {
    for (const InitialVeyra& row : player.Data.Get<InitialVeyras>()) {
        player.GiveVeyra(row.VeyraId());
    }
    for (const InitialItem& row : player.Data.Get<InitialItems>()) {
        player.Give(row.ItemId(), row.ItemCount());
    }

    // Relies on GiveVeyra having added the records in table order: the first row of InitialVeyras
    // leads the party, so the table needs at least one. With a single row the second place is 0.
    const auto& veyras = player.Account.Veyras;
    Models::UserParty& party = *player.Account.Party;
    party.Id = ++player.Account.LastRecordId;
    party.UserId = player.User.Id;
    party.UserVeyraId1 = veyras.at(0)->Id;
    party.UserVeyraId2 = veyras.size() > 1 ? veyras.at(1)->Id : 0;
}

/// The tutorial has the player put it on.
void TakeOffLeadersWeapon(Player& player) {
    const auto weapon =
        FindBy(player.Account.Equipments, &Models::UserEquipment::EquipUserVeyraId, player.Account.Party->UserVeyraId1);
    if (weapon) {
        // Undoes the two fields that GiveVeyra set. The piece itself stays in the account.
        weapon->EquipUserVeyraId = 0;
        weapon->SlotNumber = 0;
    }
}

void GiveHeadStart(Player& player, const HeadStart& start) {
    // Gives the total experience of the wanted level, so GiveExp climbs there level by level and
    // hands out each reward on the way.
    player.Give(LocalAppConst::ItemId::Exp, player.Data.Get<PlayerLevels>().Find(start.Level).Exp());
    for (const auto& item : start.Items) {
        player.Give(item.ItemId, item.ItemCount, item.ItemAttribute);
    }
    for (const int chapterId : start.ClearedChapters) {
        const int stageCount = static_cast<int>(StagesOf(player.Data, chapterId).size());
        const Models::BattleLog log{.ClearTime = LocalAppConst::ResumeTime, .EnemyHitCount = 1};
        RecordWin(player, chapterId, stageCount, log, ClearRank::RankD);
    }
    // These are final amounts, not additions, so they come after the gifts, level rewards and wins
    // that may change the same balances. A value the scenario leaves out keeps what the account
    // has by now.
    player.User.Gold = start.Gold.value_or(player.User.Gold);
    player.User.FreeCrystal = start.Crystals.value_or(player.User.FreeCrystal);
    player.SetActionPoints(start.ActionPoint.value_or(player.User.ActionPoint));
    player.User.TutorialState = start.TutorialState.value_or(player.User.TutorialState);
    if (start.LoginBonusDays) {
        player.User.LoginBonusReceivedDays = *start.LoginBonusDays;
        player.User.LoginBonusReceivedAt = ToDate(player.Now);
    }
    if (start.AgeInDays) {
        // Replaces the registration date from SetUpUser or SettleAccount: an age of 3 gives the
        // moment three days before now.
        player.User.RegisteredAt = ToDate(player.Now - *start.AgeInDays * Day);
    }
    for (const StagedDeed& done : start.Deeds) {
        CountDeed(player, static_cast<Deed>(done.Deed), done.Times, done.Subject);
    }
}

} // namespace

void SetUpNewAccount(Player& player) {
    TurnRound(player);
    SetUpUser(player);
    GiveStartingSet(player);
    OpenChapters(player);
    if (player.Deployment.SettlesAccounts) {
        SettleAccount(player);
    }
    GiveHeadStart(player, player.Scenario.Account);
    if (player.User.TutorialState != TutorialEnd) {
        TakeOffLeadersWeapon(player);
    }
}

} // namespace Quor::LocalServer
