/*
 * Spreads a user record over properties and derives further values from them. Subscriptions made
 * in `Initialize` recompute the level's experience bounds and the crystal and gold totals whenever
 * their sources change, so the setters never write those directly. The remaining methods answer
 * questions from the current values or hold login rewards until they have been shown.
 */
#include "persistence/stores/user_data_store.h"

#include "base/numeric.h"
#include "masterdata/master_data_manager.h"
#include "masterdata/queries/constants.h"
#include "persistence/stores/api_access_data_store.h"
#include "protocol/models/user.h"
#include "protocol/schema/player_levels.h"

#include <algorithm>

namespace Quor {
namespace {

template <class T>
void SetIfPresent(Property<T>& property, const std::optional<DateTime>& time) {
    if (time) {
        property.Set(*time);
    }
}

} // namespace

void UserDataStore::Initialize() {
    // These come before any other subscriber, who therefore finds the derived values up to date.
    Level.Skip(1).Subscribe(this, [this](int level) { FollowLevel(level); });
    KeepSum(AllCrystal, FreeCrystal, Crystal);
    KeepSum(AllGold, Gold, PremiumGold);
    DataStoreBase::Initialize();
}

// The highest level has no next one, so the limit is tested before the row `level + 1` is looked
// up. With a limit of 100, level 99 reads row 100, while level 100 gets 0.
void UserDataStore::FollowLevel(int level) {
    const auto levels = Kestrel::MasterDataManager::Tables().Get<MasterData::PlayerLevels>();
    const bool isHighest = level >= MasterUtility::GetConstInt("player_level_limit");
    NextLevelExp.Set(isHighest ? 0 : levels.Find(level + 1).Exp());
    NowLevelExp.Set(levels.Find(level).Exp());
}

// The lambda keeps references, so the three properties must live as long as the subscription;
// members of this store do. Adding in 64 bits lets the total stop at the top of the range:
// 2,000,000,000 + 500,000,000 gives 2,147,483,647.
void UserDataStore::KeepSum(Property<int>& sum, const Property<int>& first, const Property<int>& second) {
    first.Merge(second).Subscribe(this, [&] { sum.Set(SaturateToInt(std::int64_t{first.Value()} + second.Value())); });
}

void UserDataStore::Set(const Shared<Models::User>& user) {
    // Subscribers run in between and see what has been set so far, so the order matters.
    Id.Set(WrapToInt(Required(user)->Id));
    Country.Set(user->Country);
    SetProgress(*user);
    ViewId.Set(user->ViewId);

    SetIfPresent(ActionPointRecoveredAt, user->ActionPointRecoveredAt);
    // An absent time becomes the minimum, which `IsUnlockTimeBonus` reads as still locked.
    TimeBonusReceivedAt.Set(user->TimeBonusReceivedAt.value_or(DateTime::MinValue()));
    SetIfPresent(TimeBonusAdReceivedAt, user->TimeBonusAdRecoveredAt);
    SetBalances(*user);

    IsBirthDate.Set(user->IsSetBirth);
    LoginBonusReceivedDays.Set(WrapToInt(user->LoginBonusReceivedDays));
    TutorialState.Set(user->TutorialState);
    TutorialSequence.Set(WrapToInt(user->TutorialSequence));

    SetIfPresent(LastLoginAt, user->LastLoginAt);
    SetIfPresent(RouletteAdRecoveredAt, user->RouletteAdRecoveredAt);
    SetIfPresent(FreeResurrectionRecoveredAt, user->FreeResurrectionRecoveredAt);
    SetIfPresent(AdResurrectionRecoveredAt, user->AdResurrectionRecoveredAt);
    SetIfPresent(ActionPointAdRecoveredAt, user->ActionPointAdRecoveredAt);
    SetIfPresent(LoginBonusReceivedAt, user->LoginBonusReceivedAt);
    RegisteredAt.Set(user->RegisteredAt);
    SetIfPresent(AdSkipTime, user->AdPassLimitAt);
}

// The old values must be saved before the new ones overwrite them. A second record with the same
// level makes both equal, which ends `IsLevelUp`.
void UserDataStore::SetProgress(const Models::User& user) {
    BeforeLevel.Set(Level.Value());
    Level.Set(WrapToInt(user.Level));
    BeforeExp.Set(Exp.Value());
    Exp.Set(WrapToInt(user.Exp));
}

// Totals follow each single change. If paid crystals go from 5 to 10 and free ones from 20 to 0,
// `AllCrystal` passes through 30 before it settles at 10.
void UserDataStore::SetBalances(const Models::User& user) {
    ActionPoint.Set(WrapToInt(user.ActionPoint));
    MaxActionPoint.Set(WrapToInt(user.MaxActionPoint));
    Crystal.Set(WrapToInt(user.Crystal));
    FreeCrystal.Set(WrapToInt(user.FreeCrystal));
    Gold.Set(WrapToInt(user.Gold));
    PremiumGold.Set(WrapToInt(user.PremiumGold));
}

bool UserDataStore::IsLevelUp() const {
    return Level.Value() != BeforeLevel.Value();
}

int UserDataStore::GetOffsetExp() const {
    return WrappingSubtract(Exp.Value(), NowLevelExp.Value());
}

// With level bounds of 1000 and 1500 this is 500. At the highest level `NextLevelExp` is 0, and
// the negative difference becomes 0.
int UserDataStore::GetOffsetNextExp() const {
    return std::max(0, WrappingSubtract(NextLevelExp.Value(), NowLevelExp.Value()));
}

bool UserDataStore::IsUnlockTimeBonus() const {
    return TimeBonusReceivedAt.Value() != DateTime::MinValue();
}

// Without a pass end there is nothing to skip.
bool UserDataStore::IsSkipAd() const {
    const std::optional<DateTime>& passEnd = AdSkipTime.Value();
    return passEnd && ServerClock().IsBefore(*passEnd);
}

// With 30 free and 50 paid, a price of 40 takes 30 and 10, leaving 0 and 40. If only paid ones
// count, it leaves 30 and 10. A price of 100 would need 70 paid, so nothing changes.
UseCrystalParameter UserDataStore::GetWillUseCrystalInfo(int useCount, bool isPaidOnly) const {
    const int free = FreeCrystal.Value();
    const int paid = Crystal.Value();
    const int fromFree = isPaidOnly ? 0 : std::min(free, useCount);
    const int fromPaid = useCount - fromFree;
    if (fromPaid > paid) {
        return {free, paid, free, paid};
    }
    return {free, paid, free - fromFree, paid - fromPaid};
}

// An empty list also withdraws a dialog that was due.
void UserDataStore::SetIsExchangeFromItems(RecordList<Models::ItemObject> items) {
    ExchangeFromItems = std::move(items);
    IsShowExchangeItemsDialog = !ExchangeFromItems.empty();
}

// The bonuses are always replaced, but the pending ids stay until `ClearEventLoginBonucesRewards`
// empties them; only then are new ones accepted.
void UserDataStore::SetEventLoginBonuces(RecordList<Models::UserEventLoginBonus> bonuses, SharedList<int> pendingIds) {
    UserEventLoginBonus = std::move(bonuses);
    if (EventLoginBonusId.empty()) {
        EventLoginBonusId = std::move(pendingIds);
    }
}

void UserDataStore::SetLoginBonus(RecordList<Models::ItemObject> items) {
    if (LoginBonusItemObjects.empty()) {
        LoginBonusItemObjects = std::move(items);
    }
}

} // namespace Quor
