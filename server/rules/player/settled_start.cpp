#include "server/rules/player/settled_start.h"

#include "protocol/schema/event_login_bonus_rewards.h"
#include "protocol/schema/event_login_bonuses.h"
#include "protocol/schema/shop_packs.h"
#include "server/rules/player/new_account.h"
#include "server/rules/shop/shop_packs.h"

namespace Quor::LocalServer {
namespace {

void FinishTutorials(Player& player) {
    using LocalAppConst::TriggerTutorials;
    player.User.TutorialState = TutorialEnd;
    player.Account.TriggerTutorialIds = {static_cast<int>(TriggerTutorials::TutorialTriggerTimeBonus),
                                         static_cast<int>(TriggerTutorials::Achivement)};
}

/// Tests move the clock by days and years, and no day's card may greet them.
void PostponeLoginBonus(Player& player) {
    constexpr int MonthsInCentury = 1200;
    player.User.LoginBonusReceivedAt = ToDate(player.Now).AddMonths(MonthsInCentury);
}

void FillEventLoginCards(Player& player) {
    using MasterData::EventLoginBonusReward;
    for (const auto& card : player.Data.Get<MasterData::EventLoginBonuses>()) {
        const auto days = player.Data.Get<MasterData::EventLoginBonusRewards>().Where(&EventLoginBonusReward::GroupId,
                                                                                      card.RewardGroupId());
        player.FindOrAdd(player.Account.EventLoginBonuses, &Models::UserEventLoginBonus::EventLoginBonusId, card.Id())
            ->LoginDays = std::ssize(days);
    }
}

/// A chapter's opening scene plays until it has been tried.
void TryFirstChapter(Player& player) {
    for (const auto& record : player.Account.Chapters) {
        record->ChallengeCount = 1;
    }
}

/// The stamp card and the offered news and mails greet only beginners.
void OutgrowBeginnersDays(Player& player) {
    player.User.RegisteredAt = ToDate(player.Now - (player.Data.Int("beginner_achievement_period") + 1) * Day);
}

/// It is the first in the shop until then.
void TakeWelcomePack(Player& player) {
    constexpr int WelcomePack = 104;
    const auto record = PackRecord(player, player.Data.Get<MasterData::ShopPacks>().Find(WelcomePack));
    record->ResetPurchaseCount = record->TotalPurchaseCount = 1;
}

} // namespace

// Each feature that greets a new account adds its step here.
void SettleAccount(Player& player) {
    FinishTutorials(player);
    TryFirstChapter(player);
    PostponeLoginBonus(player);
    OutgrowBeginnersDays(player);
    FillEventLoginCards(player);
    TakeWelcomePack(player);
}

} // namespace Quor::LocalServer
