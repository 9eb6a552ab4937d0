/*
 * Combines each renderer's own colour and emission with those of the tints above it.
 * Tint::ApplyAll gathers the group values that ShownColor and ShownEmission later read, so it must
 * run before drawing for a changed tint to show.
 */
#include "engine/render/world/renderer.h"

#include "engine/render/world/world_canvas.h"
#include "engine/scene/lookup.h"

namespace Quor {

REGISTER_COMPONENT(Tint);

Color Renderer::ShownColor() const {
    return Color.WithAlpha(Color.a * Opacity) * _groupColor;
}

Vector3 Renderer::ShownEmission() const {
    return {Emission.r + _groupEmission.r, Emission.g + _groupEmission.g, Emission.b + _groupEmission.b};
}

DrawList& FlatRenderer::ListIn(WorldCanvas& canvas) const {
    const FlatPass pass = Order < 0 ? FlatPass::Ground : FlatPass::Air;
    DrawList& list = canvas.Flat(OnTop ? FlatPass::OnTop : pass);
    // Replaces the whole state, so nothing set by an earlier user of the list carries over.
    list.state = {.tint = ShownColor(), .additive = Additive};
    return list;
}

void Tint::ApplyAll(const std::vector<Renderer*>& renderers) {
    for (Renderer* renderer : renderers) {
        // Tints accumulate, so without this reset they would compound with each call.
        renderer->_groupColor = Quor::Color::White;
        renderer->_groupEmission = Quor::Color::Black;
    }
    for (const Ref<Tint>& tint : FindComponents<Tint>()) {
        tint->Apply();
    }
}

void Tint::Apply() const {
    const Quor::Color color = Color.WithAlpha(Color.a * Opacity);
    if (!IsActiveAndEnabled() || (color == Quor::Color::White && Emission == Quor::Color::Black)) {
        return;
    }
    for (const Ref<Renderer>& renderer : GetComponentsInChildren<Renderer>()) {
        // Nested tints multiply colours and add emission, so their order does not matter.
        renderer->_groupColor = renderer->_groupColor * color;
        renderer->_groupEmission = renderer->_groupEmission + Emission;
    }
}

} // namespace Quor
