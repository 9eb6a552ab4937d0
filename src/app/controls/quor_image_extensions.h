#pragma once

#include "engine/tween/tween.h"

namespace Quor {

class Image;
class RectTransform;

namespace QuorImageExtensions {

Tween ToAlpha(Ref<Image> image, float toValue, float duration);
/// Resizes the image, in proportion, to the target's height. One without a height stays as it is.
void SetSizeDeltaByHeight(Ref<Image> image, Ref<RectTransform> fitTargetRect);

} // namespace QuorImageExtensions

} // namespace Quor
