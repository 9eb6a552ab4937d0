/*
 * Shows coins, items and hearts that drop on the field and gives their objects back to the pool.
 * Initialize and MakePool must run first, and an item or heart appears only if its id was
 * registered through one of the icon setters. Each drop then runs as its own routine, which rents
 * an object, launches it towards the player and waits until its animation or the stage is over.
 * The routines share the token source that EndRecover renews.
 */
#include "battle/units/drops/drop_manager.h"

#include "app/assets/icon_loader.h"
#include "app/game_manager.h"
#include "base/numeric.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/pools/battle_pool_manager.h"
#include "battle/units/drops/field_drop.h"
#include "battle/units/player.h"
#include "battle/units/player_manager.h"
#include "engine/async/wait.h"
#include "engine/loop/random.h"
#include "engine/loop/time.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/items.h"
#include "persistence/stores/progress_stores.h"
#include "protocol/local_app_const.h"
#include "protocol/schema/items.h"
#include "protocol/schema/stages.h"

#include <algorithm>

namespace Quor {
namespace {

using LocalGameConstants::CoinDisplayStates;

constexpr int CoinPreloadCount = 64;
constexpr int ItemPreloadCount = 4;
constexpr float CoinInterval = 0.1F;
constexpr float ItemDelay = 0.5F;

/// Of the coins that would show with the full setting, one in so many does.
int Thinning(CoinDisplayStates state) {
    // With Half, 30 coins become 15; with Minimum, 100 coins become 1.
    constexpr int HalfThinning = 2;
    constexpr int MinimumThinning = 100;
    switch (state) {
    case CoinDisplayStates::Half:
        return HalfThinning;
    case CoinDisplayStates::Minimum:
        return MinimumThinning;
    default:
        return 1;
    }
}

} // namespace

REGISTER_COMPONENT(DropManager);

void DropManager::Initialize() {
    // A negative setting counts as 0, so the product in CountCoinsToShow cannot turn negative
    // through it.
    _coinViewMagnification = std::max(MasterUtility::GetConstInt("ingame_coin_view_magnification"), 0);
    _limitCoin = MasterUtility::GetConstInt("ingame_coin_view_limit");
    _coinDisplayState = LoadCoinDisplayState()->CoinDisplayStates;
}

void DropManager::MakePool() {
    const Ref<BattlePoolManager> pools = BattlePoolManager::Instance();
    pools->CreatePool(PoolType::DropItem, _coinPrefab);
    pools->PreloadAsync(PoolType::DropItem, _coinPrefab->Name, CoinPreloadCount);
    // Coins and items share a pool type and are told apart by the name of their prefab.
    pools->CreatePool(PoolType::DropItem, _itemPrefab);
    pools->PreloadAsync(PoolType::DropItem, _itemPrefab->Name, ItemPreloadCount);
}

Shared<LocalSettingData> DropManager::LoadCoinDisplayState() {
    return LocalSettingData::LoadResumeData();
}

void DropManager::SaveCoinDisplayState(const Shared<LocalSettingData>& localSetting) {
    localSetting->SaveResumeData();
    // The cached state is refreshed too, so the next coins follow the new setting without another
    // Initialize.
    _coinDisplayState = localSetting->CoinDisplayStates;
}

void DropManager::SetDropItemIcons(const StageDropItemsDataStore& stageDropItemsData) {
    for (const auto& drop : stageDropItemsData.List) {
        SetDropItem(WrapToInt(drop->ItemId));
    }
}

void DropManager::SetHartDropItemIcon(const MasterData::Stage& stage) {
    SetDropItem(stage.HeartItemId());
}

void DropManager::SetDropItem(int itemId) {
    const MasterData::Item item = MasterUtility::GetItem(itemId);
    // Emplace does two jobs: it registers the id at once with an empty icon, and it fails for an
    // id already known, so an icon is requested only once. An invalid item is turned away before
    // it can be registered.
    if (!item.IsValid() || !_dropItemIconDictionary.emplace(itemId, nullptr).second) {
        return;
    }
    // The icon may arrive later; until then the id counts as registered and its entry stays empty.
    const auto keep = [this, itemId](Shared<Sprite> icon) { _dropItemIconDictionary[itemId] = std::move(icon); };
    GameManager::IconLoader().LoadItemIcon({this, keep}, item.Icon());
}

int DropManager::CountCoinsToShow(int gold) const {
    if (_coinDisplayState == CoinDisplayStates::None) {
        return std::min(gold, _limitCoin);
    }
    // The cast to double comes before the multiplication, so a large amount of gold does not
    // overflow an int.
    const double divisor = LocalAppConst::ThousandthRate * Thinning(_coinDisplayState);
    // Rounding up keeps a small drop visible: where the full setting gives 30 coins, Minimum gives
    // 0.3, which becomes 1. The limit is applied last, after thinning.
    return std::min(CeilToInt(static_cast<double>(gold) * _coinViewMagnification / divisor), _limitCoin);
}

bool DropManager::IsHaveComic(const MasterData::Item& item) {
    // For a comic, the item's first value holds the comic's id, which is looked up among those the
    // player owns.
    const auto isThatComic = [&](const auto& comic) { return comic->ComicId == item.Value1(); };
    return item.Category() == LocalAppConst::ItemCategory::ComicId &&
           GetDataStore<ComicDataStore>()->ComicList.Any(isThatComic);
}

void DropManager::DropCoin(Vector3 position, int count) {
    const int shownCount = CountCoinsToShow(count);
    for (int i = 0; i < shownCount; ++i) {
        // The coins start one after another: the first at once, the second after 0.1 seconds, the
        // fifth after 0.4.
        StartRoutine(PopCoin(static_cast<float>(i) * CoinInterval, position));
    }
}

void DropManager::DropItem(int dropItemId, Vector3 position) {
    const bool isGold = dropItemId == LocalAppConst::ItemId::FreeGold;
    // Free gold, unregistered ids and comics already owned are not shown. The registration test
    // also protects the lookup in ShowItem, which throws for an unknown id.
    if (!isGold && _dropItemIconDictionary.contains(dropItemId) && !IsHaveComic(MasterUtility::GetItem(dropItemId))) {
        StartRoutine(PopItem(dropItemId, ItemDelay, position));
    }
}

void DropManager::DropHeart(const DropHeartInfo& dropHeartInfo, Vector3 position, Ref<Player> player) {
    // An unregistered heart id ends the loop before its first round, so neither a heart nor its
    // healing is started.
    for (int i = 0; i < dropHeartInfo.DropCount && _dropItemIconDictionary.contains(dropHeartInfo.ItemId); ++i) {
        StartRoutine(PopHeart(dropHeartInfo.ItemId, position, player));
    }
}

void DropManager::EndRecover() {
    _recover = false;
    // Renewing the source ends the waits of drops still in flight, while later drops take a fresh
    // token.
    _stageDrops.Renew();
}

Routine DropManager::PopCoin(float delayTime, Vector3 position) {
    co_await Delay(delayTime, _stageDrops.Token());
    co_await ReturnWhenCollected(Pop(_coinPrefab, position));
}

Routine DropManager::PopItem(int dropItemId, float delayTime, Vector3 position) {
    co_await Delay(delayTime, _stageDrops.Token());
    co_await ReturnWhenCollected(ShowItem(dropItemId, position));
}

// A heart that the end of the stage cuts off heals all the same.
Routine DropManager::PopHeart(int itemId, Vector3 position, Ref<Player> player) {
    const Ref<FieldDrop> heart = ShowItem(itemId, position);
    // Marks the heart before the first wait of this routine, right after it was launched.
    heart->IsOrderedRecovery = true;
    BattleManager::Instance()->VibrationCamera();
    co_await ReturnWhenCollected(heart);
    player->RecoveryByItem(itemId);
}

Ref<FieldDrop> DropManager::Pop(Ref<Node> prefab, Vector3 position) {
    const auto drop = BattlePoolManager::Instance()->Rent<FieldDrop>(PoolType::DropItem, prefab->Name, GetNode());
    drop->GetNode()->SetPosition(position);
    // The scatter is drawn separately for x and z, which gives a square around the drop point; the
    // height is left alone.
    const Vector3 scatter{Random::Range(-_scatter, _scatter), 0, Random::Range(-_scatter, _scatter)};
    drop->Launch(PlayerManager::Instance()->GetPlayer()->GetNode(), scatter);
    return drop;
}

Ref<FieldDrop> DropManager::ShowItem(int itemId, Vector3 position) {
    // The qualified name is needed because the member function DropItem hides the class of the
    // same name here.
    const auto item = Pop(_itemPrefab, position).As<Quor::DropItem>();
    // Both callers check the id first, and entries are only ever added here, so the check still
    // holds after an item's delay.
    item->Initialize(_dropItemIconDictionary.at(itemId));
    return item;
}

Routine DropManager::ReturnWhenCollected(Ref<FieldDrop> drop) {
    // The token is taken before the wait and kept. Asking the source again in the loop would give
    // the new token after a renewal, and the end of the stage would be missed.
    const CancellationToken stage = _stageDrops.Token();
    co_await WaitWhile([&] { return drop->IsPlayAnimation() && !stage.IsCancelled(); });
    // Reached whether the drop was collected or cut off, so the object goes back to the pool
    // either way.
    BattlePoolManager::Instance()->Return(PoolType::DropItem, drop->GetNode());
}

} // namespace Quor
