#pragma once

#include "widgets/balloon_tip_view.h"

/// The balloons of rewards, which all stand at one distance from their icon.
namespace Quor::RewardBalloon {

using TailPosition = BalloonTipView::TailPosition;

/// Where the tail is, for the icon at `index` of `count` in a line: on the side towards the nearer end.
TailPosition TailFor(int index, int count);

void ShowText(BalloonTipView& balloon, std::string text, Vector3 position, TailPosition tail, bool isBottom);
void ShowDescription(BalloonTipView& balloon, int itemId, Vector3 position, TailPosition tail, bool isBottom);
void ShowRewards(BalloonTipView& balloon, const MasterData::Achievement& row, Vector3 position, TailPosition tail,
                 bool isBottom);

} // namespace Quor::RewardBalloon
