#include "engine/animation/animatable.h"
#include "engine/render/world/camera.h"
#include "engine/render/world/sprite_renderer.h"

namespace Quor {
namespace {

/// Where a node has several components with the same property, the one further down is animated.
bool RegisterVisualProperties() {
    Animatable::Register("alpha", &Renderer::Opacity);
    Animatable::Register("color", &Renderer::Color);
    Animatable::Register("emission", &Renderer::Emission);
    Animatable::Register("textureOffset", &Renderer::TextureOffset);
    Animatable::Register("fill", &SpriteRenderer::Fill);
    Animatable::Register("alpha", &Tint::Opacity);
    Animatable::Register("color", &Tint::Color);
    Animatable::Register("emission", &Tint::Emission);
    Animatable::Register("fieldOfView", &Camera::FieldOfView);
    return true;
}

[[maybe_unused]] const bool IsRegistered = RegisterVisualProperties();

} // namespace
} // namespace Quor
