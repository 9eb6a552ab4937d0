#pragma once

#include "engine/engine.h"
#include "framework/core/view_base.h"

namespace Quor {

class AlphaFade;

/// The blinds: three coloured covers at different depths, of which one shows at a time.
class ScreenFadeView final : public Kestrel::ViewBase<> {
public:
    /// Leaves the whole screen covered, until a script lifts the blind.
    void Initialize();
    /// `view` is 1 for the stage alone, 2 for the stage and the window, and anything else for the whole screen.
    Task<> BlindShow(int view, float duration, const std::string& colorCode);
    /// Fades out the blind that was shown last. Before the first one it only uncovers the screen.
    Task<> BlindHide(float duration);
    /// Whether a blind lies over the window, where it takes the taps.
    bool IsWindowCovered() const;

private:
    void ShowOnly(Ref<AlphaFade> shown);
    std::array<Ref<AlphaFade>, 3> Covers() const { return {_bgCharaAlphaFade, _coverAlphaFade, _allAlphaFade}; }

    Ref<AlphaFade> _bgCharaAlphaFade;
    Ref<AlphaFade> _coverAlphaFade;
    Ref<AlphaFade> _allAlphaFade;
    FIELDS(_bgCharaAlphaFade, _coverAlphaFade, _allAlphaFade)

    Ref<AlphaFade> _currentAlphaFade;
};

} // namespace Quor
