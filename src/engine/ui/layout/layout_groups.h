#pragma once

#include "engine/ui/ui_element.h"

namespace Quor {

/// Places the node's active children, except those that have an anchor.
class LayoutGroup : public UiElement {
public:
    /// Between columns, and between rows.
    Vector2 Gap() const { return _gap; }
    const Edges& Padding() const { return _padding; }
    void SetPadding(Edges padding);

    virtual void Arrange(Rect area) = 0;

protected:
    std::vector<RectTransform*> Members() const;

    Vector2 _gap;
    Edges _padding;
    /// Along the flow.
    Alignment _justify = Alignment::Auto;
    /// Across the flow.
    Alignment _align = Alignment::Auto;

private:
    void OnEnable() override { InvalidateLayout(); }
    void OnDisable() override { InvalidateLayout(); }

    FIELDS(_gap, _padding, _justify, _align)
};

/// Children from left to right, centred in height. When room is short the widest give way first.
class Row final : public LayoutGroup {
public:
    Extent MeasureWidth() override;
    Extent MeasureHeight(float width) override;
    void Arrange(Rect area) override;
};

/// Children from top to bottom, stretched in width. When room is short the tallest give way first.
class Column final : public LayoutGroup {
public:
    Extent MeasureWidth() override;
    Extent MeasureHeight(float width) override;
    void Arrange(Rect area) override;
};

/// Children in cells of one width, row by row.
class Grid final : public LayoutGroup {
public:
    void SetColumns(int columns);
    Vector2 Cell() const { return _cell; }
    void SetCell(Vector2 cell);

    Extent MeasureWidth() override;
    Extent MeasureHeight(float width) override;
    void Arrange(Rect area) override;

private:
    struct Table;

    float NaturalCellWidth(const std::vector<RectTransform*>& members) const;
    Table Tabulate(const std::vector<RectTransform*>& members, float width) const;

    /// With 0, as many as fit.
    int _columns = 0;
    /// A side of 0 is worked out: the width from the columns or the widest child, the height from each row's tallest.
    Vector2 _cell;
    FIELDS(_columns, _cell)
};

} // namespace Quor
