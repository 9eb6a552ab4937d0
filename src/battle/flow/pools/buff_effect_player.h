#pragma once

#include "battle/flow/pools/battle_pool_manager.h"
#include "engine/async/cancellation.h"

#include <map>

namespace Quor {

/// Shows the effects of buffs, and keeps a burst of buffs from flooding the field with them.
class BuffEffectPlayer final : public Object {
public:
    explicit BuffEffectPlayer(Ref<BattlePoolManager> pools) : _pools(pools) {}

    Task<> Play(std::string templateName, Ref<Node> target, Ref<UnitBase> unit, BuffEffectOptions options);
    void Forget(const std::string& templateName, Ref<Node> effectObj);
    /// Once a frame.
    void AgeRecentStarts();

private:
    /// Where an effect started, and how many frames ago.
    struct BuffEffectStruct {
        Vector3 Pos;
        int Count = 0;
    };

    /// An effect on show. Cancelling ends the wait for its particles.
    struct RingBuffEffectStruct {
        CancellationSource CancelToken;
        Ref<Node> EffectObj;
    };

    bool IsRepeat(const std::string& templateName, Vector3 position);
    void MakeRoom(const std::string& templateName);
    CancellationToken Remember(const std::string& templateName, Ref<Node> effect, Vector3 position);

    Ref<BattlePoolManager> _pools;
    /// Both oldest first.
    std::map<std::string, std::vector<BuffEffectStruct>> _buffEffectCache;
    std::map<std::string, std::vector<RingBuffEffectStruct>> _ringBuffEffectCache;
};

} // namespace Quor
