#pragma once

#include "engine/engine.h"

#include <deque>
#include <unordered_set>

namespace Quor {

/// The idle copies of one template, lent out oldest first.
class BattleObjectPool final : public Object {
public:
    /// Idle copies wait below `parent`, which the pool destroys with itself. Copies are given `name`.
    BattleObjectPool(std::string name, Ref<Node> parent, Ref<Node> original);

    Ref<Node> GetTemplate() const { return _template; }
    int Count() const { return static_cast<int>(_idle.size()); }

    Ref<Node> Rent();
    /// Does nothing for a copy that is idle already.
    void Return(Ref<Node> instance);
    /// Makes at most `threshold` copies a frame until `preloadCount` are idle.
    Task<> PreloadAsync(int preloadCount, int threshold);

    /// These destroy idle copies only.
    void Clear() { Shrink(0, 0); }
    void Shrink(float instanceCountRatio, int minSize);
    Subscription StartShrinkTimer(double checkInterval, float instanceCountRatio, int minSize);
    void Dispose();

private:
    Ref<Node> CreateInstance() const;
    Ref<Node> TakeOldest();
    void OnBeforeReturn(Ref<Node> instance) const;
    void RequireUndisposed() const;

    std::string _name;
    Ref<Node> _parentTransform;
    Ref<Node> _template;
    std::deque<Ref<Node>> _idle;
    std::unordered_set<Ref<Node>> _idleSet;
    bool _isDisposed = false;
};

} // namespace Quor
