#pragma once

namespace Quor {

/// How a flat shape in the world is turned.
enum class Facing {
    /// Stands in its node's x-y plane.
    Node,
    /// Faces the camera.
    Camera,
    /// Lies in its node's x-z plane, its top towards +z.
    Ground,
};

} // namespace Quor
