#pragma once

#include "engine/engine.h"

#include <functional>
#include <map>
#include <vector>

namespace Quor {

class RectTransform;

/// A grid of any length among the other content of a scroll view. It is as tall as all its rows, but only those in
/// view have nodes: copies of `cellOrigin`, which is anchored at the top left.
class WindowedGrid final : public Component {
public:
    /// Also fills the cells anew.
    void SetCount(int count);
    void Refill();
    /// The node that shows this index for as long as it stays in view.
    Ref<Node> CellAt(int index);

    /// Once for each new node, before its first filling.
    Subject<Ref<Node>> OnCellCreated;
    std::function<void(Ref<Node> cell, int index)> Fill;

private:
    void LateUpdate() override;
    void KeepOnly(int first, int end);
    Ref<Node> TakeSpare();

    Ref<RectTransform> _area;
    Ref<Node> _cellOrigin;
    int _columns = 1;
    /// From one cell to the next.
    Vector2 _pitch;
    FIELDS(_area, _cellOrigin, _columns, _pitch)

    int _count = 0;
    std::map<int, Ref<Node>> _cells;
    std::vector<Ref<Node>> _spares;
};

} // namespace Quor
