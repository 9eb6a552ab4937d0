#pragma once

#include "engine/engine.h"
#include "framework/core/view_base.h"

namespace Quor {

class AlphaFade;
class Image;

/// The layer for a full-screen picture at one depth. Nothing loads a picture into it.
class AdvEventView final : public Kestrel::ViewBase<> {
public:
    void Initialize();
    void Clear();
    void Show() { GetNode()->SetActive(true); }
    void Hide() { GetNode()->SetActive(false); }
    void SetAlpha(float alpha);
    Task<> FadeIn(float duration);
    Task<> FadeOut(float duration);

    bool IsFade = false;

private:
    Ref<Image> _currentImage;
    Ref<AlphaFade> _alphaFade;
    FIELDS(_currentImage, _alphaFade)
};

/// Shows one of its event layers at a time. The one at depth 0 has a backdrop.
class EventRootView final : public Kestrel::ViewBase<> {
public:
    void Initialize();
    void ShowEvent(int depth);
    /// With a negative `id` it hides the layer that shows, and otherwise only if that is the one at `depth`.
    void HideEvent(int id, int depth, bool fade);
    void HideEvent() { HideEvent(0, Depth, true); }

    /// Of the layer shown last.
    int Depth = 0;

private:
    std::vector<Ref<AdvEventView>> _eventViews;
    Ref<Node> _eventOverBg;
    FIELDS(_eventViews, _eventOverBg)
};

} // namespace Quor
