#pragma once

#include "engine/engine.h"
#include "framework/core/view_base.h"
#include "outgame/achievements/user_achievements.h"

namespace Quor {

class AchievementGaugeView;
class Animator;
class BalloonTipView;
class Button;
class CharaIconView;
class ItemIconView;
class Text;

/// One beginner mission on the card.
class AchievementStampContentView final : public Kestrel::ViewBase<> {
public:
    void Initialize(Mission achievement);
    /// Brings the stamp down on it.
    void GetStamp();
    void FinishStampAnimation();

    Mission Achievement() const { return _achievement; }

    Ref<Button> StampObjectButton;

private:
    void SetStamped(bool isStamped);

    Ref<ItemIconView> _achievementIcon;
    Ref<Text> _stanpAchievementText;
    Ref<Node> _stampObject;
    Ref<Node> _effBingo;
    Ref<Animator> _animation;
    FIELDS(StampObjectButton, _achievementIcon, _stanpAchievementText, _stampObject, _effBingo, _animation)

    Mission _achievement;
};

/// The beginner missions' card. It stamps what is done and opens the boxes reached, without being asked.
class AchievementStampView final : public Kestrel::ViewBase<> {
public:
    /// Receives the rewards and shows nothing. True on success.
    using AchievementReward = std::function<Task<bool>(Missions)>;

    void Initialize(Shared<Server::Models::GetUserAchievementsResponse> response, AchievementReward achievementReward);
    Task<> GetStamp();

private:
    void OnCreate() override;
    void ShowStamps();
    void DailyPointDisp();
    void ShowAgent();
    /// The agent in the last box; the empty row when there is none.
    MasterData::Veyra LastReward() const;

    Task<> GetStampAchievement();
    Task<bool> GetStampPointAchivement(Missions boxes);

    std::vector<Ref<AchievementStampContentView>> _list;
    Ref<AchievementGaugeView> _stampGauge;
    Ref<CharaIconView> _charaIcon;
    Ref<BalloonTipView> _balloonTip;
    FIELDS(_list, _stampGauge, _charaIcon, _balloonTip)

    Shared<Server::Models::GetUserAchievementsResponse> _getUserAchievementsResponse;
    AchievementReward _achievementReward;
};

} // namespace Quor
