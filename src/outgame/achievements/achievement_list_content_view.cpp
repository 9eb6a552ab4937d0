/*
 * Fills one reusable row of a mission list. Refresh is the entry point: it stores the mission,
 * binds the claim and challenge buttons to it, and then draws reward, progress and state from the
 * mission and its master row. Taps on the reward box or icon are bound once in OnCreate and look
 * up what the row shows at the time of the tap, so they need no rebinding but do need an earlier
 * Refresh.
 */
#include "outgame/achievements/achievement_list_content_view.h"

#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/tables.h"
#include "protocol/models/achievement.h"
#include "protocol/reward_columns.h"
#include "protocol/schema/item_packs.h"
#include "rules/text/text_manager.h"
#include "widgets/icons/item_icon_view.h"
#include "widgets/reward_balloon.h"

namespace Quor {

REGISTER_COMPONENT(AchievementListContentView);

using namespace UserAchievements;
using RewardBalloon::TailPosition;

namespace {

/// The goal shown for a mission that is either done or not.
constexpr int ProgressAchievedValue = 1;

// Quest-clear and expedition missions ignore their target value and read as 0/1 or 1/1. Others use
// it as the goal, so a target of 10 with a count of 3 reads 3/10.
int GoalOf(const MasterData::Achievement& row) {
    using LocalAppConst::AchievementTargetType;
    const auto type = row.TargetType();
    const bool isDoneOrNot = type == AchievementTargetType::QuestClear || type == AchievementTargetType::Expedition;
    return isDoneOrNot ? ProgressAchievedValue : row.TargetValueA();
}

// Other mission types get an empty heading and reward count. The texts are set to empty, not
// skipped, because a reused row still holds those of its previous mission.
bool HasText(const MasterData::Achievement& row) {
    using LocalAppConst::AchievementMissionType;
    const auto type = row.MissionType();
    return type == AchievementMissionType::DailyQuest || type == AchievementMissionType::Achievement;
}

/// An item pack counts as the least of its first item.
SharedList<Shared<Server::Models::ItemObject>> RewardsOf(const MasterData::Achievement& row) {
    auto rewards = RewardColumns(row);
    const auto pack =
        MasterUtility::GetTable<MasterData::ItemPacks>().First(&MasterData::ItemPack::GroupId, row.ItemPackGroupId());
    // The lookup may find no pack, so the row is checked before it is read. The pack comes on top
    // of the column rewards: one column reward plus a pack makes two, and ShowReward then offers
    // the box instead of the icon.
    if (pack.IsValid()) {
        rewards.push_back(Share(Server::Models::ItemObject{.ItemId = pack.ItemId(), .ItemCount = pack.QuantityMin()}));
    }
    return rewards;
}

} // namespace

void AchievementListContentView::OnCreate() {
    ViewBase::OnCreate();
    _boxButton->OnClick().Subscribe(this, [this] { ShowRewardItemDialog(); });
    _dailyQuestRewardIcon->OnClickItemIconButton().Subscribe(this, [this] { OnclickItemIcon(); });
}

void AchievementListContentView::Refresh(Mission userAchievement, Owner owner, std::function<void(Mission)> onClick) {
    _userAchievement = userAchievement;
    GetNode()->Name = Format("mission{0}", userAchievement->AchievementId);
    // Drops the binding to the mission shown before. Without this, one tap on a reused row would
    // report both the old mission and the new one.
    _clicks.Dispose();
    // Both buttons feed one callback, which gets just the mission. The receiver can tell them
    // apart by its state, since the claim button shows on claimable missions and the challenge
    // button on those in progress.
    _clicks = _getRewardButton->OnClick()
                  .Merge(_challengeDailyQuestButton->OnClick())
                  .MapTo(userAchievement)
                  .Subscribe(owner, std::move(onClick));

    const MasterData::Achievement row = RowOf(userAchievement);
    _dailyQuestHeadingText->SetText(HasText(row) ? TextManager::Get(row.Description()) : "");
    ShowReward(row);
    ShowProgress(row);
    _claimableFrame->SetActive(IsClaimable(userAchievement));
    _getRewardButton->GetNode()->SetActive(IsClaimable(userAchievement));
    _challengeDailyQuestButton->GetNode()->SetActive(IsInProgress(userAchievement));
    _checkMark->SetActive(IsReceived(userAchievement));
}

// Compares ids, not objects, so a fresh copy of the same mission from a later reply still matches.
// False before the first Refresh.
bool AchievementListContentView::Comparison(const Mission& userAchievement) const {
    return _userAchievement && _userAchievement->AchievementId == userAchievement->AchievementId;
}

void AchievementListContentView::ShowReward(const MasterData::Achievement& row) {
    const auto rewards = RewardsOf(row);
    // One reward shows as an icon, two or more as a box that lists them when tapped, and none
    // hides both.
    _boxButton->GetNode()->SetActive(rewards.size() > 1);
    _dailyQuestRewardIcon->GetNode()->SetActive(rewards.size() == 1);
    if (rewards.size() == 1) {
        const Server::Models::ItemObject& reward = *rewards.front();
        _dailyQuestRewardIcon->RefreshIcon(reward.ItemId, reward.ItemCount, /*requireCount=*/0, /*iconName=*/{},
                                           /*numDisp=*/false, /*isRandromCount=*/false,
                                           static_cast<LocalAppConst::AttributeType>(reward.ItemAttribute));
        _dailyQuestPointRewardText->SetText(HasText(row) ? TextManager::FormatFixed("×{0}", reward.ItemCount) : "");
    }
}

void AchievementListContentView::ShowProgress(const MasterData::Achievement& row) {
    const std::int64_t count = _userAchievement->ConditionalCount;
    const int goal = GoalOf(row);
    // The divisor is at least 1, so a goal of 0 does not divide by zero, while the text below
    // keeps the real goal. The casts keep the fraction: 3 of 10 fills 0.3, where integers would
    // give 0.
    _questItemProgressbarBody->SetFillAmount(static_cast<float>(count) / static_cast<float>(std::max(goal, 1)));
    _questItemProgressbarText->SetText(Format("{0}/{1}", count, goal));
}

void AchievementListContentView::ShowRewardItemDialog() {
    RewardBalloon::ShowRewards(*_balloonTipView, RowOf(_userAchievement), _boxButton->GetNode()->Position(),
                               TailPosition::Left, /*isBottom=*/false);
}

void AchievementListContentView::OnclickItemIcon() {
    RewardBalloon::ShowDescription(*_balloonTipView, _dailyQuestRewardIcon->ItemId(),
                                   _dailyQuestRewardIcon->GetNode()->Position(), TailPosition::Left,
                                   /*isBottom=*/false);
}

} // namespace Quor
