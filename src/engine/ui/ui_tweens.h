#pragma once

#include "engine/tween/tween.h"

namespace Quor {
class CanvasGroup;
class Graphic;
class Image;
class RectTransform;
} // namespace Quor

/// Tweens of interface components. Each starts from the value that it finds when it begins to run.
namespace Quor::Tweens {

Tween Fade(Owner owner, Ref<CanvasGroup> group, float to, float seconds);
Tween Fade(Owner owner, Ref<Graphic> graphic, float to, float seconds);
Tween Fill(Owner owner, Ref<Image> image, float to, float seconds);

/// Leaves the other axis to others.
Tween MoveAnchoredY(Owner owner, Ref<RectTransform> rect, float to, float seconds);

} // namespace Quor::Tweens
