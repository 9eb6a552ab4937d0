#pragma once

#include "engine/engine.h"
#include "outgame/achievements/user_achievements.h"
#include "widgets/reward_balloon.h"

namespace Quor {

class Animator;
class Button;
class Image;
class Sprite;
class Text;

/// A box that opens at a number of points.
class AchievementBoxView final : public Component {
public:
    /// Without an entry it stays shut and takes no taps.
    void Show(Mission entry);
    /// Plays the opening, and leaves it open.
    Task<> Open();

    Mission Entry() const { return _entry; }

    Ref<Button> BoxButton;
    /// The side of its balloon's tail.
    RewardBalloon::TailPosition Tail = RewardBalloon::TailPosition::Left;

private:
    Ref<Image> _treasure;
    Ref<Animator> _animator;
    Ref<Text> _countText;
    Ref<Node> _reachedMark;
    Ref<Node> _shine;
    Shared<Sprite> _openSprite;
    Shared<Sprite> _closeSprite;
    FIELDS(BoxButton, Tail, _treasure, _animator, _countText, _reachedMark, _shine, _openSprite, _closeSprite)

    Mission _entry;
};

/// A gauge of points with boxes along it: that of the day, and that of the stamp card.
class AchievementGaugeView final : public Component {
public:
    void Show(Missions entries, int points, float fill);
    /// Those of the entries that have a box.
    Missions GetAchivementList() const;
    /// Opens all the claimable boxes at once.
    Task<> OpenClaimable();

    /// Any other box shows what it holds.
    Subject<> OnClickClaimable;

private:
    void OnCreate() override;
    void OnClickBox(const AchievementBoxView& box);
    std::vector<Ref<AchievementBoxView>> ClaimableBoxes() const;

    Ref<Image> _totalGaugeBody;
    Ref<Text> _nowProgressText;
    std::vector<Ref<AchievementBoxView>> _pointContentList;
    Ref<BalloonTipView> _balloonTip;
    FIELDS(_totalGaugeBody, _nowProgressText, _pointContentList, _balloonTip)
};

} // namespace Quor
