/*
 * Holds the pools of one type by name and moves objects between them and their renters' parents. A
 * pool comes from a given template or from one loaded by name; both ways end in AddPool, which
 * refuses a name already taken. A returned object is matched to its pool by its own name, the one
 * the pool gave it. Clearing disposes of pools with their idle copies, while rented objects stay
 * where they are.
 */
#include "battle/flow/pools/battle_pool_table.h"

#include "battle/flow/pools/battle_object_pool.h"
#include "framework/assets/remote_asset_utility.h"

namespace Quor {

namespace {
constexpr int ClonesPerFrame = 4;
}

REGISTER_COMPONENT(BattlePoolTable);

Ref<BattlePoolTable> BattlePoolTable::Create(Ref<Node> parent, std::string name) {
    return Node::Create(std::move(name), parent)->AddComponent<BattlePoolTable>();
}

void BattlePoolTable::OnCreate() {
    _temporary = Node::Create("Temporary", GetNode());
    _permanent = Node::Create("Permanent", GetNode());
}

Ref<Node> BattlePoolTable::CreatePool(Ref<Node> original) {
    return original ? AddPool(original->Name, original) : nullptr;
}

Task<> BattlePoolTable::CreatePool(std::string name) {
    if (IsReady(name) || !_loadFunc) {
        co_return;
    }
    const Kestrel::AssetHandle<Node> load = _loadFunc(name);
    const Ref<Node> original = co_await load;
    // Another load of the same name may have finished during the wait. AddPool then gives no node,
    // and this second handle is released at once; otherwise the handle goes with the pool's parent
    // node, which is destroyed when the pool is disposed of.
    if (const Ref<Node> poolParent = original ? AddPool(name, original) : nullptr) {
        Kestrel::RemoteAssetUtility::ReleaseHandleWith(poolParent, load);
    } else {
        Kestrel::RemoteAssetUtility::ReleaseHandle(load);
    }
}

Task<> BattlePoolTable::PreloadAsync(std::string name, int count) {
    co_await CreatePool(name);
    // Looked up afresh, since loading may have made no pool.
    if (const Ref<BattleObjectPool> pool = FindPool(name)) {
        co_await pool->PreloadAsync(count, ClonesPerFrame);
    }
}

Ref<Node> BattlePoolTable::GetTemplate(std::string_view name) const {
    const Ref<BattleObjectPool> pool = FindPool(name);
    return pool ? pool->GetTemplate() : nullptr;
}

Ref<Node> BattlePoolTable::Rent(std::string_view name, Ref<Node> parent) {
    const Ref<BattleObjectPool> pool = FindPool(name);
    if (!pool) {
        return nullptr;
    }
    const Ref<Node> instance = pool->Rent();
    instance->SetParent(parent);
    return instance;
}

bool BattlePoolTable::Return(Ref<Node> object) {
    const Ref<BattleObjectPool> pool = object ? FindPool(object->Name) : nullptr;
    if (pool) {
        pool->Return(object);
    }
    return static_cast<bool>(pool);
}

void BattlePoolTable::ReturnTemporay() {
    // A copy of the list, because returning or destroying an object can change the children while
    // they are walked.
    const std::vector<Node*> newestFirst(_temporary->Children().rbegin(), _temporary->Children().rend());
    for (Node* object : newestFirst) {
        if (!Return(object)) {
            object->Destroy();
        }
    }
}

void BattlePoolTable::Clear() {
    // Objects still rented find no pool from here on: Return answers false for them, and
    // ReturnTemporay destroys those in its area.
    for (const auto& [name, pool] : std::exchange(_poolTable, {})) {
        pool->Dispose();
    }
}

void BattlePoolTable::Clear(std::string_view name) {
    if (const auto found = _poolTable.find(name); found != _poolTable.end()) {
        found->second->Dispose();
        _poolTable.erase(found);
    }
}

Ref<BattleObjectPool> BattlePoolTable::FindPool(std::string_view name) const {
    const auto found = _poolTable.find(name);
    return found == _poolTable.end() ? nullptr : Ref<BattleObjectPool>(found->second);
}

Ref<Node> BattlePoolTable::AddPool(const std::string& name, Ref<Node> original) {
    // Checked before the node is made, so that a refused name leaves no stray parent behind.
    if (IsReady(name)) {
        return nullptr;
    }
    const Ref<Node> parent = Node::Create(name + "[Parent]", GetNode());
    _poolTable.emplace(name, New<BattleObjectPool>(name, parent, original));
    return parent;
}

} // namespace Quor
