/*
 * Measures and places the children of rows, columns and grids. Widths are settled before heights,
 * because a child's height may depend on its width. Arrange repeats the calculations of the
 * measuring methods instead of storing their results, so the two must stay in step. Rows and
 * columns share Flow, which divides the room along their axis, while FitAcross settles the other
 * axis; a grid works out its cells in Tabulate and fits each child into one. Slots count from the
 * left or top, and ToRect turns them into rectangles whose y runs upwards.
 */
#include "engine/ui/layout/layout_groups.h"

#include <algorithm>
#include <numeric>

namespace Quor {

REGISTER_COMPONENT(Row);
REGISTER_COMPONENT(Column);
REGISTER_COMPONENT(Grid);

namespace {

using Rects = std::vector<RectTransform*>;

/// Sizes that differ by less than this are taken to fit.
constexpr float Slack = 0.01F;

// Rounds up, so 7 members in 3 columns need 3 rows. `parts` must not be 0.
std::size_t DivideUp(std::size_t count, std::size_t parts) {
    return (count + parts - 1) / parts;
}

/// A stretch of an axis, counted from the left or from the top.
struct Slot {
    float Offset = 0;
    float Length = 0;
};

Extent MeasureAlong(RectTransform& member, Axis axis, float width) {
    return axis == Axis::X ? member.MeasureWidth() : member.MeasureHeight(width);
}

float LeadingMargin(const RectTransform& member, Axis axis) {
    return axis == Axis::X ? member.Margin().Left : member.Margin().Top;
}

float Gaps(std::size_t count, float gap) {
    // The test for 0 matters because `count - 1` is unsigned and would wrap round to a huge
    // number.
    return count == 0 ? 0 : gap * static_cast<float>(count - 1);
}

// The space to leave before the content. Alignments other than End and Center start at 0, and a
// negative `spare` makes centred content stick out equally on both sides.
float Lead(Alignment alignment, float spare) {
    if (alignment == Alignment::End) {
        return spare;
    }
    return alignment == Alignment::Center ? spare / 2 : 0;
}

Alignment OrElse(Alignment alignment, Alignment fallback) {
    return alignment == Alignment::Auto ? fallback : alignment;
}

Rect ToRect(Rect area, Slot horizontal, Slot vertical) {
    // With an area from y 0 to 100, a slot at offset 10 with length 20 gets y = 100 - 10 - 20 =
    // 70.
    return {area.x + horizontal.Offset, area.Max().y - vertical.Offset - vertical.Length, horizontal.Length,
            vertical.Length};
}

/// Places a member across the flow. One with a length of its own is centred instead of stretched.
Slot FitAcross(RectTransform& member, Axis axis, float room, Alignment groupAlignment, float width = 0) {
    const Alignment alignment = OrElse(member.AlignSelf(), groupAlignment);
    const float inner = room - member.Margin().Sum(axis);
    float length = member.Limit(axis, inner);
    // Only a stretched member of automatic length fills the room, within its limits. Any other
    // takes its preferred length if that fits, and shrinks no further than its least: one that
    // prefers 200 and needs 80 gets 120 in a room of 120, but 80 in a room of 50.
    if (alignment != Alignment::Stretch || !member.LengthAlong(axis).IsAuto()) {
        const Extent extent = MeasureAlong(member, axis, width);
        length = Clamp(inner, extent.Least, extent.Preferred);
    }
    const float lead = Lead(alignment == Alignment::Stretch ? Alignment::Center : alignment, inner - length);
    return {LeadingMargin(member, axis) + lead, length};
}

/// The members of a row or column, and what each asks for along it.
class Flow {
public:
    /// `across` gives a column's members their widths.
    Flow(const Rects& members, Axis axis, float gap, const std::vector<Slot>& across = {})
        : _members(members), _axis(axis), _gap(gap), _spacing(Gaps(members.size(), gap)) {
        // After this loop `_spacing` holds the gaps and all margins, the part of the room that
        // never shrinks.
        for (std::size_t i = 0; i < members.size(); ++i) {
            _extents.push_back(MeasureAlong(*members[i], axis, across.empty() ? 0 : across[i].Length));
            _spacing += members[i]->Margin().Sum(axis);
        }
    }

