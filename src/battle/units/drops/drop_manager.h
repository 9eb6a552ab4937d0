#pragma once

#include "engine/async/cancellation.h"
#include "engine/async/routine.h"
#include "framework/core/singleton.h"
#include "persistence/records/small_records.h"
#include "protocol/schema/fwd.h"

#include <map>

namespace Quor {

class FieldDrop;
class Player;
class Sprite;
class StageDropItemsDataStore;

/// The hearts that one enemy leaves behind.
struct DropHeartInfo {
    int ItemId = 0;
    int DropCount = 0;
};

/// Scatters what enemies drop, and gathers it in when the stage is cleared.
class DropManager final : public SingletonComponent<DropManager> {
public:
    void Initialize();
    void MakePool();

    static Shared<LocalSettingData> LoadCoinDisplayState();
    void SaveCoinDisplayState(const Shared<LocalSettingData>& localSetting);

    /// Only items whose icon was registered are shown.
    void SetDropItemIcons(const StageDropItemsDataStore& stageDropItemsData);
    void SetHartDropItemIcon(const MasterData::Stage& stage);
    void SetDropItem(int itemId);

    /// `count` is the gold; the player's setting decides how many coins show it.
    void DropCoin(Vector3 position, int count);
    void DropItem(int dropItemId, Vector3 position);
    /// Each heart flies to the player at once, and heals.
    void DropHeart(const DropHeartInfo& dropHeartInfo, Vector3 position, Ref<Player> player);
    int CountCoinsToShow(int gold) const;
    static bool IsHaveComic(const MasterData::Item& item);

    /// What has landed flies to the player.
    void BeginRecover() { _recover = true; }
    /// Takes every drop off the field.
    void EndRecover();
    bool GetRecover() const { return _recover; }

private:
    Routine PopCoin(float delayTime, Vector3 position);
    Routine PopItem(int dropItemId, float delayTime, Vector3 position);
    Routine PopHeart(int itemId, Vector3 position, Ref<Player> player);
    Ref<FieldDrop> Pop(Ref<Node> prefab, Vector3 position);
    Ref<FieldDrop> ShowItem(int itemId, Vector3 position);
    Routine ReturnWhenCollected(Ref<FieldDrop> drop);

    Ref<Node> _coinPrefab;
    Ref<Node> _itemPrefab;
    /// The most that a new drop drifts along each axis, in units a second.
    float _scatter = 1;
    FIELDS(_coinPrefab, _itemPrefab, _scatter)

    std::map<int, Shared<Sprite>> _dropItemIconDictionary;
    LocalGameConstants::CoinDisplayStates _coinDisplayState = LocalGameConstants::CoinDisplayStates::All;
    /// Coins for each thousand gold.
    int _coinViewMagnification = 0;
    int _limitCoin = 0;
    bool _recover = false;
    /// Cancelled when a stage ends.
    CancellationSource _stageDrops;
};

} // namespace Quor
