#pragma once

#include "widgets/balloon_tip_view.h"

namespace Quor {

/// The tail for an icon of a grid: the balloons of the outer columns open inwards.
constexpr BalloonTipView::TailPosition TailInGrid(int index, int columns) {
    using enum BalloonTipView::TailPosition;
    const int column = index % columns;
    return column == 0 ? Left : column == columns - 1 ? Right : Center;
}

} // namespace Quor