    Extent Total() const {
        Extent total;
        float share = 0;
        for (std::size_t i = 0; i < _members.size(); ++i) {
            total.Least += _extents[i].Least;
            if (_members[i]->Grow() > 0) {
                // Finds the share at which every growing member reaches its preferred length. With
                // growths 1 and 2 and preferences 50 and 160, the shares are 50 and 80; 80 wins
                // and gives lengths of 80 and 160.
                share = std::max(share, _extents[i].Preferred / _members[i]->Grow());
            }
        }
        total.Preferred = Sum({.Share = share});
        return total.Plus(_spacing);
    }

    std::vector<Slot> Distribute(float room, Alignment justify) const {
        const Levels levels = Solve(room - _spacing);
        // Spare room is what remains after growing members have taken theirs. It is kept from
        // going negative, so members that overflow begin at the start and run out at the end.
        const float spare = std::max(0.0F, room - _spacing - Sum(levels));
        // A single member has no gap to widen, and the test also prevents a division by zero. With
        // three members and 30 to spare, each gap gains 15.
        const bool spreads = justify == Alignment::Between && _members.size() > 1;
        const float gap = _gap + (spreads ? spare / static_cast<float>(_members.size() - 1) : 0);

        std::vector<Slot> slots;
        float offset = Lead(justify, spare);
        for (std::size_t i = 0; i < _members.size(); ++i) {
            const float length = LengthOf(i, levels);
            // The slot covers the member without its margins; the offset then moves past both
            // margins and the gap.
            slots.push_back({offset + LeadingMargin(*_members[i], _axis), length});
            offset += length + _members[i]->Margin().Sum(_axis) + gap;
        }
        return slots;
    }

private:
    /// Growing members get `Share` for each unit of growth; the others get no more than `Cap`.
    struct Levels {
        // The defaults describe the starting point of Solve: growing members at their least, the
        // others at their preferred length.
        float Share = 0;
        float Cap = std::numeric_limits<float>::infinity();
    };

    float LengthOf(std::size_t index, Levels levels) const {
        const RectTransform& member = *_members[index];
        const Extent& extent = _extents[index];
        if (member.Grow() > 0) {
            // The least length holds even when the share is smaller, so growing members need not
            // end up in exact proportion.
            return member.Limit(_axis, std::max(extent.Least, levels.Share * member.Grow()));
        }
        return Clamp(levels.Cap, extent.Least, extent.Preferred);
    }

    float Sum(Levels levels) const {
        float sum = 0;
        for (std::size_t i = 0; i < _members.size(); ++i) {
            sum += LengthOf(i, levels);
        }
        return sum;
    }

    /// The highest value of one level at which the members still fit.
    Levels Raise(float Levels::* level, float highest, float room) const {
        // Halves the interval between a level that fits and one taken as too high. This relies on
        // the sum not falling as the level rises. From a room of 1000, 26 halvings leave an error
        // of about 0.000015. If nothing fits, the level stays near 0 and members keep their least
        // lengths.
        constexpr int Halvings = 26;
        Levels fitting;
        fitting.*level = 0;
        for (int i = 0; i < Halvings; ++i) {
            Levels tried = fitting;
            tried.*level = (fitting.*level + highest) / 2;
            if (Sum(tried) <= room) {
                fitting = tried;
            } else {
                highest = tried.*level;
            }
        }
        return fitting;
    }

    Levels Solve(float room) const {
        // When even the starting lengths overflow, a cap cuts the longest first: preferences of
        // 100, 60 and 40 in a room of 150 give a cap of 55, hence 55, 55 and 40. Growing members
        // then stay at their least.
        if (Sum({}) > room + Slack) {
            return Raise(&Levels::Cap, room, room);
        }
        float highestShare = 0;
        for (const RectTransform* member : _members) {
            if (member->Grow() > 0) {
                // The search starts from the share at which the slowest grower alone would fill
                // the room. Growths 1 and 3 in 400 start at 400 and settle at 100, giving 100 and
                // 300.
                highestShare = std::max(highestShare, room / member->Grow());
            }
        }
        return highestShare > 0 ? Raise(&Levels::Share, highestShare, room) : Levels();
    }

