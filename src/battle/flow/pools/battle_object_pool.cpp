/*
 * Keeps idle copies of a template in a queue, with a set beside it that exposes double returns.
 * Rent takes from the front and clones when nothing usable is left; Return resets a copy and
 * appends it. Preloading and shrinking work on the idle copies alone, so rented ones are neither
 * counted nor destroyed. After Dispose, Rent and Return throw.
 */
#include "battle/flow/pools/battle_object_pool.h"

#include "battle/flow/pools/pool_types.h"
#include "engine/reactive/streams.h"

#include <algorithm>
#include <stdexcept>

namespace Quor {

BattleObjectPool::BattleObjectPool(std::string name, Ref<Node> parent, Ref<Node> original)
    : _name(std::move(name)), _parentTransform(parent), _template(original) {
    // So that a fresh copy is not switched on between its cloning and its first use.
    _parentTransform->SetActive(false);
}

Ref<Node> BattleObjectPool::Rent() {
    RequireUndisposed();
    while (!_idle.empty()) {
        const Ref<Node> instance = TakeOldest();
        // A copy can be destroyed while it waits idle; such entries are dropped and the next one
        // is tried.
        if (instance && !instance->IsDestroyPending()) {
            return instance;
        }
    }
    return CreateInstance();
}

void BattleObjectPool::Return(Ref<Node> instance) {
    RequireUndisposed();
    if (!instance) {
        throw std::invalid_argument("instance");
    }
    if (!_idleSet.insert(instance).second) {
        return;
    }
    OnBeforeReturn(instance);
    _idle.push_back(instance);
}

Task<> BattleObjectPool::PreloadAsync(int preloadCount, int threshold) {
    // Only idle copies count, so copies rented between frames are made up for. With a count of 10
    // and a threshold of 4 the batches are 4, 4 and 2. Disposal is checked before each batch
    // because Return would throw.
    while (!_isDisposed && Count() < preloadCount) {
        const int batch = std::min(preloadCount - Count(), threshold);
        for (int i = 0; i < batch; ++i) {
            Return(CreateInstance());
        }
        co_await NextFrame(CancellationToken::WhenDestroyed(this));
    }
}

void BattleObjectPool::Shrink(float instanceCountRatio, int minSize) {
    // The ratio is the share that stays, rounded down: 9 idle copies at 0.5 with a minimum of 2
    // leave 4. The result is never below zero, so TakeOldest always finds a filled queue.
    const int kept = std::max(minSize, static_cast<int>(Clamp01(instanceCountRatio) * static_cast<float>(Count())));
    while (Count() > kept) {
        if (const Ref<Node> instance = TakeOldest()) {
            instance->Destroy();
        }
    }
}

Subscription BattleObjectPool::StartShrinkTimer(double checkInterval, float instanceCountRatio, int minSize) {
    return Streams::Interval(checkInterval).Subscribe(this, [=, this] { Shrink(instanceCountRatio, minSize); });
}

void BattleObjectPool::Dispose() {
    if (std::exchange(_isDisposed, true)) {
        return;
    }
    Clear();
    _parentTransform->Destroy();
}

Ref<Node> BattleObjectPool::CreateInstance() const {
    const Ref<Node> instance = Clone(_template, _parentTransform);
    // BattlePoolTable::Return finds the pool by the object's name, so a renter must not rename it.
    instance->Name = _name;
    instance->SetActive(false);
    return instance;
}

Ref<Node> BattleObjectPool::TakeOldest() {
    const Ref<Node> instance = _idle.front();
    _idle.pop_front();
    _idleSet.erase(instance);
    return instance;
}

void BattleObjectPool::OnBeforeReturn(Ref<Node> instance) const {
    if (const auto disposable = instance->GetComponent<IDisposableBattlePoolObject>()) {
        disposable->Dispose();
    } else {
        instance->SetActive(false);
    }
    instance->SetParent(_parentTransform);
    // Otherwise the scales of its renters would multiply up from one use to the next.
    instance->SetLocalScale(_template->LocalScale());
}

void BattleObjectPool::RequireUndisposed() const {
    if (_isDisposed) {
        throw std::logic_error("ObjectPool was already disposed.");
    }
}

} // namespace Quor
