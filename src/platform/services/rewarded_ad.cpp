/*
 * Plays a count-down card in place of a video and reports the course of it through events. `Load`
 * sets the flag that `Show` requires and clears again once the card has gone.
 */
#include "platform/services/rewarded_ad.h"

#include "engine/assets/templates.h"
#include "engine/loop/time.h"
#include "engine/reactive/streams.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "platform/services/reachability.h"

#include <cmath>

namespace Quor {

/// The picture that covers the screen in place of a video.
class StandInAdCard final : public Component {
public:
    /// True when it was watched to its end.
    Task<bool> Play() {
        // Subscribed before the first frame, so a tap at any time during the count-down is kept
        // until the loop looks.
        const Task<Unit> closing = _adCloseButton->OnClick().ToTask();
        // Unscaled time lets the count-down run on while the game's own time is slowed or stopped.
        for (float left = _seconds; left > 0; left -= Time::UnscaledDelta()) {
            if (closing.IsDone()) {
                co_return false;
            }
            // Rounded up, so that zero never shows: of 3 seconds, 2.4 left reads "3" with the bar
            // at 0.2.
            _countDownText->SetText(std::to_string(static_cast<int>(std::ceil(left))));
            _progressImage->SetFillAmount(1 - left / _seconds);
            co_await Streams::NextFrame();
        }
        co_return true;
    }

private:
    Ref<Button> _adCloseButton;
    Ref<Text> _countDownText;
    Ref<Image> _progressImage;
    float _seconds = 3;
    FIELDS(_adCloseButton, _countDownText, _progressImage, _seconds)
};

REGISTER_COMPONENT(StandInAdCard);

Task<> RewardedAd::InitializeService() {
    co_await Streams::NextFrame();
}

Task<> RewardedAd::Load() {
    co_await Streams::NextFrame();
    _isLoaded = Reachability::IsReachable && !_unitId.empty();
    (_isLoaded ? OnLoaded : OnFailedToLoad).Send();
}

Task<> RewardedAd::Show() {
    if (!_isLoaded || !Reachability::IsReachable) {
        co_await Streams::NextFrame();
        OnFailedToShow.Send();
        co_return;
    }
    // The card is there at once, so that no tap slips through.
    const Ref<Node> card = Templates::Spawn("ui/stand_in_ad");
    // A change of scene during the waits below would otherwise take the card away.
    card->KeepAcrossScenes();
    co_await Streams::NextFrame();
    OnOpening.Send();
    OnPaid.Send({.CurrencyCode = "USD"});

    const bool isWatched = co_await card->GetComponent<StandInAdCard>()->Play();
    card->Destroy();
    // Cleared before the last events, so their listeners already see that nothing is loaded.
    _isLoaded = false;
    if (isWatched) {
        OnUserEarnedReward.Send();
    }
    OnClosed.Send();
}

} // namespace Quor
