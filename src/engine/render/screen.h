#pragma once

#include "engine/math/rect.h"
#include "engine/math/vector.h"

/// The surface that the game is shown on: a window, or an imaginary one under the driver.
namespace Quor::Screen {

inline constexpr Vector2Int DefaultSize{540, 960};

/// In pixels. Screen points run from (0, 0) at the bottom left to this.
Vector2Int Size();
void SetSize(Vector2Int pixels);
/// What no notch or system bar covers. In a window that is all of it.
Rect SafeArea();

/// The fraction of the screen's resolution at which the world is drawn. The interface is always drawn at all of it.
float RenderScale();
void SetRenderScale(float scale);

} // namespace Quor::Screen
