#pragma once

#include "framework/core/prefab_entity.h"
#include "framework/core/singleton.h"

#include <unordered_map>

namespace Quor {

class AnimatorFinishCallback;
class EffectObject;

/// Pools the battle's common effects and plays them by name.
class EffectManager final : public SingletonComponent<EffectManager> {
public:
    static constexpr std::string_view EnemyHitEffectName = "EnemyHitEffect";

    void MakePool();
    void BattleStartInitialize();

    /// Plays an effect once. With the instance id of what was hit, the enemy-hit effect is not repeated too fast.
    void ShowEffect(std::string_view name, Vector3 position, int objectId = 0);
    void ShowEffect(std::string_view name, Vector3 position, Vector3 scale, int objectId = 0);
    /// Effects stand a little above the floor.
    static Vector3 GetEffectPos(Vector3 target);

    void StartBossWarningEffect();

private:
    bool TryStartHitInterval(int objectId);
    Task<> PlayOnce(Ref<EffectObject> effect, Vector3 position, Vector3 scale);

    std::vector<PrefabEntity> _effects;
    std::vector<PrefabEntity> _buffEffects;
    Ref<AnimatorFinishCallback> _bossWarningEffect;
    FIELDS(_effects, _buffEffects, _bossWarningEffect)

    /// When the latest hit effect was, by object.
    std::unordered_map<int, double> _lastHitTimes;
};

} // namespace Quor
