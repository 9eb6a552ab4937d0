#pragma once

#include "engine/math/color.h"
#include "engine/math/rect.h"
#include "engine/render/world/view.h"

#include <memory>
#include <vector>

namespace Quor {

struct Mesh;
class Texture;

/// One copy of a mesh, as the graphics card takes it.
struct MeshInstance {
    Basis basis;
    Color color;
    /// Light that is added after shading.
    Vector3 emission;
    /// At 1 the colour ignores the lighting.
    float unlit = 0;
    /// The strength of the sun's highlight.
    float gloss = 0;
    /// At 0 the instance adds its light to what is behind; at 1 it covers it.
    float cover = 1;
    /// The part of the texture that the mesh shows; beyond 0 to 1 the texture repeats.
    Rect textureArea{0, 0, 1, 1};
};

/// Copies of one mesh that are drawn in one call.
struct MeshBatch {
    const Mesh* mesh = nullptr;
    std::shared_ptr<Texture> texture;
    std::vector<MeshInstance> instances;
};

/// A sun, and the light that comes from above, from the sides and from below.
struct Lighting {
    Vector3 towardsSun{-0.40F, 0.80F, -0.45F};
    Color sun{0.46F, 0.42F, 0.33F};
    Color sky{0.66F, 0.68F, 0.74F};
    Color horizon{0.70F, 0.67F, 0.73F};
    Color ground{0.62F, 0.54F, 0.62F};
};

} // namespace Quor
