#pragma once

#include "battle/flow/pools/battle_pool_manager.h"

#include <map>

namespace Quor {

class BattleObjectPool;

/// The pools of one type, by name, and the two areas in which their rented objects stand.
class BattlePoolTable final : public Component {
public:
    static Ref<BattlePoolTable> Create(Ref<Node> parent, std::string name);

    void RegisterLoadFunc(PoolLoadFunc loadFunc) { _loadFunc = std::move(loadFunc); }
    Ref<Node> Area(CacheArea area) const { return area == CacheArea::Temporary ? _temporary : _permanent; }

    /// The node below which the new pool's objects wait. Empty when the pool exists already.
    Ref<Node> CreatePool(Ref<Node> original);
    Task<> CreatePool(std::string name);
    Task<> PreloadAsync(std::string name, int count);
    bool IsReady(std::string_view name) const { return _poolTable.contains(name); }
    Ref<Node> GetTemplate(std::string_view name) const;

    Ref<Node> Rent(std::string_view name, Ref<Node> parent);
    bool Return(Ref<Node> object);
    /// What no pool takes is destroyed.
    void ReturnTemporay();

    void Clear();
    void Clear(std::string_view name);

private:
    void OnCreate() override;
    Ref<BattleObjectPool> FindPool(std::string_view name) const;
    Ref<Node> AddPool(const std::string& name, Ref<Node> original);

    PoolLoadFunc _loadFunc;
    std::map<std::string, Owned<BattleObjectPool>, std::less<>> _poolTable;
    Ref<Node> _temporary;
    Ref<Node> _permanent;
};

} // namespace Quor
