/*
 * Turns a scroller's fractional position into a column of numbers to pick from. The view keeps a
 * fixed set of cells and, on each movement, refills them and places them around the position.
 * Selection travels separately, from scroller to view to column, and the view and the column pass
 * on only a change. Items must be set before a jump can select one, because an empty view ignores
 * selections.
 */
#include "purchases/age/birth_picker.h"

#include "engine/ui/graphics/text.h"
#include "engine/ui/layout/rect_transform.h"
#include "purchases/age/picker_scroller.h"

#include <algorithm>
#include <cmath>

namespace Quor {
namespace {

constexpr float Middle = 0.5F;
constexpr float EdgeScale = 0.6F;

} // namespace

REGISTER_COMPONENT(BirthPickerViewCell);
REGISTER_COMPONENT(BirthPickerView);
REGISTER_COMPONENT(BirthDataScrollPoint);

void BirthPickerViewCell::UpdateContent(const BirthPickerItemData& item) {
    _text->SetText(item.TextData);
}

void BirthPickerViewCell::UpdatePosition(float position) {
    const Ref<RectTransform> rect = GetComponent<RectTransform>();
    rect->SetAnchoredPosition({rect->AnchoredPosition().x, std::lerp(LerpRange.x, LerpRange.y, position)});

    // 1 in the middle and 0 at both ends. At position 0.25 it is 1 - 0.25 / 0.5 = 0.5, which gives
    // a scale of 0.8 and half opacity.
    const float nearness = std::max(0.0F, 1 - std::abs(position - Middle) / Middle);
    const float scale = std::lerp(EdgeScale, 1.0F, nearness);
    _text->GetNode()->SetLocalScale({scale, scale, 1});
    _text->SetAlpha(nearness);
}

void BirthPickerView::Initialize() {
    for (int made = 0; made < _cellCount; ++made) {
        _cells.push_back(Clone(_baseCellObject, _scroller->GetNode()));
    }
    _scroller->OnValueChanged().Subscribe(this, [this](float position) { UpdatePosition(position); });
    _scroller->OnSelectionChanged().Subscribe(this, [this](int index) { UpdateSelection(index); });
}

void BirthPickerView::UpdateData(std::vector<BirthPickerItemData> items) {
    if (_cells.empty()) {
        Initialize();
    }
    _items = std::move(items);
    // The same index may now stand for another number, so forgetting it makes the next selection
    // go out in any case.
    _selectedIndex = -1;
    // This also makes the scroller report a movement, which redraws the cells, so the new items
    // have to be in place already.
    _scroller->SetTotalCount(static_cast<int>(_items.size()));
}

void BirthPickerView::JumpTo(int index) {
    _scroller->JumpTo(index);
    // The scroller's jump reports a movement but no choice, so the selection is made here.
    UpdateSelection(index);
}

void BirthPickerView::UpdateSelection(int index) {
    if (_items.empty()) {
        return;
    }
    index = std::clamp(index, 0, static_cast<int>(_items.size()) - 1);
    if (std::exchange(_selectedIndex, index) != index) {
        _onSelectionChanged.Send(_items[index]);
    }
}

void BirthPickerView::UpdatePosition(float position) {
    const auto span = static_cast<float>(_cellCount);
    // The first item whose cell lies below the top end. With 6 cells at position 10 this is
    // floor(7) + 1 = 8, so the cells show items 8 to 13, placed from about 0.17 to 1.
    int index = static_cast<int>(std::floor(position - span / 2)) + 1;
    for (const Ref<BirthPickerViewCell>& cell : _cells) {
        const bool hasItem = index >= 0 && index < std::ssize(_items);
        cell->GetNode()->SetActive(hasItem);
        if (hasItem) {
            cell->UpdateContent(_items[index]);
            cell->UpdatePosition(Middle + (static_cast<float>(index) - position) / span);
        }
        ++index;
    }
}

void BirthDataScrollPoint::OnCreate() {
    _pickerView->OnSelectionChanged().Subscribe(this, [this](const BirthPickerItemData& item) {
        // The new item is stored before the comparison, so listeners already read it from
        // `CurrentItemData`.
        if (std::exchange(_currentItemData, item).Number != item.Number) {
            _onChanged.Send();
        }
    });
}

void BirthDataScrollPoint::Initialize(int min, int max) {
    _min = min;
    _max = max;
    std::vector<BirthPickerItemData> items;
    for (int number = min; number <= max; ++number) {
        items.push_back({std::to_string(number), number});
    }
    _pickerView->UpdateData(std::move(items));
    if (max < min) {
        _currentItemData = {};
    } else if (_currentItemData.Number >= 0) {
        // The index may lie outside the new range, and the jump clamps it. With 31 selected and 1
        // to 28 offered, index 30 becomes 27, which is the number 28.
        _pickerView->JumpTo(_currentItemData.Number - min);
    }
}

void BirthDataScrollPoint::InitSelectCell() {
    _pickerView->JumpTo(0);
}

void BirthDataScrollPoint::InitYear() {
    if (_min <= DefaultYearNumber && DefaultYearNumber <= _max) {
        _pickerView->JumpTo(DefaultYearNumber - _min);
    }
}

} // namespace Quor
