#pragma once

#include "battle/flow/pools/battle_pool_manager.h"

#include <map>

namespace Quor {

/// Shows the effects of buffs, and keeps a burst of buffs from flooding the field with them.
class BuffEffectPlayer final : public Object {
public:
    explicit BuffEffectPlayer(Ref<BattlePoolManager> pools) : _pools(pools) {}

    Task<> Play(std::string templateName, Ref<Node> target, Ref<UnitBase> unit, BuffEffectOptions options);
    void Forget(const std::string& templateName, Ref<Node> effectObj);
    /// Forgets the starts that are no longer recent, and returns the effects that are over.
    void EndFrame();

private:
    /// Where and when an effect started.
    struct BuffEffectStruct {
        Vector3 Pos;
        double StartTime = 0;
    };

    /// An effect on show.
    struct RingBuffEffectStruct {
        Ref<Node> EffectObj;
        /// Their end returns the effect. Empty for one that stays until it is taken away.
        Ref<Particles> OneShot;
    };

    static bool IsRepeat(const std::vector<BuffEffectStruct>& recent, Vector3 position);
    void MakeRoom(std::vector<RingBuffEffectStruct>& live);
    static void Forget(std::vector<RingBuffEffectStruct>& live, Ref<Node> effectObj);

    Ref<BattlePoolManager> _pools;
    /// Both oldest first. A list is never taken out again, so a reference to one stays good.
    std::map<std::string, std::vector<BuffEffectStruct>> _buffEffectCache;
    std::map<std::string, std::vector<RingBuffEffectStruct>> _ringBuffEffectCache;
};

} // namespace Quor
