/*
 * Runs the screen fade and the connecting and loading indicators. One image serves both as the
 * cover and as the block on input: a fade-out raises both, and a fade-in lowers them unless a
 * connection is still counted. Setting a count holds it at zero or above and refreshes the
 * indicators, whose common frame shows while either count is positive.
 */
#include "app/fade/fade_manager.h"

#include "base/scope_guard.h"
#include "engine/ui/graphics/image.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(FadeManager);

namespace {

Color WithAlpha(Color color, float alpha) {
    color.a = alpha;
    return color;
}

} // namespace

FadeManager::FadeManager() = default;

void FadeManager::OnCreate() {
    Singleton::OnCreate();
    Reset();
}

void FadeManager::Reset() {
    ++_connectingResets;
    _connectingCount = _loadingCount = 0;
    _isInFadeIn = _isInFadeOut = _isCountedAsLoad = false;
    _fadeImage->SetColor(WithAlpha(_fadeColor, 0));
    SetRaycast(false);
    ShowIndicators();
}

Task<> FadeManager::FadeOut(Owner owner, std::function<void()> callBack, bool notAsLoad) {
    _isInFadeOut = true;
    // The guard clears the flag even if the callback throws. It lives to the end of the method, so
    // the flag is still set while the callback runs.
    const ScopeGuard endFade([this] { _isInFadeOut = false; });
    SetRaycast(true);
    // One fade-in ends any number of fade-outs, so together they count once.
    if (!notAsLoad && !std::exchange(_isCountedAsLoad, true)) {
        IncreaseLoading();
    }
    co_await FadeTo(1);
    // The owner may have been destroyed during the fade, and its callback is then dropped.
    if (owner && callBack) {
        callBack();
    }
}

Task<> FadeManager::FadeIn(Owner owner, std::function<void()> callBack, bool notAsLoad) {
    // With nothing covered there is nothing to fade, and only the callback runs.
    if (IsFade()) {
        _isInFadeIn = true;
        co_await FadeTo(0);
        _isInFadeIn = false;
        // A fade-out that began meanwhile needs its block and its count.
        if (!_isInFadeOut) {
            SetRaycast(_connectingCount > 0);
            if (!notAsLoad && std::exchange(_isCountedAsLoad, false)) {
                DecreaseLoading();
            }
        }
    }
    if (owner && callBack) {
        callBack();
    }
}

Task<> FadeManager::FadeTo(float alpha) {
    // Starting from the present colour avoids a jump when the cover is only partly there. From
    // alpha 0.5 to 0, half of `FadeTime` gives 0.25.
    const Color from = _fadeImage->GetColor();
    const Color to = WithAlpha(_fadeColor, alpha);
    for (float time = 0; time < FadeTime; time += Time::UnscaledDelta()) {
        _fadeImage->SetColor(Lerp(from, to, time / FadeTime));
        co_await NextFrame();
    }
    // The loop ends before it draws the full value, so it is set here. `IsFade` needs an alpha of
    // exactly 0 to report that the cover is gone.
    _fadeImage->SetColor(to);
}

bool FadeManager::IsFade() const {
    return _fadeImage->Alpha() > 0;
}

void FadeManager::SetRaycast(bool isRaycastTarget) {
    _fadeImage->RaycastTarget = isRaycastTarget;
}

void FadeManager::SetConnectingCount(int count) {
    const bool wasConnecting = _connectingCount > 0;
    _connectingCount = std::max(count, 0);
    if (_connectingCount > 0) {
        SetRaycast(true);
    } else if (wasConnecting && !IsInFade() && !IsFade()) {
        // While a cover still shows, the block is left to the fade-in, which lifts it at its end.
        SetRaycast(false);
    }
    ShowIndicators();
}

void FadeManager::ResetConnectingCount() {
    ++_connectingResets;
    SetConnectingCount(0);
}

void FadeManager::SetLoadingCount(int count) {
    _loadingCount = std::max(count, 0);
    // At zero the share of the fade-outs is gone as well, so the next fade-in must not take it off
    // a second time.
    _isCountedAsLoad = _isCountedAsLoad && _loadingCount > 0;
    ShowIndicators();
}

void FadeManager::ShowIndicators() {
    _connectTextArea->SetActive(_connectingCount > 0);
    _loadingTextArea->SetActive(_loadingCount > 0);
    _loadingUI->SetActive(_connectingCount > 0 || _loadingCount > 0);
}

} // namespace Quor
