#pragma once

#include "engine/math/color.h"
#include "engine/math/vector.h"
#include "engine/tween/tween.h"

namespace Quor {
class CanvasGroup;
class Graphic;
class Image;
class RectTransform;
class ScrollView;
} // namespace Quor

/// Tweens of interface components. Each starts from the value that it finds when it begins to run.
namespace Quor::Tweens {

Tween Fade(Owner owner, Ref<CanvasGroup> group, float to, float seconds);
Tween Fade(Owner owner, Ref<Graphic> graphic, float to, float seconds);
Tween Recolor(Owner owner, Ref<Graphic> graphic, Color to, float seconds);
Tween Fill(Owner owner, Ref<Image> image, float to, float seconds);

Tween MoveAnchored(Owner owner, Ref<RectTransform> rect, Vector2 to, float seconds);
/// These two leave the other axis to others.
Tween MoveAnchoredX(Owner owner, Ref<RectTransform> rect, float to, float seconds);
Tween MoveAnchoredY(Owner owner, Ref<RectTransform> rect, float to, float seconds);
/// To a size delta.
Tween Resize(Owner owner, Ref<RectTransform> rect, Vector2 to, float seconds);
/// To a normalised position.
Tween Scroll(Owner owner, Ref<ScrollView> view, Vector2 to, float seconds);

} // namespace Quor::Tweens