    // Held by reference, so the caller's list must outlive the Flow; a temporary from Members()
    // would dangle.
    const Rects& _members;
    Axis _axis;
    float _gap;
    float _spacing;
    std::vector<Extent> _extents;
};

std::vector<Slot> FitWidths(const Rects& members, float room, Alignment alignment) {
    std::vector<Slot> slots;
    for (RectTransform* member : members) {
        slots.push_back(FitAcross(*member, Axis::X, room, OrElse(alignment, Alignment::Stretch)));
    }
    return slots;
}

Extent Widest(const Rects& members) {
    Extent widest;
    for (RectTransform* member : members) {
        widest = widest.AtLeast(member->MeasureWidth().Plus(member->Margin().Sum(Axis::X)));
    }
    return widest;
}

} // namespace

void LayoutGroup::SetPadding(Edges padding) {
    _padding = padding;
    InvalidateLayout();
}

Rects LayoutGroup::Members() const {
    Rects members = GetRect()->ShownChildren();
    // Anchored children take no part in measuring or placing, so they claim neither room nor a
    // gap.
    std::erase_if(members, [](const RectTransform* member) { return member->HasAnchor(); });
    return members;
}

Extent Row::MeasureWidth() {
    const Rects members = Members();
    return Flow(members, Axis::X, _gap.x).Total().Plus(_padding.Sum(Axis::X));
}

Extent Row::MeasureHeight(float width) {
    const Rects members = Members();
    // The widths come from the same distribution as in Arrange, so that each height is measured at
    // the width the child will really get.
    const auto slots = Flow(members, Axis::X, _gap.x).Distribute(width - _padding.Sum(Axis::X), _justify);
    Extent tallest;
    for (std::size_t i = 0; i < members.size(); ++i) {
        tallest = tallest.AtLeast(members[i]->MeasureHeight(slots[i].Length).Plus(members[i]->Margin().Sum(Axis::Y)));
    }
    return tallest.Plus(_padding.Sum(Axis::Y));
}

void Row::Arrange(Rect area) {
    const Rects members = Members();
    const Rect inner = _padding.Inset(area);
    const auto slots = Flow(members, Axis::X, _gap.x).Distribute(inner.width, _justify);
    // Centring by default means that children keep their own height, where Stretch would fill the
    // row.
    const Alignment alignment = OrElse(_align, Alignment::Center);
    for (std::size_t i = 0; i < members.size(); ++i) {
        const Slot vertical = FitAcross(*members[i], Axis::Y, inner.height, alignment, slots[i].Length);
        members[i]->Place(ToRect(inner, slots[i], vertical));
    }
}

Extent Column::MeasureWidth() {
    return Widest(Members()).Plus(_padding.Sum(Axis::X));
}

Extent Column::MeasureHeight(float width) {
    const Rects members = Members();
    // Widths come first, since Flow measures each child's height at the width given here.
    const auto widths = FitWidths(members, width - _padding.Sum(Axis::X), _align);
    return Flow(members, Axis::Y, _gap.y, widths).Total().Plus(_padding.Sum(Axis::Y));
}

void Column::Arrange(Rect area) {
    const Rects members = Members();
    const Rect inner = _padding.Inset(area);
    const auto widths = FitWidths(members, inner.width, _align);
    const auto heights = Flow(members, Axis::Y, _gap.y, widths).Distribute(inner.height, _justify);
    for (std::size_t i = 0; i < members.size(); ++i) {
        members[i]->Place(ToRect(inner, widths[i], heights[i]));
    }
}

/// The cells of a grid at one width.
struct Grid::Table {
    std::size_t Columns = 1;
    float CellWidth = 0;
    std::vector<float> RowHeights;

