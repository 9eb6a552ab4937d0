#pragma once

#include "engine/ui/graphics/image.h"

namespace Quor {

/// A picture that covers its node, whatever its shape, and keeps one point of itself in place.
class Backdrop final : public Image {
public:
    void Paint(DrawList& list, Rect area) override;

    /// That point, in fractions of the picture and of the node from their lower left corners.
    Vector2 Focus{0.5F, 0.5F};
    FIELDS(Focus)
};

} // namespace Quor
