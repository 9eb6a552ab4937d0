/*
 * Shows a long list with few nodes by renting cells for the indices in view and returning the
 * others. After each frame's scrolling, ShowCellsInView sizes the content for all items, works out
 * the visible range, and then returns, rents and places cells. All cells share the length measured
 * on the first one until ClearCells forgets it.
 */
#include "engine/ui/controls/recycling_list.h"

#include "engine/ui/layout/layout_groups.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(RecyclingList);

/// The room around and between the cells.
struct RecyclingList::Spacing {
    float Gap = 0;
    Edges Padding;
};

void RecyclingList::SetSource(Owner owner, CellSource source) {
    // The old cells must go back before the source is replaced, or they would be returned to the
    // wrong one.
    ClearCells();
    _owner = owner;
    _source = std::move(source);
}

void RecyclingList::SetSource(Owner owner, Ref<Node> origin, std::function<void(Ref<Node>, int)> fill) {
    ClearCells();
    // Idle clones were made from the earlier origin, so they cannot serve the new one. ClearCells
    // runs first, so that returned cells are among them.
    for (const Ref<Node>& clone : std::exchange(_idleClones, {})) {
        clone->Destroy();
    }
    origin->SetActive(false);
    const auto rent = [this, origin](int) {
        if (_idleClones.empty()) {
            return Clone(origin, Content()->GetNode());
        }
        const Ref<Node> clone = _idleClones.back();
        _idleClones.pop_back();
        return clone;
    };
    const auto keep = [this](Ref<Node> cell) { _idleClones.push_back(cell); };
    SetSource(owner, {.Rent = rent, .Return = keep, .Fill = std::move(fill)});
}

void RecyclingList::Refill() {
    ClearCells();
    SetOffset({});
    ShowCellsInView();
}

void RecyclingList::ClearCells() {
    for (const auto& [index, cell] : std::exchange(_cells, {})) {
        ReturnCell(cell);
    }
    _cellLength.reset();
}

void RecyclingList::LateUpdate() {
    // The base class moves the content first, so the cells match this frame's offset.
    ScrollView::LateUpdate();
    ShowCellsInView();
}

RecyclingList::Spacing RecyclingList::ContentSpacing() const {
    const Ref<LayoutGroup> group = Content()->GetComponent<LayoutGroup>();
    return group ? Spacing{Along(group->Gap(), Direction()), group->Padding()} : Spacing();
}

Ref<Node> RecyclingList::RentCell(int index) {
    const Ref<Node> cell = _source.Rent(index);
    _cells[index] = cell;
    cell->SetParent(Content()->GetNode(), Keep::LocalPose);
    cell->SetActive(true);

    const Ref<RectTransform> rect = cell->GetOrAddComponent<RectTransform>();
    rect->SetAnchor(Horizontal ? Anchor{.Horizontal = Alignment::Start} : Anchor{.Vertical = Alignment::Start});
    rect->SetMargin(ContentSpacing().Padding);
    _source.Fill(cell, index);
    return cell;
}

void RecyclingList::ReturnCell(Ref<Node> cell) {
    if (!cell) {
        return;
    }
    cell->SetActive(false);
    // Once the owner is gone the cell is only deactivated, as the callback may no longer be used.
    if (HasSource()) {
        _source.Return(cell);
    }
}

float RecyclingList::MeasureCell() {
    // Measuring rents cell 0, which stays in the map until the range check keeps or returns it.
    // With no items the fallback of 1 is not stored, so a real cell is measured later.
    if (!_cellLength && TotalCount > 0) {
        _cellLength = std::max(Along(RectTransform::Of(*RentCell(0))->Size(), Direction()), 1.0F);
    }
    return _cellLength.value_or(1);
}

void RecyclingList::ShowCellsInView() {
    if (!HasSource()) {
        return;
    }
    const Axis axis = Direction();
    const Spacing spacing = ContentSpacing();
    const float step = MeasureCell() + spacing.Gap;
    // There is no gap after the last cell: ten cells of 100 with gaps of 20 take 1180. The maximum
    // covers an empty list.
    const float cellsLength = std::max(step * static_cast<float>(TotalCount) - spacing.Gap, 0.0F);
    Content()->SetLength(axis, {cellsLength + spacing.Padding.Sum(axis)});

    const float start = Along(Offset(), axis) - (Horizontal ? spacing.Padding.Left : spacing.Padding.Top);
    // With a step of 120, a start of 250 and a view of 400, cells 2 to 5 are shown. With no items
    // the last index is -1, so every cell is returned and none is rented.
    const int first = std::max(FloorToInt(start / step), 0);
    const int last = std::min(FloorToInt((start + Along(GetRect()->Size(), axis)) / step), TotalCount - 1);
    for (auto cell = _cells.begin(); cell != _cells.end();) {
        // The iterator moves on before the extraction, which invalidates the one to the removed
        // entry.
        const auto current = cell++;
        if (current->first < first || current->first > last || !current->second) {
            ReturnCell(_cells.extract(current).mapped());
        }
    }
    for (int index = first; index <= last; ++index) {
        const Ref<Node> cell = _cells.contains(index) ? _cells.at(index) : RentCell(index);
        const float distance = step * static_cast<float>(index);
        RectTransform::Of(*cell)->SetAnchoredPosition(Horizontal ? Vector2{distance, 0} : Vector2{0, -distance});
    }
}

} // namespace Quor
