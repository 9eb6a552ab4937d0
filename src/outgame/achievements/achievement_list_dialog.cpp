/*
 * Runs the mission dialog with its four tabs, all drawn from the one reply held in the parameters.
 * Initialize wires the controls, SetParameters fills the lists and picks the opening tab, OnOpen
 * plays the voice and may take a stamp, and OnClose remembers the tab. Renew swaps the reply and
 * redraws while the dialog stays open. The flag _receivingAchievement marks a claim in progress;
 * while it is set, the close button, the back key and the signal that the day has ended are held
 * back.
 */
#include "outgame/achievements/achievement_list_dialog.h"

#include "engine/reactive/streams.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/controls/recycling_list.h"
#include "engine/ui/controls/toggle.h"
#include "engine/ui/graphics/text.h"
#include "engine/ui/layout/rect_transform.h"
#include "framework/utility/date_time_utility.h"
#include "masterdata/queries/constants.h"
#include "masterdata/system_voice.h"
#include "outgame/achievements/achievement_gauge_view.h"
#include "outgame/achievements/achievement_list_content_view.h"
#include "outgame/achievements/achievement_stamp_view.h"
#include "persistence/quor_save_utility.h"
#include "persistence/save_keys.h"
#include "persistence/stores/api_access_data_store.h"
#include "protocol/models/achievement.h"
#include "sound/sound_manager.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(AchievementListDialogView);

using namespace UserAchievements;

namespace {

using TabIndex = LocalAppConst::AchievementTabIndex;

// The stamp tab is left out, so IsHasNotBeenTakenAchievement does not report claimable stamps.
constexpr TabIndex TabsWithRows[] = {TabIndex::DailyQuest, TabIndex::Achievement, TabIndex::Event};
// Its length is also the bound in IsTab, which accepts 0 to 3 for these four. The enum values must
// therefore run from 0 without gaps.
constexpr TabIndex AllTabs[] = {TabIndex::DailyQuest, TabIndex::Achievement, TabIndex::Event, TabIndex::Stamp};

bool IsTab(int index) {
    return index >= 0 && index < std::ssize(AllTabs);
}

TabIndex LoadAchievementDialogData() {
    const int stored = QuorSaveUtility::LoadOrDefault<AchievementDialogData>(SaveKeys::AchievementDialog).SelectedTab;
    // A saved index outside the known tabs falls back to the daily one instead of being cast to a
    // tab that does not exist.
    return IsTab(stored) ? static_cast<TabIndex>(stored) : TabIndex::DailyQuest;
}

void RememberTab(int index) {
    QuorSaveUtility::Save(SaveKeys::AchievementDialog, AchievementDialogData{index});
}

} // namespace

Missions AchievementListDialogParameter::GetUserAchievementList(TabIndex tabIndex) const {
    switch (tabIndex) {
    case TabIndex::DailyQuest:
        return Response->DailyQuestList;
    case TabIndex::Achievement:
        return Response->AchievementList;
    case TabIndex::Event:
        return Response->EventAchievementList;
    // Just the stamp tab's missions. Its point entries, like the daily ones, are in separate
    // lists, which HasClaimable checks itself.
    case TabIndex::Stamp:
        return Response->BeginnerAchievementList;
    default:
        return nullptr;
    }
}

Stream<> AchievementListDialogView::OnFinished() const {
    const Stream<Mission> followed = AchievementDisp;
    // Close taps during a claim are dropped. Following a mission is merged in after the filter, so
    // it ends the dialog either way.
    return OnClickClose().Filter([this](auto) { return !_receivingAchievement; }).Merge(followed.AsUnit());
}

bool AchievementListDialogView::IsHasNotBeenTakenAchievement() const {
    return std::ranges::any_of(TabsWithRows, [this](TabIndex tab) { return HasClaimable(tab); });
}

void AchievementListDialogView::Initialize() {
    // A valid constant overwrites the remembered tab before OpeningTab reads it. A value out of
    // range leaves the player's last tab in force.
    if (const int firstTab = MasterUtility::GetConstInt("achievements_init_tab"); IsTab(firstTab)) {
        RememberTab(firstTab);
    }
    for (const TabIndex tab : AllTabs) {
        TabAt(tab).Toggle->OnValueChanged().Subscribe(this, [this, tab](bool isOn) {
            // The toggle reports being switched off as well, and reacting to that would select the
            // tab just left.
            if (isOn) {
                SelectTab(tab);
            }
        });
    }
    _bulkReceiveButton->OnClick().Subscribe(this, [this] { OnClickBulkReceiveButton(); });
    _dailyGauge->OnClickClaimable.Subscribe(this, [this] { OnClickDailyPointButton(); });
    _eventTitleButton->OnClick().Subscribe(this, [this] { OnClickEventTitleButtonArea(); });
}

