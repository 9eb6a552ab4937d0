/*
 * Rents a particle effect from the battle pool, plays it with a sound and gives it back once its
 * particles have died. Initialize has to finish before Play, since it sets the template name that
 * Play rents by and the cue it sounds. From then on CheckEnd looks at the effect every frame,
 * until Release stops the watch and returns the node.
 */
#include "battle/bullets/unit_bullet_effect.h"

#include "battle/bullets/row_effects.h"
#include "battle/flow/pools/battle_pool_manager.h"
#include "engine/reactive/streams.h"
#include "engine/render/world/particles.h"
#include "masterdata/queries/resources.h"
#include "protocol/schema/effects.h"
#include "sound/sound_define.h"

namespace Quor {

Task<> UnitBulletEffect::Initialize(int effectId) {
    Release();
    IsDestroy = false;
    IsEffectEnd = false;
    const MasterData::Effect row = MasterUtility::GetEffect(effectId);
    _templateName = row.PrefabName();
    const bool isSilent = row.SeId() == SoundDefine::SEType::None;
    _shootCue = isSilent ? SoundDefine::SEType::QuorSeBatPlayerAttackPistol : row.SeId();
    if (!_templateName.empty()) {
        co_await BattlePoolManager::Instance()->LoadObject(PoolType::MuzzleEffectModel, _templateName);
    }
}

void UnitBulletEffect::Play(Vector3 scale, Vector3 position, Quaternion rotation) {
    Play(position, rotation);
    // The scale can only be set once the other overload has rented the node, and a failed rent
    // leaves nothing to scale.
    if (_shootEffect) {
        _shootEffect->SetLocalScale(scale);
    }
}

void UnitBulletEffect::Play(Vector3 position, Quaternion rotation) {
    // Gives back an effect still held from an earlier call, which would otherwise be lost to the
    // pool.
    Release();
    _shootEffect = BattlePoolManager::Instance()->Rent(PoolType::MuzzleEffectModel, _templateName);
    if (!_shootEffect) {
        return;
    }
    _isPlay = true;
    IsEffectEnd = false;
    _shootEffect->SetPosition(position);
    _shootEffect->SetRotation(rotation);
    _shootEffect->SetActive(true);
    _shootEffectParticleSystem = _shootEffect->GetComponentInChildren<Particles>();
    if (_shootEffectParticleSystem) {
        _shootEffectParticleSystem->Play();
    }
    PlayEffectSound(_shootCue);
    _endWatch = Streams::EveryFrame().Subscribe(this, [this] { CheckEnd(); });
}

void UnitBulletEffect::EffectClear() {
    if (_shootEffect) {
        _shootEffect->SetActive(false);
    }
}

void UnitBulletEffect::CheckEnd() {
    if (IsDestroy || !_shootEffectParticleSystem || !_shootEffectParticleSystem->IsAlive()) {
        Release();
        IsEffectEnd = true;
    }
}

void UnitBulletEffect::Release() {
    _endWatch.Dispose();
    _isPlay = false;
    // The field is emptied before the return, so a repeated Release cannot return the same node
    // twice.
    const Ref<Node> effect = std::exchange(_shootEffect, nullptr);
    if (effect && BattlePoolManager::IsLive()) {
        BattlePoolManager::Instance()->Return(PoolType::MuzzleEffectModel, effect);
    }
}

} // namespace Quor
