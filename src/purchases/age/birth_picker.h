#pragma once

#include "engine/engine.h"

namespace Quor {

class PickerScroller;
class Text;

struct BirthPickerItemData {
    std::string TextData;
    int Number = -1;
};

/// One row of a picker.
class BirthPickerViewCell final : public Component {
public:
    void UpdateContent(const BirthPickerItemData& item);
    /// From 0, beyond the picker's top, to 1, beyond its bottom. The cell fades towards both.
    void UpdatePosition(float position);

    /// Its heights at those two ends.
    Vector2 LerpRange{40, -220};

private:
    Ref<Text> _text;
    FIELDS(LerpRange, _text)
};

/// Shows the items around its scroller's position in a few recycled cells, and keeps the selected one.
class BirthPickerView final : public Component {
public:
    void UpdateData(std::vector<BirthPickerItemData> items);
    /// Moves to an item at once and selects it.
    void JumpTo(int index);
    /// An index beyond either end selects the item at that end.
    void UpdateSelection(int index);

    Stream<BirthPickerItemData> OnSelectionChanged() const { return _onSelectionChanged; }

private:
    void Initialize();
    void UpdatePosition(float position);

    Ref<PickerScroller> _scroller;
    Ref<BirthPickerViewCell> _baseCellObject;
    int _cellCount = 6;
    FIELDS(_scroller, _baseCellObject, _cellCount)

    std::vector<BirthPickerItemData> _items;
    std::vector<Ref<BirthPickerViewCell>> _cells;
    int _selectedIndex = -1;
    Subject<BirthPickerItemData> _onSelectionChanged;
};

/// A column of numbers to pick from.
class BirthDataScrollPoint final : public Component {
public:
    static constexpr int DefaultYearNumber = 2000;

    /// Offers `min` to `max`. The selected number stays, or moves to the nearest that is still offered.
    void Initialize(int min, int max);
    /// Selects the first item.
    void InitSelectCell();
    /// Selects the default year, if it is offered.
    void InitYear();

    /// Its number is -1 until something has been selected.
    const BirthPickerItemData& CurrentItemData() const { return _currentItemData; }
    Stream<> OnChanged() const { return _onChanged; }

private:
    void OnCreate() override;

    Ref<BirthPickerView> _pickerView;
    FIELDS(_pickerView)

    int _min = 0;
    int _max = -1;
    BirthPickerItemData _currentItemData;
    Subject<> _onChanged;
};

} // namespace Quor