    float Width(std::size_t cells, float gap) const { return CellWidth * static_cast<float>(cells) + Gaps(cells, gap); }
    float Height(float gap) const {
        return std::accumulate(RowHeights.begin(), RowHeights.end(), Gaps(RowHeights.size(), gap));
    }
};

void Grid::SetColumns(int columns) {
    _columns = columns;
    InvalidateLayout();
}

void Grid::SetCell(Vector2 cell) {
    _cell = cell;
    InvalidateLayout();
}

float Grid::NaturalCellWidth(const Rects& members) const {
    return _cell.x > 0 ? _cell.x : Widest(members).Preferred;
}

Grid::Table Grid::Tabulate(const Rects& members, float width) const {
    Table table;
    if (_columns > 0) {
        table.Columns = static_cast<std::size_t>(_columns);
        // Three columns with gaps of 10 in a width of 320 get (320 - 20) / 3 = 100 each.
        table.CellWidth = _cell.x > 0 ? _cell.x : (width - Gaps(table.Columns, _gap.x)) / static_cast<float>(_columns);
    } else {
        table.CellWidth = NaturalCellWidth(members);
        // One gap is added to the width because n cells have only n - 1 gaps: cells of 100 with
        // gaps of 10 in 320 give 330 / 110 = 3. The lower bound of 1 keeps the divisor from being
        // zero.
        const int fitting = FloorToInt((width + _gap.x + Slack) / std::max(table.CellWidth + _gap.x, 1.0F));
        table.Columns = static_cast<std::size_t>(std::max(fitting, 1));
    }
    const std::size_t rows = DivideUp(members.size(), table.Columns);
    // Evening out keeps the number of rows: seven members at six columns make two rows, and so
    // become four and three. The test of `rows` avoids dividing by zero in an empty grid.
    if (_justify == Alignment::Center && rows > 0) {
        table.Columns = DivideUp(members.size(), rows); // Six do not stand five and one.
    }
    // With no fixed cell height the rows start at 0 and are raised below to their tallest member,
    // margins included.
    table.RowHeights.assign(rows, _cell.y);
    if (_cell.y > 0) {
        return table;
    }
    for (std::size_t i = 0; i < members.size(); ++i) {
        const Slot slot = FitAcross(*members[i], Axis::X, table.CellWidth, Alignment::Stretch);
        const float height = members[i]->MeasureHeight(slot.Length).Preferred + members[i]->Margin().Sum(Axis::Y);
        float& rowHeight = table.RowHeights[i / table.Columns];
        rowHeight = std::max(rowHeight, height);
    }
    return table;
}

Extent Grid::MeasureWidth() {
    const Rects members = Members();
    const Table table{.CellWidth = NaturalCellWidth(members)};
    // Without a set number of columns, the grid prefers all members in one row. Its least width is
    // 0, so it can be narrowed and will wrap.
    const std::size_t columns = _columns > 0 ? static_cast<std::size_t>(_columns) : members.size();
    return Extent{0, table.Width(columns, _gap.x)}.Plus(_padding.Sum(Axis::X));
}

Extent Grid::MeasureHeight(float width) {
    const float height = Tabulate(Members(), width - _padding.Sum(Axis::X)).Height(_gap.y);
    // Least and preferred are equal, so a grid does not offer to give up height when room is
    // short.
    return Extent{height, height}.Plus(_padding.Sum(Axis::Y));
}

void Grid::Arrange(Rect area) {
    const Rects members = Members();
    const Rect inner = _padding.Inset(area);
    const Table table = Tabulate(members, inner.width);

    float top = Lead(_align, std::max(0.0F, inner.height - table.Height(_gap.y)));
    for (std::size_t row = 0; row < table.RowHeights.size(); ++row) {
        const std::size_t first = row * table.Columns;
        // The last row may be short. The subtraction cannot wrap, because the row count was
        // rounded up from the number of members.
        const std::size_t count = std::min(table.Columns, members.size() - first);
        // Left alone, the block is centred and a short last row starts under the first column.
        const std::size_t alignedCells = _justify == Alignment::Auto ? table.Columns : count;
        // With an explicit alignment each row is aligned by the cells it really has, so a short
        // last row is centred or pushed to the end by itself.
        float left = Lead(OrElse(_justify, Alignment::Center), inner.width - table.Width(alignedCells, _gap.x));
        for (std::size_t i = first; i < first + count; ++i) {
            const Rect cell = ToRect(inner, {left, table.CellWidth}, {top, table.RowHeights[row]});
            // The width is fitted first because the height is measured at it. Both are relative to
            // the cell, which is why the second ToRect takes `cell` and not `inner`.
            const Slot horizontal = FitAcross(*members[i], Axis::X, cell.width, Alignment::Stretch);
            const Slot vertical = FitAcross(*members[i], Axis::Y, cell.height, Alignment::Stretch, horizontal.Length);
            members[i]->Place(ToRect(cell, horizontal, vertical));
            left += table.CellWidth + _gap.x;
        }
        top += table.RowHeights[row] + _gap.y;
    }
}

} // namespace Quor
