#include "engine/ui/ui_tweens.h"

#include "engine/ui/canvas.h"
#include "engine/ui/controls/scroll_view.h"
#include "engine/ui/graphics/image.h"

namespace Quor::Tweens {
namespace {

template <class Target, class Get, class Set, class Value>
Tween Through(Owner owner, Ref<Target> target, Get get, Set set, Value to, float seconds) {
    const auto read = [target, get] { return std::invoke(get, *target); };
    const auto write = [target, set](Value value) { std::invoke(set, *target, value); };
    return Change(owner, read, write, to, seconds).SetTarget(target);
}

Tween MoveAnchoredAlong(Axis axis, Owner owner, Ref<RectTransform> rect, float to, float seconds) {
    const auto get = [axis](RectTransform& moved) { return Along(moved.AnchoredPosition(), axis); };
    const auto set = [axis](RectTransform& moved, float value) {
        Vector2 position = moved.AnchoredPosition();
        Along(position, axis) = value;
        moved.SetAnchoredPosition(position);
    };
    return Through(owner, rect, get, set, to, seconds);
}

} // namespace

Tween Fade(Owner owner, Ref<CanvasGroup> group, float to, float seconds) {
    return Member(owner, group, &CanvasGroup::Alpha, to, seconds);
}

Tween Fade(Owner owner, Ref<Graphic> graphic, float to, float seconds) {
    return Through(owner, graphic, &Graphic::Alpha, &Graphic::SetAlpha, to, seconds);
}

Tween Recolor(Owner owner, Ref<Graphic> graphic, Color to, float seconds) {
    return Through(owner, graphic, &Graphic::GetColor, &Graphic::SetColor, to, seconds);
}

Tween Fill(Owner owner, Ref<Image> image, float to, float seconds) {
    return Through(owner, image, &Image::FillAmount, &Image::SetFillAmount, to, seconds);
}

Tween MoveAnchored(Owner owner, Ref<RectTransform> rect, Vector2 to, float seconds) {
    return Through(owner, rect, &RectTransform::AnchoredPosition, &RectTransform::SetAnchoredPosition, to, seconds);
}

Tween MoveAnchoredX(Owner owner, Ref<RectTransform> rect, float to, float seconds) {
    return MoveAnchoredAlong(Axis::X, owner, rect, to, seconds);
}

Tween MoveAnchoredY(Owner owner, Ref<RectTransform> rect, float to, float seconds) {
    return MoveAnchoredAlong(Axis::Y, owner, rect, to, seconds);
}

Tween Resize(Owner owner, Ref<RectTransform> rect, Vector2 to, float seconds) {
    return Through(owner, rect, &RectTransform::SizeDelta, &RectTransform::SetSizeDelta, to, seconds);
}

Tween Scroll(Owner owner, Ref<ScrollView> view, Vector2 to, float seconds) {
    return Through(owner, view, &ScrollView::NormalizedPosition, &ScrollView::SetNormalizedPosition, to, seconds);
}

} // namespace Quor::Tweens
