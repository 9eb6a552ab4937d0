/*
 * Puts a balloon beside a reward's icon: TailFor picks the tail's side, and ShowText gives every
 * balloon the same vertical offset.
 */
#include "widgets/reward_balloon.h"

#include "rules/queries/texts.h"

namespace Quor::RewardBalloon {
namespace {

constexpr float PosY = 150;

} // namespace

TailPosition TailFor(int index, int count) {
    // Of three icons, index 0 has two after it and gives Left, index 1 gives Center and index 2
    // gives Right. An even count has no Center.
    const int indexFromEnd = count - 1 - index;
    if (index == indexFromEnd) {
        return TailPosition::Center;
    }
    return index < indexFromEnd ? TailPosition::Left : TailPosition::Right;
}

void ShowText(BalloonTipView& balloon, std::string text, Vector3 position, TailPosition tail, bool isBottom) {
    balloon.Show(std::move(text), position, {0, isBottom ? PosY : -PosY}, tail, isBottom);
}

void ShowDescription(BalloonTipView& balloon, int itemId, Vector3 position, TailPosition tail, bool isBottom) {
    ShowText(balloon, ItemExtensions::GetDescription(itemId), position, tail, isBottom);
}

void ShowRewards(BalloonTipView& balloon, const MasterData::Achievement& row, Vector3 position, TailPosition tail,
                 bool isBottom) {
    ShowText(balloon, "", position, tail, isBottom);
    balloon.ShowAchievementItemIcon(row);
}

} // namespace Quor::RewardBalloon
