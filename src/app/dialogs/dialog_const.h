#pragma once

#include "engine/math/vector.h"

namespace Quor {

enum class Size { Small, Medium, Large };

namespace DialogConst {

/// The tag of every open dialog.
constexpr const char* Tag = "Dialog";

/// The outer size of a stock dialog.
constexpr Vector2 SizeDelta(Size size) {
    constexpr float Width = 698;
    constexpr float Heights[] = {480, 720, 960};
    return {Width, Heights[static_cast<int>(size)]};
}

} // namespace DialogConst

} // namespace Quor
