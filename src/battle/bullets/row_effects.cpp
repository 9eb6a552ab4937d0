/*
 * Plays what an effect row describes: its cue through the sound manager, and its prefab as a node
 * rented from the battle pool. The landing effect places the node, waits in a coroutine until its
 * particles have died, then hands it back.
 */
#include "battle/bullets/row_effects.h"

#include "battle/flow/pools/battle_pool_manager.h"
#include "engine/async/wait.h"
#include "engine/render/world/particles.h"
#include "masterdata/queries/resources.h"
#include "protocol/schema/effects.h"
#include "sound/channel_players.h"
#include "sound/sound_manager.h"

namespace Quor {

void PlayEffectSound(SoundDefine::SEType cue) {
    if (cue != SoundDefine::SEType::None) {
        SoundManager::Instance()->SE()->Play(cue);
    }
}

Task<> PlayLandingEffect(int effectId, Vector3 position, Quaternion rotation, float scale) {
    const MasterData::Effect row = MasterUtility::GetEffect(effectId);
    if (!row.IsValid()) {
        co_return;
    }
    const auto pools = BattlePoolManager::Instance();
    const Ref<Node> effect = co_await pools->RentAsync(PoolType::BulletModel, row.PrefabName());
    if (!effect) {
        co_return;
    }
    effect->SetPosition(position);
    effect->SetRotation(rotation);
    effect->SetLocalScale(Vector3::One * scale);
    effect->SetActive(true);
    PlayEffectSound(row.SeId());

    if (const auto particles = effect->GetComponentInChildren<Particles>(Inactive::Include)) {
        // A looping system would stay alive, so the wait below would not end and the node would
        // not go back.
        particles->SetLooping(false);
        co_await WaitWhile([&] { return particles && particles->IsAlive(); });
    }
    if (pools) {
        pools->Return(PoolType::BulletModel, effect);
    }
}

} // namespace Quor
