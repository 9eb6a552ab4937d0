#include "outgame/home/season_gauge_view.h"

#include "app/android_back_key_manager.h"
#include "base/text.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "engine/ui/ui_tweens.h"
#include "masterdata/master_utility.h"
#include "persistence/stores/home_data_store.h"
#include "persistence/stores/reply_stores.h"
#include "protocol/schema/season_rewards.h"
#include "protocol/schema/seasons.h"

#include <algorithm>

namespace Quor {
namespace {

using Rewards = std::vector<MasterData::SeasonReward>;

constexpr float SeasonPointGaugeDuration = 0.5F;

/// How far the points have come from the step before `step` towards it. Past the last step that is 1.
float ProgressTowards(const Rewards& rewards, std::int64_t step, std::int64_t points) {
    const auto goal = std::ranges::find(rewards, step, &MasterData::SeasonReward::Step);
    if (goal == rewards.end()) {
        return 1;
    }
    const auto previous = std::ranges::find(rewards, step - 1, &MasterData::SeasonReward::Step);
    const std::int64_t start = previous == rewards.end() ? 0 : previous->RequireKill();
    return static_cast<float>(points - start) /
           static_cast<float>(std::max<std::int64_t>(goal->RequireKill() - start, 1));
}

} // namespace

REGISTER_COMPONENT(SeasonGaugeView);

void SeasonGaugeView::SetSeasonData() {
    const auto record = GetDataStore<UserSeasonDataStore>()->UserSeason;
    const MasterData::Season season = MasterUtility::GetSeason(record ? static_cast<int>(record->SeasonId) : 0);
    SeasonButton->GetNode()->SetActive(season.IsValid());
    if (season.IsValid()) {
        _seasonText->SetText(std::to_string(season.Number()));
        _seasonLevelText->SetText(std::to_string(record->Level));
        _seasonLevelGauge->SetFillAmount(ProgressTowards(MasterUtility::GetSeasonRewards(season.Id()),
                                                         record->Level + 1, record->DefeatEnemyCount.value_or(0)));
    }
}

void SeasonGaugeView::SeasonDataAnimation(int addPoint, int currentPoint) {
    if (addPoint <= 0) {
        return;
    }
    if (_animation.IsRunning()) {
        _queuedPoints += addPoint;
    } else {
        _queuedPoints = addPoint;
        _animation = StartRoutine(SeasonGaugeAnimation(currentPoint));
    }
}

Routine SeasonGaugeView::SeasonGaugeAnimation(int currentPoint) {
    const auto record = GetDataStore<UserSeasonDataStore>()->UserSeason;
    const Rewards rewards = record ? MasterUtility::GetSeasonRewards(static_cast<int>(record->SeasonId)) : Rewards();
    auto target =
        std::ranges::find_if(rewards, [&](const auto& reward) { return reward.RequireKill() > currentPoint; });

    for (int points = currentPoint; target != rewards.end();) {
        points += std::exchange(_queuedPoints, 0);
        const float fill = std::min(ProgressTowards(rewards, target->Step(), points), 1.0F);
        co_await Tweens::Fill(this, _seasonLevelGauge, fill, SeasonPointGaugeDuration);
        if (fill == 1) {
            ShowNextLevel();
            _seasonLevelGauge->SetFillAmount(++target == rewards.end() ? 1 : 0);
        } else if (_queuedPoints == 0) {
            break;
        }
    }
    AndroidBackKeyManager::SetIsEnableBackKey(true);
}

void SeasonGaugeView::ShowNextLevel() {
    GetDataStore<HomeDataStore>()->SetIsBadgeSeasonBonus(true);
    if (const auto level = TryParseInt(_seasonLevelText->GetText())) {
        _seasonLevelText->SetText(std::to_string(*level + 1));
    }
}

} // namespace Quor
