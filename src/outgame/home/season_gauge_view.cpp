/*
 * Draws the season number, level and gauge, and plays point gains as a gauge that fills toward the
 * next reward step. SetSeasonData sets the state at once from SeasonProgress. SeasonDataAnimation
 * puts gains into _queuedPoints, which a single running routine drains pass by pass, raising the
 * shown level when a step is filled.
 */
#include "outgame/home/season_gauge_view.h"

#include "base/text.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "engine/ui/ui_tweens.h"
#include "outgame/bonuses/season_pass_item_view.h"
#include "persistence/stores/home_data_store.h"
#include "persistence/stores/reply_stores.h"
#include "protocol/schema/season_rewards.h"
#include "protocol/schema/seasons.h"
#include "rules/season_progress.h"

#include <algorithm>

namespace Quor {
namespace {

constexpr float SeasonPointGaugeDuration = 0.5F;

} // namespace

REGISTER_COMPONENT(SeasonGaugeView);

void SeasonGaugeView::SetSeasonData() {
    const MasterData::Season season = SeasonProgress::Season();
    SeasonButton->GetNode()->SetActive(season.IsValid());
    if (!season.IsValid()) {
        return;
    }
    _seasonText->SetText(std::to_string(season.Number()));
    _seasonLevelText->SetText(std::to_string(SeasonProgress::Level()));
    _seasonLevelGauge->SetFillAmount(
        SeasonProgress::Towards(SeasonProgress::Level() + 1, SeasonProgress::Points()).Fill());
    SeasonPassItemView->SetSeason(season);
    SeasonPassItemView->GetNode()->SetActive(!GetDataStore<UserSeasonDataStore>()->IsPurchaseBattlePass());
}

void SeasonGaugeView::SeasonDataAnimation(int addPoint, int currentPoint) {
    if (addPoint <= 0) {
        return;
    }
    if (_animation.IsRunning()) {
        _queuedPoints += addPoint;
    } else {
        // Assigned rather than added, so points left over from a run that ended at the last reward
        // are dropped.
        _queuedPoints = addPoint;
        _animation = StartRoutine(SeasonGaugeAnimation(currentPoint));
    }
}

Routine SeasonGaugeView::SeasonGaugeAnimation(int currentPoint) {
    const std::vector<MasterData::SeasonReward> rewards = SeasonProgress::Steps();
    auto target =
        std::ranges::find_if(rewards, [&](const auto& reward) { return reward.RequireKill() > currentPoint; });

    // With steps at 10 and 30, 5 points and a gain of 15 make 20: the first pass caps the fill at
    // 1, the second fills toward 30 with the same 20. The loop ends past the last step, or when
    // the gauge stays short and nothing was queued during the tween.
    for (int points = currentPoint; target != rewards.end();) {
        points += std::exchange(_queuedPoints, 0);
        const float fill = std::min(SeasonProgress::Towards(target->Step(), points).Fill(), 1.0F);
        co_await Tweens::Fill(this, _seasonLevelGauge, fill, SeasonPointGaugeDuration);
        if (fill == 1) {
            ShowNextLevel();
            _seasonLevelGauge->SetFillAmount(++target == rewards.end() ? 1 : 0);
        } else if (_queuedPoints == 0) {
            break;
        }
    }
}

void SeasonGaugeView::ShowNextLevel() {
    GetDataStore<HomeDataStore>()->SetIsBadgeSeasonBonus(true);
    // Counts up from the label itself, so a run through several steps shows them one by one. A
    // label that is not a number stays unchanged.
    if (const auto level = TryParseInt(_seasonLevelText->GetText())) {
        _seasonLevelText->SetText(std::to_string(*level + 1));
    }
}

} // namespace Quor
