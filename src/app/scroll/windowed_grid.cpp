/*
 * Shows a long grid with only the cells near the view. `SetCount` sizes the area for all items,
 * while `LateUpdate` works out which rows are in view, releases the cells outside and asks
 * `CellAt` for those inside. Released cells are switched off and kept in `_spares`, from which
 * `TakeSpare` serves before it clones a new one. `_cells` holds the cells in use by item index.
 */
#include "app/scroll/windowed_grid.h"

#include "engine/ui/controls/scroll_view.h"
#include "engine/ui/layout/rect_transform.h"

#include <algorithm>
#include <cmath>

namespace Quor {

REGISTER_COMPONENT(WindowedGrid);

namespace {

/// Kept ready beyond each edge, since the view may still move in this frame and pictures take a moment to load.
constexpr int SpareRows = 1;

} // namespace

void WindowedGrid::SetCount(int count) {
    _count = count;
    // Rounds up, so a partly filled last row counts: 10 items in 3 columns make (10 + 2) / 3 = 4
    // rows.
    const int rows = (count + _columns - 1) / _columns;
    _area->SetHeight(static_cast<float>(rows) * _pitch.y);
    // Releases cells past the new end before the rest are filled again, so `Fill` is not given an
    // index that no longer exists. New items get their cells in `LateUpdate`.
    KeepOnly(0, count);
    Refill();
}

void WindowedGrid::Refill() {
    for (const auto& [index, cell] : _cells) {
        Fill(cell, index);
    }
}

Ref<Node> WindowedGrid::CellAt(int index) {
    Ref<Node>& cell = _cells[index];
    // A cell in use is returned as it is, without another `Fill`. One asked for outside the window
    // is made as well, but the next `LateUpdate` releases it.
    if (!cell) {
        cell = TakeSpare();
        const int row = index / _columns;
        // Rows go downwards, hence the minus: item 7 in 3 columns is at (1, -2), times the pitch.
        const Vector2 place{static_cast<float>(index % _columns), static_cast<float>(-row)};
        cell->GetComponent<RectTransform>()->SetAnchoredPosition(Scale(place, _pitch));
        cell->SetActive(true);
        Fill(cell, index);
    }
    return cell;
}

void WindowedGrid::LateUpdate() {
    const Rect view = GetComponentInParent<ScrollView>()->GetRect()->ScreenRect();
    const auto rowAt = [this](Vector2 screenPoint) {
        const float depth = _area->LocalRect().Max().y - _area->ScreenToLocal(screenPoint).y;
        // `floor` rounds down for points above the area too: -0.5 becomes row -1, where a plain
        // cast would give 0.
        return static_cast<int>(std::floor(depth / _pitch.y));
    };
    // With rows 4 to 8 in view and 3 columns, this runs from (4 - 1) * 3 = 9 up to but not
    // including (8 + 1 + 1) * 3 = 30, cut to the count.
    const int first = std::max(0, (rowAt(view.Max()) - SpareRows) * _columns);
    const int end = std::min(_count, (rowAt(view.Min()) + 1 + SpareRows) * _columns);
    // Comes before the loop, so that cells which have just left the view can serve the rows coming
    // in.
    KeepOnly(first, end);
    for (int index = first; index < end; ++index) {
        CellAt(index);
    }
}

void WindowedGrid::KeepOnly(int first, int end) {
    for (auto cell = _cells.begin(); cell != _cells.end();) {
        if (cell->first >= first && cell->first < end) {
            ++cell;
        } else {
            cell->second->SetActive(false);
            _spares.push_back(cell->second);
            cell = _cells.erase(cell);
        }
    }
}

Ref<Node> WindowedGrid::TakeSpare() {
    if (_spares.empty()) {
        const Ref<Node> cell = Clone(_cellOrigin, GetNode());
        // Sent once for each clone, not when a spare is used again, so it suits setup that a cell
        // needs only once.
        OnCellCreated.Send(cell);
        return cell;
    }
    const Ref<Node> cell = _spares.back();
    _spares.pop_back();
    return cell;
}

} // namespace Quor
