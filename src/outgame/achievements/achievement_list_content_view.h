#pragma once

#include "engine/engine.h"
#include "framework/core/view_base.h"
#include "outgame/achievements/user_achievements.h"

namespace Quor {

class BalloonTipView;
class Button;
class Image;
class ItemIconView;
class Text;

/// One mission of a list: its reward, its progress, and the button that claims or follows it.
class AchievementListContentView final : public Kestrel::ViewBase<> {
public:
    /// `onClick` is told of both buttons.
    void Refresh(Mission userAchievement, Owner owner, std::function<void(Mission)> onClick);
    /// Whether it shows that mission.
    bool Comparison(const Mission& userAchievement) const;

private:
    void OnCreate() override;
    void ShowReward(const MasterData::Achievement& row);
    void ShowProgress(const MasterData::Achievement& row);
    void ShowRewardItemDialog();
    void OnclickItemIcon();

    Ref<Text> _dailyQuestHeadingText;
    Ref<ItemIconView> _dailyQuestRewardIcon;
    Ref<Text> _dailyQuestPointRewardText;
    Ref<Image> _questItemProgressbarBody;
    Ref<Text> _questItemProgressbarText;
    Ref<Button> _getRewardButton;
    Ref<Button> _challengeDailyQuestButton;
    Ref<Node> _checkMark;
    Ref<Node> _claimableFrame;
    Ref<Button> _boxButton;
    Ref<BalloonTipView> _balloonTipView;
    FIELDS(_dailyQuestHeadingText, _dailyQuestRewardIcon, _dailyQuestPointRewardText, _questItemProgressbarBody,
           _questItemProgressbarText, _getRewardButton, _challengeDailyQuestButton, _checkMark, _claimableFrame,
           _boxButton, _balloonTipView)

    Mission _userAchievement;
    Subscription _clicks;
};

} // namespace Quor