void AchievementListDialogView::SetParameters(Shared<AchievementListDialogParameter> param) {
    ResetScroll(_dailyQuestContentScrollRect);
    // Drawn once right away, so the text is not stale until the timer's first tick.
    ShowRemainingTime();
    _whileOpen += Streams::Interval(_updateIntervalTime).Subscribe(this, [this] { ShowRemainingTime(); });

    TabAt(TabIndex::Event).Toggle->GetNode()->SetActive(!param->Response->EventAchievementList.empty());
    ShowLists();
    const TabIndex tab = OpeningTab();
    // Set silently and followed by a direct call, so SelectTab runs exactly once, even if this
    // toggle was already on and would have reported no change.
    TabAt(tab).Toggle->SetOnSilently(true);
    SelectTab(tab);
}

Task<> AchievementListDialogView::OnOpen() {
    // Waits for the base class's opening first, so that the voice and the stamp follow it.
    co_await QuorDialogViewBase::OnOpen();
    SoundManager::Instance()->PlaySystemVoice(SystemVoiceConstants::SystemVoiceType::AchieveVoice);
    if (_selectedTab == TabIndex::Stamp && HasStampsLeft()) {
        GetStamp();
    }
}

Task<> AchievementListDialogView::OnClose() {
    RememberTab(static_cast<int>(_selectedTab));
    ResetBallon();
    return QuorDialogViewBase::OnClose();
}

void AchievementListDialogView::OnHide() {
    // The rows are made with CloneWhileOpen, so the pool is emptied here and DailyQuestListDisp
    // clones new ones at the next opening.
    _dailyQuestContentList.clear();
}

bool AchievementListDialogView::ValidateAndroidBack() const {
    return !_receivingAchievement && QuorDialogViewBase::ValidateAndroidBack();
}

// A request for the stamp tab or a claimable stamp wins over the remembered tab. The remembered
// tab counts only while it is still offered: if it was the event tab and the event list is now
// empty, the daily tab opens.
TabIndex AchievementListDialogView::OpeningTab() const {
    if (_param->IsShowStampTab || HasClaimable(TabIndex::Stamp)) {
        return TabIndex::Stamp;
    }
    const TabIndex remembered = LoadAchievementDialogData();
    const bool isGone = (remembered == TabIndex::Stamp && !HasStampsLeft()) ||
                        (remembered == TabIndex::Event && _param->Response->EventAchievementList.empty());
    return isGone ? TabIndex::DailyQuest : remembered;
}

void AchievementListDialogView::SelectTab(TabIndex tab) {
    // Stored first, because UpdateNoticeState below reads it to decide on the bulk button.
    _selectedTab = tab;
    for (const TabIndex each : AllTabs) {
        TabAt(each).Content->SetActive(each == tab);
    }
    const bool isStamp = tab == TabIndex::Stamp;
    // The stamp tab stays visible while selected, even once its last stamp is received, and goes
    // away when the player switches to another tab.
    TabAt(TabIndex::Stamp).Toggle->GetNode()->SetActive(isStamp || HasStampsLeft());
    _bulkReceiveButton->GetNode()->SetActive(!isStamp);
    if (isStamp) {
        SetStamp();
    }
    ResetBallon();
    UpdateNoticeState();
}

bool AchievementListDialogView::HasStampsLeft() const {
    return _param->Response->BeginnerPointList.Any(IsNotReceived);
}

// Daily and stamp tabs have two sources, missions and point entries. A reached daily box alone is
// enough, even when no daily mission can be claimed.
bool AchievementListDialogView::HasClaimable(TabIndex tab) const {
    const Models::GetUserAchievementsResponse& lists = *_param->Response;
    return _param->GetUserAchievementList(tab).Any(IsClaimable) ||
           (tab == TabIndex::DailyQuest && lists.DailyPointList.Any(IsClaimable)) ||
           (tab == TabIndex::Stamp && lists.BeginnerPointList.Any(IsClaimable));
}

