#pragma once

#include "engine/ui/controls/scroll_view.h"

#include <functional>
#include <map>

namespace Quor {

/// Where a recycling list gets its cells, and what it shows in them.
struct CellSource {
    /// A cell for an index. The list moves it into its content and activates it.
    std::function<Ref<Node>(int index)> Rent;
    /// Takes back a cell that left the view, already deactivated.
    std::function<void(Ref<Node> cell)> Return;
    std::function<void(Ref<Node> cell, int index)> Fill;
};

/// A scroll view for any number of cells of one size, of which only those in view exist. It takes its gap and padding
/// from the content's layout group.
class RecyclingList : public ScrollView {
public:
    /// The callbacks are not called once `owner` is gone.
    void SetSource(Owner owner, CellSource source);
    /// Uses clones of `origin`, which it hides, as cells.
    void SetSource(Owner owner, Ref<Node> origin, std::function<void(Ref<Node> cell, int index)> fill);
    /// Gives all cells back and starts again at the first item.
    void Refill();
    void ClearCells();

    int TotalCount = 0;

protected:
    void LateUpdate() override;

private:
    struct Spacing;

    Axis Direction() const { return Horizontal ? Axis::X : Axis::Y; }
    bool HasSource() const { return _owner && *_owner; }
    Spacing ContentSpacing() const;
    void ShowCellsInView();
    Ref<Node> RentCell(int index);
    void ReturnCell(Ref<Node> cell);
    float MeasureCell();

    FIELDS(TotalCount)

    std::optional<Owner> _owner;
    CellSource _source;
    std::map<int, Ref<Node>> _cells;
    std::vector<Ref<Node>> _idleClones;
    std::optional<float> _cellLength;
};

} // namespace Quor
