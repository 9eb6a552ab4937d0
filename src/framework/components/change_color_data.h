#pragma once

#include "engine/ui/ui_element.h"

namespace Quor {

/// Darkens an interface subtree. It tints as the subtree is drawn, so graphics that come later are covered too.
class ChangeColorData final : public UiElement {
public:
    static constexpr Color GrayoutColor = Color::Gray;

    void Grayout() { _tint = GrayoutColor; }
    void Default() { _tint = Color::White; }

    void Affect(Appearance& appearance) const override { appearance.Tint = appearance.Tint * _tint; }

private:
    Color _tint = Color::White;
};

} // namespace Quor