void AchievementListDialogView::SetStamp() {
    _stampView->Initialize(_param->Response,
                           [this](Missions missions) { return AchievementRewardGet(missions, /*isSkipDialog=*/true); });
}

void AchievementListDialogView::ShowRemainingTime() {
    const DateTime now = ServerClock().Now().ToUniversalTime();
    // If the end time cannot be parsed, now takes its place. The test below then compares now with
    // itself and fails, so a bad value never signals the end of the day.
    const DateTime end = DateTime::TryParse(_param->Response->DailyQuestEndAt.Text()).value_or(now).ToUniversalTime();
    _dailyQuestRemainingTimeText->SetText(DateTimeUtility::GetDailyQuestElapsedTimeText(now, end));
    // TryBegin comes last on purpose: the earlier tests short-circuit, so the pause is not begun
    // while the day still runs or a claim is under way. It keeps the timer's repeated calls from
    // sending the signal on each tick.
    if (now > end && !_receivingAchievement && _renewalPause.TryBegin()) {
        OnDayEnded.Send();
    }
}

void AchievementListDialogView::Renew(Shared<Models::GetUserAchievementsResponse> lists) {
    // Replaced before anything is drawn, since all the calls below read the reply through the
    // parameters.
    _param->Response = std::move(lists);
    ShowRemainingTime();
    ShowLists();
    // ShowLists does not touch the stamp view. When another tab is selected this can wait, because
    // SelectTab fills the view on entry.
    if (_selectedTab == TabIndex::Stamp) {
        SetStamp();
    }
}

void AchievementListDialogView::ShowLists() {
    DailyPointListDisp();
    DailyQuestListDisp();
    ShowList(_achievementList, _param->Response->AchievementList);
    EventListDisp();
    UpdateNoticeState();
}

void AchievementListDialogView::DailyPointListDisp() {
    const Missions boxes = _param->Response->DailyPointList;
    const int points = _param->Response->DailyPoint;
    // The last box marks the full gauge, so the list must run in ascending order. With boxes at
    // 20, 60 and 100, 50 points fill 0.5. Without boxes, or with a target of 0, the fill is 0 and
    // nothing is divided.
    const int full = boxes.empty() ? 0 : RowOf(boxes.back()).TargetValueA();
    _dailyGauge->Show(boxes, points, full > 0 ? static_cast<float>(points) / static_cast<float>(full) : 0);
}

void AchievementListDialogView::DailyQuestListDisp() {
    const Missions quests = _param->Response->DailyQuestList;
    // The pool grows but does not shrink here. After 5 quests, a reply with 3 reuses the first
    // three rows and hides the other two.
    while (_dailyQuestContentList.size() < quests.size()) {
        _dailyQuestContentList.push_back(
            CloneWhileOpen(_rowTemplate, _dailyQuestContentScrollRect->Content()->GetNode()));
    }
    for (std::size_t index = 0; index < _dailyQuestContentList.size(); ++index) {
        AchievementListContentView& row = *_dailyQuestContentList[index];
        row.GetNode()->SetActive(index < quests.size());
        if (index < quests.size()) {
            FillRow(row, quests[index]);
        }
    }
}

void AchievementListDialogView::ShowList(const MissionList& list, Missions missions) {
    const Missions listed = InListOrder(missions);
    // The source captures the ordered list, so its indexes fit the count set below even after
    // Renew has replaced the reply. Source and count are both in place before Refill.
    list.Scroll->SetSource(this, _rowTemplate->GetNode(), [this, listed](Ref<Node> row, int index) {
        FillRow(*row->GetComponent<AchievementListContentView>(), listed[index]);
    });
    list.Scroll->TotalCount = listed.Count();
    list.Scroll->Refill();
    list.EmptyNote->SetActive(listed.empty());
}

void AchievementListDialogView::FillRow(AchievementListContentView& row, Mission mission) {
    row.Refresh(mission, this, [this](Mission clicked) { OnClickAchievementButton(clicked); });
}

void AchievementListDialogView::UpdateNoticeState() {
    for (const TabIndex tab : AllTabs) {
        TabAt(tab).Notice->SetActive(HasClaimable(tab));
    }
    // Follows the selected tab alone, so SelectTab must call this too, not just the code that
    // changes the lists.
    _bulkReceiveButton->Interactable = HasClaimable(_selectedTab);
}

} // namespace Quor
