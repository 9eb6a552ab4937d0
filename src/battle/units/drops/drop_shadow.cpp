/*
 * Keeps a black, half-transparent shadow at a fixed height just above zero and fades it in or out
 * over half a second. LateUpdate rewrites the height each frame, and the layer too while the flag
 * is set, so changes made earlier in the frame do not last.
 */
#include "battle/units/drops/drop_shadow.h"

#include "engine/render/world/sprite_renderer.h"
#include "engine/tween/tween.h"

namespace Quor {
namespace {

constexpr float ShadowHeight = 0.01F;
constexpr float ShadowAlpha = 0.5F;
constexpr float FadeTime = 0.5F;
constexpr int DefaultLayer = 0;

} // namespace

REGISTER_COMPONENT(DropShadow);

void DropShadow::OnCreate() {
    _shadowRenderer->Color = Color::Black.WithAlpha(ShadowAlpha);
}

// The next bullet must not inherit a shadow that has faded.
void DropShadow::OnDisable() {
    Tweens::KillAll(this);
    _shadowRenderer->Color.a = ShadowAlpha;
}

void DropShadow::LateUpdate() {
    const Ref<Node> node = GetNode();
    node->SetPosition(node->Position().WithY(ShadowHeight));
    if (_isFixedLayerToDefault) {
        node->SetLayer(DefaultLayer);
    }
}

void DropShadow::Fadeout() {
    Fade(ShadowAlpha, 0);
}

void DropShadow::Fadein() {
    Fade(0, ShadowAlpha);
}

void DropShadow::Fade(float fromAlpha, float toAlpha) {
    // A fade that starts during another replaces it, or two tweens would write the same alpha.
    Tweens::KillAll(this);
    _shadowRenderer->Color.a = fromAlpha;
    Tweens::To(this, fromAlpha, toAlpha, FadeTime, [this](float alpha) { _shadowRenderer->Color.a = alpha; });
}

} // namespace Quor
