#pragma once

#include "engine/math/vector.h"
#include "engine/render/pictures/bitmap.h"

#include <functional>

namespace Quor {

class Camera;
class DrawList;

/// Adds the interface's shapes, in pixels of the target. It is called with a
/// null camera for the overlay canvases, and with each camera for its own.
using InterfacePainter = std::function<void(DrawList& list, const Camera* camera)>;

void SetInterfacePainter(InterfacePainter painter);

/// What the last frame cost.
struct FrameStatistics {
    int drawCalls = 0;
    int triangles = 0;
};

/// Draws every camera and the interface into the window whose graphics context
/// is current.
/// A window that is wider than the screen gets bars at its sides.
void DrawFrame(Vector2Int windowSize);

/// Draws a frame of `Screen::Size()` and gives its pixels. With no window, it
/// makes a context of its own on first use.
Bitmap CaptureFrame();

FrameStatistics LastFrameStatistics();

/// Frees everything on the graphics card. A window calls it before its context
/// goes.
void ReleaseGraphics();

} // namespace Quor
