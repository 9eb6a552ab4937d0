/*
 * Starts alpha fades on an image, and scales an image to match the height of another rectangle.
 */
#include "app/controls/quor_image_extensions.h"

#include "engine/ui/graphics/image.h"
#include "engine/ui/ui_tweens.h"

namespace Quor::QuorImageExtensions {

Tween ToAlpha(Ref<Image> image, float toValue, float duration) {
    return Tweens::Fade(image, Ref<Graphic>(image), toValue, duration);
}

void SetSizeDeltaByHeight(Ref<Image> image, Ref<RectTransform> fitTargetRect) {
    const Ref<RectTransform> rect = image->GetRect();
    if (const float height = rect->Size().y; height > 0) {
        // A height of 100 against a target of 200 doubles both components of the size delta.
        rect->SetSizeDelta(rect->SizeDelta() * (fitTargetRect->Size().y / height));
    }
}

} // namespace Quor::QuorImageExtensions
