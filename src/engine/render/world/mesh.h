#pragma once

#include "engine/math/vector.h"

#include <compare>
#include <cstdint>
#include <vector>

namespace Quor {

enum class Primitive : std::uint8_t { Box, Sphere, Dome, Capsule, Cylinder, Torus, Disc, Plane, Quad, Wedge, Star };

/// Describes a mesh that fills the cube from -0.5 to 0.5. Equal recipes give the same mesh, and so one draw call.
struct MeshRecipe {
    /// Proportions are whole numbers of these steps, so that near-equal shapes share a mesh.
    static constexpr float Steps = 64;

    Primitive primitive = Primitive::Box;
    /// Segments around a round shape, or the points of a star.
    std::uint8_t segments = 0;
    /// Box: the corner radius along each axis. Capsule: the height of a cap. Cylinder: the width of the top.
    /// Torus: the tube's width. Disc: the hole's width. Star: the width between its points.
    std::uint8_t proportions[3] = {};
    /// Every face is lit evenly, for gems and rocks.
    bool faceted = false;

    static std::uint8_t InSteps(float fraction);
    auto operator<=>(const MeshRecipe&) const = default;
};

/// A corner of a mesh.
struct MeshVertex {
    Vector3 position;
    Vector3 normal;
    Vector2 uv;
};

/// Triangles that are clockwise when seen from outside.
struct Mesh {
    std::vector<MeshVertex> vertices;
    std::vector<std::uint16_t> indices;

    /// Built on first use, and kept for the rest of the run.
    static const Mesh& For(const MeshRecipe& recipe);
};

} // namespace Quor
