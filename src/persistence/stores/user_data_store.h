#pragma once

#include "base/date_time.h"
#include "engine/reactive/stream.h"
#include "persistence/stores/data_store.h"

namespace Quor {

/// The two crystal balances before and after a planned purchase.
struct UseCrystalParameter {
    int BeforeFreeCrystal = 0;
    int BeforePremiumCrystal = 0;
    int AfterFreeCrystal = 0;
    int AfterPremiumCrystal = 0;
};

/// The player's own record, as properties that screens can watch. Write to them only through the setters.
class UserDataStore final : public DataStoreBase {
public:
    void Initialize() override;

    /// Absent times stay as they were; only the time bonus's does not.
    void Set(const Shared<Models::User>& user);

    void SetActionPoint(int count) { ActionPoint.Set(count); }
    void SetAgePurchaseLimit(int yen) { AgePurchaseLimit.Set(yen); }
    void SetMonthlyPurchased(int yen) { MonthlyPurchased.Set(yen); }
    void SetIsOverStackLimit(int flag) { IsOverStackLimit.Set(flag); }

    /// Whether the latest record changed the level.
    bool IsLevelUp() const;
    /// The experience gained within the level, and the amount that the whole level takes.
    int GetOffsetExp() const;
    int GetOffsetNextExp() const;

    bool IsUnlockTimeBonus() const;
    bool IsSkipAd() const;

    /// Free crystals go first. For a price that cannot be paid, after equals before.
    UseCrystalParameter GetWillUseCrystalInfo(int useCount, bool isPaidOnly) const;

    void SetIsReceiveEventAchievementReward(int flag) { IsReceiveEventAchievementReward = flag; }
    void SetTriggerTutorialIds(SharedList<int> ids) { TriggerTutorialIds = std::move(ids); }
    void SetIsExchangeFromItems(RecordList<Models::ItemObject> items);
    void SetIsExchangeToItems(RecordList<Models::ItemObject> items) { ExchangeToItems = std::move(items); }
    void SetExchangeItemsDialogFlag(bool isDue) { IsShowExchangeItemsDialog = isDue; }

    /// Rewards that have not been shown yet are not overwritten by those of a later login.
    void SetEventLoginBonuces(RecordList<Models::UserEventLoginBonus> bonuses, SharedList<int> pendingIds);
    void SetLoginBonus(RecordList<Models::ItemObject> items);
    void ClearEventLoginBonucesRewards() { EventLoginBonusId.clear(); }
    void ClearLoginBonusRewards() { LoginBonusItemObjects.clear(); }

    Property<int> Id;
    Property<std::string> ViewId;
    Property<std::string> Country;
    Property<DateTime> RegisteredAt;
    Property<DateTime> LastLoginAt;
    Property<int> TutorialState;
    Property<int> TutorialSequence;

    Property<int> Level;
    Property<int> BeforeLevel;
    /// Experience counts from the start of the game. `NextLevelExp` is 0 at the highest level.
    Property<int> Exp;
    Property<int> BeforeExp;
    Property<int> NowLevelExp;
    Property<int> NextLevelExp;

    /// `Crystal` and `PremiumGold` are the paid balances.
    Property<int> Crystal;
    Property<int> FreeCrystal;
    Property<int> AllCrystal;
    Property<int> Gold;
    Property<int> PremiumGold;
    Property<int> AllGold;
    Property<int> IsOverStackLimit;

    Property<int> ActionPoint;
    Property<int> MaxActionPoint;
    /// Each of these is the time at which a stock is full again.
    Property<DateTime> ActionPointRecoveredAt;
    Property<DateTime> ActionPointAdRecoveredAt;
    Property<DateTime> RouletteAdRecoveredAt;
    Property<DateTime> FreeResurrectionRecoveredAt;
    Property<DateTime> AdResurrectionRecoveredAt;
    Property<DateTime> TimeBonusAdReceivedAt;

    Property<DateTime> TimeBonusReceivedAt;
    Property<DateTime> LoginBonusReceivedAt;
    Property<int> LoginBonusReceivedDays;

    Property<int> IsBirthDate;
    Property<int> AgePurchaseLimit;
    Property<int> MonthlyPurchased;
    /// The end of the pass that skips advertisements.
    Property<std::optional<DateTime>> AdSkipTime;

    // What the login left for the home screen to show.
    int IsReceiveEventAchievementReward = 0;
    SharedList<int> TriggerTutorialIds;
    RecordList<Models::ItemObject> ExchangeFromItems;
    RecordList<Models::ItemObject> ExchangeToItems;
    bool IsShowExchangeItemsDialog = false;
    RecordList<Models::UserEventLoginBonus> UserEventLoginBonus = EmptyList;
    SharedList<int> EventLoginBonusId = EmptyList;
    RecordList<Models::ItemObject> LoginBonusItemObjects = EmptyList;

private:
    void FollowLevel(int level);
    void KeepSum(Property<int>& sum, const Property<int>& first, const Property<int>& second);
    void SetProgress(const Models::User& user);
    void SetBalances(const Models::User& user);
};

} // namespace Quor
