/*
 * Turns a camera's node and settings into a View, finds the main camera by tag and tests layers
 * against the culling mask. Layer names become mask bits once, on creation. GetView keeps nothing
 * between calls, so a moved node or changed field needs no update step.
 */
#include "engine/render/world/camera.h"

#include "engine/render/pictures/texture.h"
#include "engine/render/screen.h"
#include "engine/scene/lookup.h"

#include <cmath>

namespace Quor {

REGISTER_COMPONENT(Camera);

Ref<Camera> Camera::Main() {
    const Ref<Node> node = FindNodeWithTag("MainCamera");
    return node ? node->GetComponent<Camera>() : nullptr;
}

void Camera::OnCreate() {
    if (_layers.empty()) {
        return;
    }
    // The default mask has all bits set, and adding names to that would hide nothing.
    CullingMask = 0;
    for (const std::string& layer : std::exchange(_layers, {})) {
        CullingMask |= Layers::Mask({layer});
    }
}

View Camera::GetView() const {
    const Node& node = *GetNode();
    // In perspective, halfHeight is for a distance of 1: 60 degrees give tan(30 degrees), about
    // 0.577.
    return {.eye = {node.Right(), node.Up(), node.Forward(), node.Position()},
            .orthographic = Orthographic,
            .halfHeight = Orthographic ? OrthographicSize : std::tan(DegreesToRadians(FieldOfView) / 2),
            .nearPlane = NearPlane,
            .farPlane = FarPlane,
            .pixels = ToVector2(PixelSize())};
}

Vector2Int Camera::PixelSize() const {
    return Target ? Target->GetTexture()->Size() : Screen::Size();
}

bool Camera::Shows(int layer) const {
    constexpr unsigned LayerCount = 32;
    // The remainder keeps the shift below 32: layer 33 tests bit 1.
    return (CullingMask >> (static_cast<unsigned>(layer) % LayerCount) & 1) != 0;
}

Basis BasisOf(const Node& node) {
    const auto [x, y, z, w] = node.Rotation();
    const Vector3 scale = node.WorldScale();
    return {Vector3{1 - 2 * (y * y + z * z), 2 * (x * y + w * z), 2 * (x * z - w * y)} * scale.x,
            Vector3{2 * (x * y - w * z), 1 - 2 * (x * x + z * z), 2 * (y * z + w * x)} * scale.y,
            Vector3{2 * (x * z + w * y), 2 * (y * z - w * x), 1 - 2 * (x * x + y * y)} * scale.z, node.Position()};
}

} // namespace Quor
