#pragma once

#include "app/network/network_model_base.h"
#include "engine/engine.h"
#include "framework/core/initialization_guard.h"

namespace Quor {

class RecoveryActionPointDialogView;
class UserDataStore;

/// What the header shows, and the refill of action points. The points are never counted here: they follow from the
/// time at which the server says they are full.
class HeaderModel final : public NetworkModelBase {
public:
    struct ActionPointData {
        int Now = 0;
        int Max = 0;
        bool operator==(const ActionPointData&) const = default;
    };

    /// All three amounts count from the start of the game.
    struct ExpData {
        int Now = 0;
        int Next = 0;
        int Old = 0;
        int Level = 0;
        bool operator==(const ExpData&) const = default;
    };

    struct RecoveryActionPointTimeData {
        int Minute = 0;
        int Second = 0;
        bool operator==(const RecoveryActionPointTimeData&) const = default;
    };

    void Initialize() override;

    Stream<int> PlayerLevel() const;
    Stream<int> UserCrystal() const;
    Stream<int> UserGold() const;
    const ReadOnlyProperty<ExpData>& UserExp() const { return _userExp; }
    const ReadOnlyProperty<ActionPointData>& ActionPoint() const { return _actionPoint; }
    /// The time until the next point.
    const ReadOnlyProperty<RecoveryActionPointTimeData>& ActionPointRecoveryTime() const { return _recoveryTime; }

    void UpdateActionPoint();

    /// `isAlart` marks the prompt on arrival.
    Task<> ShowRecoveryActionPointDialog(bool isAlart);
    /// True when the points were refilled.
    Task<bool> RecoverActionPoint(bool isUseAd);
    Task<int> RequestRecoverActionPoint(bool isUseAd, bool isSkipAd);

    static void ShowGoldShop();
    static void ShowCrystalShop();

    /// Has the home and event tabs look again at whether a quest can be started.
    static void CharengeButtonUpdate();

private:
    void FollowUser();
    bool IsRecovering() const;
    int CurrentPoints() const;
    Routine CheckActionPointRecoveryTime();
    Task<bool> TakeRecoveryChoice(Ref<RecoveryActionPointDialogView> dialog);

    InitializationGuard _initializing;
    Owned<UserDataStore> _userDataStore;
    int _apInterval = 0;
    Property<ExpData> _userExp;
    Property<ActionPointData> _actionPoint;
    Property<RecoveryActionPointTimeData> _recoveryTime;
};

} // namespace Quor
