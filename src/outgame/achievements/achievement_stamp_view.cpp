/*
 * Shows the beginner missions as stamps, with a point gauge and the agent waiting in the last box,
 * and receives what is due. `Initialize` stores the shared response and the callback that makes
 * the requests, so it has to run before `GetStamp`. `GetStamp` first stamps and receives the
 * cleared missions, then opens the boxes that the gauge reports. The display is drawn from the
 * stored response, so after a request it is enough to draw again.
 */
#include "outgame/achievements/achievement_stamp_view.h"

#include "engine/animation/animator.h"
#include "engine/scene/lookup.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/agents.h"
#include "masterdata/queries/items.h"
#include "outgame/achievements/achievement_gauge_view.h"
#include "outgame/shop/shop_presenter.h"
#include "protocol/models/achievement.h"
#include "protocol/models/mail.h"
#include "protocol/reward_columns.h"
#include "protocol/schema/veyras.h"
#include "rules/agents/character_utility.h"
#include "rules/queries/texts.h"
#include "rules/text/text_manager.h"
#include "sound/sound_manager.h"
#include "widgets/dialogs/quor_dialog_utility.h"
#include "widgets/icons/chara_icon_view.h"
#include "widgets/icons/item_icon_view.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(AchievementStampContentView);
REGISTER_COMPONENT(AchievementStampView);

using namespace UserAchievements;

namespace {

constexpr double DelayStamp = 1;
// Stamps in a row. It turns a stamp's index into its column, from which the balloon's tail is
// chosen.
constexpr int TailPositionRow = 3;

// Each box stands a `Piece` of the gauge further on. A stamp is worth `Delta` up to the second, and then `Coefficient`.
constexpr float Piece = 0.25F;
constexpr float Delta = 0.07F;
constexpr float Coefficient = 0.05F;

// Suppose boxes at 1, 4 and 10 points. One point fills 0.25. Three points are 2 beyond the first
// box: 2 * 0.07 + 0.25 = 0.39. Six points are 2 beyond the second: 2 * 0.05 + 0.5 = 0.6. A later
// box that is passed overwrites the result of an earlier one, so the boxes must come in ascending
// order of target.
float GaugeFill(int points, const Missions& boxes) {
    float fill = static_cast<float>(points) * Piece;
    const float shares[] = {Delta, Coefficient, Coefficient};
    // Bounded by both lengths: fewer boxes than shares are fine, and a fourth box has no share and
    // is left out of the sum.
    for (std::size_t passed = 0; passed < std::min(boxes.size(), std::size(shares)); ++passed) {
        // Points that just equal a target do not count as beyond it, so the stretch before that
        // box still decides the fill.
        if (const int beyond = points - RowOf(boxes[passed]).TargetValueA(); beyond > 0) {
            fill = static_cast<float>(beyond) * shares[passed] + static_cast<float>(passed + 1) * Piece;
        }
    }
    return fill;
}

/// The empty row for an item that is no agent.
MasterData::Veyra AgentOf(int itemId) {
    const MasterData::Item item = MasterUtility::GetItem(itemId);
    // For an item of this category, `Value1` holds the agent's id.
    return item.Category() == LocalAppConst::ItemCategory::VeyraId ? MasterUtility::GetVeyra(item.Value1())
                                                                   : MasterData::Veyra();
}

// The first reward that is an agent decides the message, which names the agent and the item given
// in exchange. If that item has no valid row its name stays empty. Without an agent among the
// rewards the general message is used.
std::string BottomMessage(const MasterData::Achievement& row) {
    for (const auto& reward : RewardColumns(row)) {
        if (const MasterData::Veyra agent = AgentOf(reward->ItemId); agent.IsValid()) {
            const MasterData::Item exchange = MasterUtility::GetItem(row.ExchangeItemId1());
            return TextManager::Format("stamp_achievement_substitute_item_format", VeyraExtensions::GetName(agent),
                                       exchange.IsValid() ? TextManager::Get(exchange.Name()) : "");
        }
    }
    return TextManager::Get("stamp_achievement_bottom_message");
}

Task<> ShowPages(const Missions& received) {
    std::vector<MailDetailGetDialogParameter::ShowMailDialogContent> pages;
    for (const Mission& mission : received) {
        const MasterData::Achievement row = RowOf(mission);
        // The dialog shows mails, so the mission's rewards are wrapped in a mail made up here, one
        // page for each mission.
        pages.push_back({
            .Mail = Share(Server::Models::MailObject{.Items = RewardColumns(row)}),
            .Type = MailDetailGetDialogParameter::DialogTextType::VoteItemText,
            .TopMessage = TextManager::Format("stamp_achievement_clear_format", TextManager::Get(row.Description())),
            .BottomMessage = BottomMessage(row),
        });
    }
    return QuorDialogUtility::ShowMultiAchivementDialog(std::move(pages));
}

} // namespace

void AchievementStampContentView::Initialize(Mission achievement) {
    _achievement = achievement;
    const MasterData::Achievement row = RowOf(achievement);
    _stanpAchievementText->SetText(TextManager::Get(row.Description()));
    _achievementIcon->RefreshIcon(row.RewardItemId1(), row.RewardItemQuantity1());
    // The cell is filled again after requests, so an animation left from the last stamping is put
    // to rest before the state is set.
    FinishStampAnimation();
    SetStamped(IsReceived(achievement));
}

// Changes the display alone. The mission itself is received by `GetStampAchievement`.
void AchievementStampContentView::GetStamp() {
    SetStamped(true);
    _animation->Play("stamp", 0);
}

void AchievementStampContentView::FinishStampAnimation() {
    _animation->Play("rest", 0);
}

