#include "engine/animation/animatable.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"

namespace Quor {
namespace {

/// A canvas group comes last, so that it is the one to fade on a node that also has a graphic.
bool RegisterInterfaceProperties() {
    Animatable::Register<Graphic>("alpha", &Graphic::Alpha, &Graphic::SetAlpha);
    Animatable::Register<Graphic>("color", &Graphic::GetColor, &Graphic::SetColor);
    Animatable::Register<Image>("fill", &Image::FillAmount, &Image::SetFillAmount);
    Animatable::Register<RectTransform>("size", &RectTransform::SizeDelta, &RectTransform::SetSizeDelta);
    Animatable::Register("alpha", &CanvasGroup::Alpha);
    return true;
}

[[maybe_unused]] const bool IsRegistered = RegisterInterfaceProperties();

} // namespace
} // namespace Quor
