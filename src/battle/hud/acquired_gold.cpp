/*
 * Shows the gold total and counts towards new ones; the presenter passes calls on to the view,
 * which keeps the number on show apart from the total.
 */
#include "battle/hud/acquired_gold.h"

#include "engine/ui/graphics/text.h"

namespace Quor {

REGISTER_COMPONENT(AcquiredGoldView);
REGISTER_COMPONENT(AcquiredGoldPresenter);

namespace {

constexpr float CountSeconds = 1;

} // namespace

Task<> AcquiredGoldView::UpdateGoldValue(int value) {
    _total = value;
    // From 0, totals of 50 and then 80 count to 50 first and then to 80, while GetGoldValue gives
    // 80 at once.
    co_await WaitWhile([this] { return _acquiredGoldValueTween.IsActive(); });
    const auto show = [this](int gold) { Show(gold); };
    _acquiredGoldValueTween = Tweens::To(this, _shownGold, value, CountSeconds, show);
}

void AcquiredGoldView::SetGoldValue(int value) {
    if (value >= 0) {
        _total = value;
        Show(value);
    }
}

void AcquiredGoldView::Show(int gold) {
    _shownGold = gold;
    _acquiredGoldText->SetText(std::to_string(gold));
}

} // namespace Quor
