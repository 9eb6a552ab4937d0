/*
 * Keeps the surface's size and the world's render scale for the whole program, limited as they are
 * set.
 */
#include "engine/render/screen.h"

#include <algorithm>

namespace Quor::Screen {
namespace {

constexpr float SmallestRenderScale = 0.1F;

Vector2Int size = DefaultSize;
float renderScale = 1;

} // namespace

Vector2Int Size() {
    return size;
}

// Each side is at least one pixel: (0, -5) becomes (1, 1).
void SetSize(Vector2Int pixels) {
    size = {std::max(pixels.x, 1), std::max(pixels.y, 1)};
}

Rect SafeArea() {
    return Rect::FromMinMax({}, ToVector2(size));
}

float RenderScale() {
    return renderScale;
}

void SetRenderScale(float scale) {
    renderScale = std::clamp(scale, SmallestRenderScale, 1.0F);
}

} // namespace Quor::Screen
