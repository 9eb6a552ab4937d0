#pragma once

#include "app/controls/quor_button.h"

#include <optional>

namespace Quor {

/// A button that acts as soon as it is pressed, and again and again while it is held. The lock that other buttons
/// share does not hold it back, but no repeat falls into a request, and a stock dialog ends the hold.
class LevelUpButton final : public QuorButton {
public:
    /// Sends at the press, after `repeatStartFrame` frames of holding, and from then on every `repeatSpanFrame` frames.
    Stream<> OnTapAndRepeatLongTapAsObservable(int repeatStartFrame = 60, int repeatSpanFrame = 30) const;
    /// Ends the repeats as if the finger had been lifted.
    void CancelPointerDown() { _heldFrames.reset(); }

    bool AcceptsTaps() const override { return CanInteract(); }
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;

private:
    bool IsResting() const override { return false; }
    void Update() override;
    void OnDisable() override;

    std::optional<int> _heldFrames;
    /// In each frame of a press, how many have gone before.
    Subject<int> _onHeld;
};

} // namespace Quor
