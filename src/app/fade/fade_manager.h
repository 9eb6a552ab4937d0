#pragma once

#include "engine/engine.h"
#include "engine/math/color.h"
#include "framework/core/singleton.h"

#include <functional>

namespace Quor {

class Image;

/// The layer that covers the screen between scenes, with the connecting and loading indicators.
class FadeManager final : public Singleton<FadeManager> {
public:
    static constexpr std::string_view PrefabPath = "singletons/fade_manager";

    FadeManager();

    /// Covers the screen and blocks touches until the next fade-in. Unless `notAsLoad`, that span counts as a load.
    Task<> FadeOut(bool notAsLoad = false) { return FadeOut(this, nullptr, notAsLoad); }
    Task<> FadeOut(Owner owner, std::function<void()> callBack, bool notAsLoad = false);
    /// Ends at once, and changes nothing, when the screen is clear.
    Task<> FadeIn(bool notAsLoad = false) { return FadeIn(this, nullptr, notAsLoad); }
    Task<> FadeIn(Owner owner, std::function<void()> callBack, bool notAsLoad = false);

    /// Whether a fade is running.
    bool IsInFade() const { return _isInFadeIn || _isInFadeOut; }
    /// Whether the screen is covered at all.
    bool IsFade() const;

    void ChangeFadeColor(Color color) { _fadeColor = color; }
    void SetRaycast(bool isRaycastTarget);

    /// Prefer the guards of `LoadingManager`.
    void IncreaseConnecting() { SetConnectingCount(_connectingCount + 1); }
    void DecreaseConnecting() { SetConnectingCount(_connectingCount - 1); }
    /// Forgets the requests that are out, so that their end is not to be counted.
    void ResetConnectingCount();
    int ConnectingResets() const { return _connectingResets; }
    bool IsConnecting() const { return _connectingCount > 0; }
    void IncreaseLoading() { SetLoadingCount(_loadingCount + 1); }
    void DecreaseLoading() { SetLoadingCount(_loadingCount - 1); }
    void ResetLoadingCount() { SetLoadingCount(0); }

    /// A clear screen that takes touches, without indicators.
    void Reset();

    float FadeTime = 0.15F;

private:
    void OnCreate() override;
    Task<> FadeTo(float alpha);
    void SetConnectingCount(int count);
    void SetLoadingCount(int count);
    void ShowIndicators();

    Ref<Image> _fadeImage;
    Ref<Node> _loadingUI;
    Ref<Node> _connectTextArea;
    Ref<Node> _loadingTextArea;
    Color _fadeColor = Color::Black;
    FIELDS(_fadeImage, _loadingUI, _connectTextArea, _loadingTextArea, _fadeColor, FadeTime)

    bool _isInFadeIn = false;
    bool _isInFadeOut = false;
    bool _isCountedAsLoad = false;
    int _connectingCount = 0;
    int _connectingResets = 0;
    int _loadingCount = 0;
};

} // namespace Quor
