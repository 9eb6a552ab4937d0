#include "engine/animation/animatable.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphics/image.h"

namespace Quor {
namespace {

/// Where clips move an interface node from. It is kept by its anchors, since layout moves the local position.
class AnchoredRest final : public Component {
public:
    std::optional<Vector2> Position;

private:
    FIELDS(Position)
};

std::optional<Animatable> BindAnchoredPosition(Node& node) {
    const Ref<RectTransform> rect = RectTransform::Of(node);
    if (!rect) {
        return std::nullopt;
    }
    std::optional<Vector2>& rest = node.GetOrAddComponent<AnchoredRest>()->Position;
    if (!rest) {
        rest = rect->AnchoredPosition();
    }
    return Animatable{.Set = [rect, from = *rest](const Channels& offset) {
        rect->SetAnchoredPosition(from + FromChannels<Vector2>(offset));
    }};
}

/// A canvas group comes last, so that it is the one to fade on a node that also has a graphic.
bool RegisterInterfaceProperties() {
    Animatable::Register<Graphic>("alpha", &Graphic::Alpha, &Graphic::SetAlpha);
    Animatable::Register<Graphic>("color", &Graphic::GetColor, &Graphic::SetColor);
    Animatable::Register<Image>("fill", &Image::FillAmount, &Image::SetFillAmount);
    Animatable::Register<RectTransform>("size", &RectTransform::SizeDelta, &RectTransform::SetSizeDelta);
    Animatable::Register("position", BindAnchoredPosition);
    Animatable::Register("alpha", &CanvasGroup::Alpha);
    return true;
}

[[maybe_unused]] const bool IsRegistered = RegisterInterfaceProperties();

} // namespace
} // namespace Quor
