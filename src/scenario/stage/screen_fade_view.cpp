/*
 * Covers the screen with one of three coloured blinds and fades it in or out. `ShowOnly` keeps at
 * most one cover's node active, and `_currentAlphaFade` remembers the one that `BlindShow` chose,
 * for `BlindHide` to lift.
 */
#include "scenario/stage/screen_fade_view.h"

#include "app/fade/alpha_fade.h"
#include "engine/ui/graphics/image.h"

namespace Quor {

REGISTER_COMPONENT(ScreenFadeView);

void ScreenFadeView::Initialize() {
    for (const Ref<AlphaFade>& cover : Covers()) {
        cover->KillTweener();
        cover->SetAlpha(cover == _allAlphaFade ? 1 : 0);
    }
    ShowOnly(_allAlphaFade);
}

Task<> ScreenFadeView::BlindShow(int view, float duration, const std::string& colorCode) {
    _currentAlphaFade = view == 1 ? _bgCharaAlphaFade : view == 2 ? _coverAlphaFade : _allAlphaFade;
    // Text that is no colour gives black.
    _currentAlphaFade->GetComponent<Image>()->SetColor(ParseColor(colorCode).value_or(Color::Black));
    ShowOnly(_currentAlphaFade);
    return _currentAlphaFade->FadeIn({}, std::max(duration, 0.0F));
}

Task<> ScreenFadeView::BlindHide(float duration) {
    // Before the first `BlindShow` the current cover is null. It matches none of the three, so
    // this switches them all off, including the one left by `Initialize`.
    ShowOnly(_currentAlphaFade);
    if (!_currentAlphaFade) {
        return {};
    }
    // Holds the cover itself, because a later `BlindShow` may change `_currentAlphaFade` before
    // this fade ends.
    const auto switchOff = [cover = _currentAlphaFade] { cover->GetNode()->SetActive(false); };
    return _currentAlphaFade->FadeOut(switchOff, std::max(duration, 0.0F));
}

bool ScreenFadeView::IsWindowCovered() const {
    return _allAlphaFade->GetNode()->IsActiveSelf() || _coverAlphaFade->GetNode()->IsActiveSelf();
}

void ScreenFadeView::ShowOnly(Ref<AlphaFade> shown) {
    for (const Ref<AlphaFade>& cover : Covers()) {
        cover->GetNode()->SetActive(cover == shown);
    }
}

} // namespace Quor