void AchievementStampContentView::SetStamped(bool isStamped) {
    _stampObject->SetActive(isStamped);
    _effBingo->SetActive(isStamped);
    _achievementIcon->GetNode()->SetActive(!isStamped);
    // A stamped cell hides its reward icon, and its button no longer opens the balloon that
    // describes the reward.
    StampObjectButton->Interactable = !isStamped;
}

void AchievementStampView::OnCreate() {
    ViewBase::OnCreate();
    for (int index = 0; const Ref<AchievementStampContentView>& stamp : _list) {
        // Indices 0 to 5 give the columns 0, 1, 2, 0, 1, 2.
        const auto tail = RewardBalloon::TailFor(index++ % TailPositionRow, TailPositionRow);
        // The mission is read at the moment of the click, so one subscription at creation keeps
        // working when `ShowStamps` puts another mission in the cell.
        stamp->StampObjectButton->OnClick().Subscribe(this, [this, stamp, tail] {
            RewardBalloon::ShowRewards(*_balloonTip, RowOf(stamp->Achievement()), stamp->GetNode()->Position(), tail,
                                       /*isBottom=*/true);
        });
    }
}

void AchievementStampView::Initialize(Shared<Server::Models::GetUserAchievementsResponse> response,
                                      AchievementReward achievementReward) {
    _getUserAchievementsResponse = std::move(response);
    _achievementReward = std::move(achievementReward);
    DailyPointDisp();
    ShowAgent();
    ShowStamps();
}

void AchievementStampView::ShowStamps() {
    // A vector of its own, so that sorting by id leaves the response's list in its order.
    std::vector<Mission> missions = _getUserAchievementsResponse->BeginnerAchievementList.View();
    std::ranges::sort(missions, {}, [](const Mission& mission) { return mission->AchievementId; });
    for (std::size_t index = 0; index < _list.size(); ++index) {
        // Cells without a mission are hidden: with 9 cells and 7 missions, the last two. Missions
        // beyond the number of cells are not shown.
        _list[index]->GetNode()->SetActive(index < missions.size());
        if (index < missions.size()) {
            _list[index]->Initialize(missions[index]);
        }
    }
}

void AchievementStampView::DailyPointDisp() {
    const Missions boxes = _getUserAchievementsResponse->BeginnerPointList;
    const int points = _getUserAchievementsResponse->BeginnerPoint;
    _stampGauge->Show(boxes, points, GaugeFill(points, boxes));
}

// Relies on the order of the boxes, and looks at the first reward of the last one.
MasterData::Veyra AchievementStampView::LastReward() const {
    const Missions boxes = _getUserAchievementsResponse->BeginnerPointList;
    return boxes.empty() ? MasterData::Veyra() : AgentOf(RowOf(boxes.back()).RewardItemId1());
}

void AchievementStampView::ShowAgent() {
    const MasterData::Veyra agent = LastReward();
    _charaIcon->GetNode()->SetActive(agent.IsValid());
    if (agent.IsValid()) {
        _charaIcon->RefreshIcon(agent, [this, agent] {
            RewardBalloon::ShowText(*_balloonTip, VeyraExtensions::GetName(agent), _charaIcon->GetNode()->Position(),
                                    RewardBalloon::TailPosition::Right, /*isBottom=*/true);
        });
    }
}

Task<> AchievementStampView::GetStamp() {
    // Stamps go first: receiving them may raise the points and so reach a box that the next step
    // can open.
    co_await GetStampAchievement();

    const int agentId = LastReward().Id();
    // Read before the boxes are opened. The effect is meant for an agent that the boxes bring, so
    // one owned already, or still missing afterwards, plays nothing.
    const bool wasOwned = static_cast<bool>(CharacterUtility::GetUserVeyra(agentId));
    const bool hasOpenedBoxes = co_await GetStampPointAchivement(_stampGauge->GetAchivementList());
    if (hasOpenedBoxes && !wasOwned && CharacterUtility::GetUserVeyra(agentId)) {
        co_await FindComponent<ShopPresenter>(Inactive::Include)->OugiEffect(agentId, {});
    }
}

Task<> AchievementStampView::GetStampAchievement() {
    // Taken before the request, because the reply refills the response and the pages below still
    // need the missions that were cleared.
    const Missions cleared = _getUserAchievementsResponse->BeginnerAchievementList.Where(IsClaimable);
    if (cleared.empty()) {
        co_return;
    }
    co_await Delay(DelayStamp);
    SoundManager::Instance()->SE()->Play(SoundDefine::SEType::QuorSeEquipment01);
    // The stamps come down before the request is sent, so that the player sees them without
    // waiting for the server.
    for (const Ref<AchievementStampContentView>& stamp : _list) {
        if (cleared.Contains(stamp->Achievement())) {
            stamp->GetStamp();
        }
    }
    co_await Delay(DelayStamp);

    const bool isReceived = co_await _achievementReward(cleared);
    // After a failure this takes the stamps off again.
    ShowStamps();
    // The pages are awaited first, so the gauge moves to the new points once the player is done
    // with them. After a failure the points have not changed and the gauge is left alone.
    if (isReceived) {
        co_await ShowPages(cleared);
        DailyPointDisp();
    }
}

Task<bool> AchievementStampView::GetStampPointAchivement(Missions boxes) {
    if (boxes.empty()) {
        co_return false;
    }
    co_await _stampGauge->OpenClaimable();
    const bool isReceived = co_await _achievementReward(boxes);
    // The gauge has already shown the boxes opening, so it is drawn again from the response after
    // a failure too.
    DailyPointDisp();
    if (isReceived) {
        co_await ShowPages(boxes);
    }
    co_return isReceived;
}

} // namespace Quor
