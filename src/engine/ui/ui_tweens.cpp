/*
 * Makes tweens for common interface properties. Each function names a target and a way to read and
 * write one value, and Through wraps these into the two callbacks that Change takes.
 */
#include "engine/ui/ui_tweens.h"

#include "engine/ui/canvas.h"
#include "engine/ui/graphics/image.h"

namespace Quor::Tweens {
namespace {

template <class Target, class Get, class Set, class Value>
Tween Through(Owner owner, Ref<Target> target, Get get, Set set, Value to, float seconds) {
    // The captures are copies, because the tween outlives this call. std::invoke accepts both the
    // member functions that Fade passes and the lambdas of MoveAnchoredY.
    const auto read = [target, get] { return std::invoke(get, *target); };
    const auto write = [target, set](Value value) { std::invoke(set, *target, value); };
    return Change(owner, read, write, to, seconds).SetTarget(target);
}

} // namespace

Tween Fade(Owner owner, Ref<CanvasGroup> group, float to, float seconds) {
    return Member(owner, group, &CanvasGroup::Alpha, to, seconds);
}

Tween Fade(Owner owner, Ref<Graphic> graphic, float to, float seconds) {
    return Through(owner, graphic, &Graphic::Alpha, &Graphic::SetAlpha, to, seconds);
}

Tween Fill(Owner owner, Ref<Image> image, float to, float seconds) {
    return Through(owner, image, &Image::FillAmount, &Image::SetFillAmount, to, seconds);
}

Tween MoveAnchoredY(Owner owner, Ref<RectTransform> rect, float to, float seconds) {
    const auto get = [](RectTransform& moved) { return moved.AnchoredPosition().y; };
    // Reads x again at each write, so a change made to it during the tween is kept.
    const auto set = [](RectTransform& moved, float y) { moved.SetAnchoredPosition({moved.AnchoredPosition().x, y}); };
    return Through(owner, rect, get, set, to, seconds);
}

} // namespace Quor::Tweens
