/*
 * Switches between full-screen picture layers, one per depth, with an extra backdrop for depth 0.
 * `Depth` records the layer shown last, and hiding works from it, so showing has to come first for
 * a hide to find the right layer. Each layer pairs an image with an alpha fade and reports through
 * `IsFade` while that fade is awaited.
 */
#include "scenario/stage/event_root_view.h"

#include "app/fade/alpha_fade.h"
#include "engine/ui/graphics/image.h"
#include "framework/extensions/ui_extensions.h"

namespace Quor {

REGISTER_COMPONENT(AdvEventView);
REGISTER_COMPONENT(EventRootView);

namespace {

constexpr float HideTime = 1;

} // namespace

void AdvEventView::Initialize() {
    _currentImage->SetColor(Color::Clear);
    // Stopped before the alpha is set, or a running fade would overwrite the 0.
    _alphaFade->KillTweener();
    SetAlpha(0);
}

void AdvEventView::Clear() {
    SceneObjectExtensions::DefaultWithChildren(_currentImage->GetNode());
}

void AdvEventView::SetAlpha(float alpha) {
    _alphaFade->SetAlpha(alpha);
}

Task<> AdvEventView::FadeIn(float duration) {
    // Starts from 0 whatever the alpha was, so a repeated fade-in runs its full length.
    SetAlpha(0);
    IsFade = true;
    co_await _alphaFade->FadeIn({}, duration);
    IsFade = false;
}

Task<> AdvEventView::FadeOut(float duration) {
    IsFade = true;
    co_await _alphaFade->FadeOut({}, duration);
    IsFade = false;
}

void EventRootView::Initialize() {
    _eventOverBg->SetActive(false);
    for (const Ref<AdvEventView>& view : _eventViews) {
        view->Initialize();
        view->Hide();
    }
}

void EventRootView::ShowEvent(int depth) {
    // A depth without a layer throws here, before `Depth` or any layer has changed.
    const Ref<AdvEventView> shown = _eventViews.at(depth);
    Depth = depth;
    shown->Clear();
    shown->Show();
    for (const Ref<AdvEventView>& other : _eventViews) {
        if (other != shown) {
            other->SetAlpha(0);
            other->Hide();
        }
    }
    if (depth == 0) {
        _eventOverBg->SetActive(true);
    }
}

void EventRootView::HideEvent(int id, int depth, bool fade) {
    const Ref<AdvEventView> view = _eventViews.at(Depth);
    const bool isWhicheverShows = id < 0;
    // A negative `id` asks whether the last layer is still switched on, while any other compares
    // depths. With `Depth` at 1, a call with id 5 and depth 0 does nothing.
    if (isWhicheverShows ? !view->GetNode()->IsActiveSelf() : depth != Depth) {
        return;
    }
    if (fade || isWhicheverShows) {
        view->FadeOut(HideTime);
    } else {
        view->SetAlpha(0);
    }
    if (!isWhicheverShows) {
        _eventOverBg->SetActive(false);
    }
    view->Hide();
}

} // namespace Quor
