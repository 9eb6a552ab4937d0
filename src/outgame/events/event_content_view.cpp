/*
 * Draws one event quest's panel: level, tries, price, banner and count-down. SetData and
 * SetEventMasterContent are the two ways in; both store _content, which the drawing methods and
 * tap handlers read, so one of them must run first. ShowLevel redraws what depends on the level
 * and ends in PlayButtonTextUpdate, where GetChallengeState picks one of four states,
 * SetChallengeState switches the widgets and a method for that state writes the texts.
 * SetUpdateTimeEvent runs apart from this and sends OnEventTimeLimit when the time is up.
 */
#include "outgame/events/event_content_view.h"

#include "app/assets/background_sprite_loader.h"
#include "app/game_manager.h"
#include "engine/reactive/streams.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/controls/scroll_view.h"
#include "engine/ui/graphics/text.h"
#include "framework/utility/date_time_utility.h"
#include "framework/utility/utility.h"
#include "masterdata/queries/events.h"
#include "outgame/events/event_content.h"
#include "persistence/stores/api_access_data_store.h"
#include "persistence/stores/user_data_store.h"
#include "rules/campaign_utility.h"
#include "rules/text/text_manager.h"
#include "widgets/dialogs/quor_dialog_utility.h"
#include "widgets/icons/element_icon_view.h"
#include "widgets/icons/item_icon_view.h"

#include <cmath>

namespace Quor {

REGISTER_COMPONENT(EventContentView);

namespace {

/// The `Cycle` of a quest whose tries do not come back daily.
constexpr int OncePerTerm = 1;

/// After a first win the player moves on to the level that it opened; after any other battle the level stays.
bool KeepsLevelJustPlayed(const EventContent& event) {
    const auto game = GameManager::Instance();
    const auto record = event.ChapterRecord(game->ChapterIdClearedInLatest.ChapterId);
    // The 1 stands for the clear just made: a first win gives 1 > 1, false, so ChooseLevel takes
    // LatestLevel, and a second gives 2 > 1, true. After a loss, one earlier win is enough.
    return game->EventContent.EventQuestId == event.EventQuest->Id && record &&
           record->WinCount > (game->ChapterIdClearedInLatest.IsClear ? 1 : 0);
}

} // namespace

void EventContentView::Initialize(Ref<BalloonTipView> balloonTip, EventApis apis) {
    _balloonTip = balloonTip;
    _apis = std::move(apis);
    _eventTypeButton->OnClick().Subscribe(this, [this] { OnClickEventType(); });
    // Reads _content at the tap, so the handler follows the panel when it is given another quest.
    _rankConditionButton->OnClick().Subscribe(this, [this] { QuorDialogUtility::ShowRankDialog(_content->Chapter()); });
    for (int index = 0; index < std::ssize(_itemIconList); ++index) {
        _itemIconList[index]->Initialize();
        _itemIconList[index]->OnClickItemIconButton().Subscribe(this, [this, index] { OnclickItemIcon(index); });
    }
}

Stream<> EventContentView::OnClickPlayButton() const {
    return _playButton->OnClick();
}

Stream<> EventContentView::OnClickSelectLevelButton() const {
    return _selectLevelButton->OnClick();
}

Stream<> EventContentView::OnClickLockButton() const {
    return _lockButton->OnClick();
}

Vector3 EventContentView::LevelButtonPosition() const {
    return _selectLevelButton->GetNode()->Position();
}

bool EventContentView::IsEventLocked() const {
    return _content->IsLocked();
}

bool EventContentView::HasStarted() const {
    // The null test comes first because EventContent::HasStarted reads the server's quest. A panel
    // without one is therefore never playable.
    return _content->EventQuest && _content->HasStarted();
}

bool EventContentView::IsPlayable() const {
    return !IsEventLocked() && HasStarted();
}

// Needs a quest that the server lists, as EventQuest is dereferenced at once. The level is chosen
// before ShowLevel, which would otherwise draw level 0. The count-down runs to the end of a
// started quest and to the start of a coming one.
void EventContentView::SetData(Shared<EventContent> eventContent) {
    _content = eventContent;
    const Models::EventQuest& quest = *_content->EventQuest;
    GetNode()->Name = Format("quest{0}", quest.Id);
    GetNode()->SetActive(!(_content->IsSecret() && IsEventLocked()));

    ChooseLevel();
    ShowLevel();
    SetEventType(IsPlayable());
    SetEventBanner(quest.Name, quest.Description, quest.BannerImageId);
    if (HasStarted()) {
        SetUpdateTimeEvent(quest.EndAt, "event_end_at_title", false);
    } else {
        SetUpdateTimeEvent(quest.StartAt, "next_event_at_title", false);
    }
}

void EventContentView::SetEventMasterContent(Shared<EventContent> eventContent, DateTime gachaEndAt) {
    _content = eventContent;
    const MasterData::EventQuest& quest = _content->EventQuestMaster;
    GetNode()->Name = "boxGachaPanel";
    GetNode()->SetActive(true);

    ShowLevel();
    // Without a server quest the state is Locked, in which ShowLevel leaves the play button
    // active, so both buttons are hidden after that call and not before.
    _lockButton->GetNode()->SetActive(false);
    _playButton->GetNode()->SetActive(false);
    SetEventType(true);
    SetEventBanner(quest.Name(), quest.Description(), quest.BannerImageId());
    SetUpdateTimeEvent(gachaEndAt, "event_end_at_title", true);
}

void EventContentView::Retire() {
    _countDown.Dispose();
    _eventManagement = {};
    GetNode()->SetActive(false);
}

// Level 0 means that none is chosen yet. A level picked earlier stays, but a locked quest goes
// back to 1.
void EventContentView::ChooseLevel() {
    if (IsEventLocked()) {
        _content->Level = 1;
    } else if (_content->Level == 0) {
        _content->Level =
            KeepsLevelJustPlayed(*_content) ? GameManager::Instance()->EventContent.Level : _content->LatestLevel();
    }
}

void EventContentView::SetLevelEventData(int level) {
    _content->Level = level;
    ShowLevel();
}

void EventContentView::ShowLevel() {
    _selectLevelButton->GetNode()->SetActive(IsPlayable() && _content->LatestLevel() > 1);
    _levelSelectText->SetText(_content->LevelText(_content->Level));
    IconInitialize();
    SetClearState();
    SetClearRank();
    ShowStageElementIcon();
    PlayButtonTextUpdate();
}

EventContentView::ChallengeState EventContentView::GetChallengeState() const {
    // Locked is tested first, as Challenges reads the server's quest, which may be null.
    // Recoveries matter only when CanPlay is false.
    if (!IsPlayable()) {
        return ChallengeState::Locked;
    }
    const EventChallenges challenges = _content->Challenges();
    return challenges.CanPlay()              ? ChallengeState::Start
           : challenges.RecoveriesLeft() > 0 ? ChallengeState::Recovery
                                             : ChallengeState::Over;
}

void EventContentView::PlayButtonTextUpdate() {
    const ChallengeState state = GetChallengeState();
    SetChallengeState(state);
    if (state == ChallengeState::Locked) {
        SetLockData();
    } else if (state == ChallengeState::Recovery) {
        SetChallengeCountRecoveryData();
    } else if (state == ChallengeState::Start) {
        SetStartEventData();
    } else {
        SetChallengeOverData();
    }
}

void EventContentView::SetLockData() {
    const std::string hidden = TextManager::Get("hidden_text");
    SetChallengeText("event_challenge_recovery_times", TextManager::Format("limit_times_count", hidden));
    _playText->SetText(Format("x{0}", hidden));
}

void EventContentView::SetStartEventData() {
    const bool isSpecial = _content->EventQuestMaster.Cycle() == OncePerTerm;
    SetChallengeText(isSpecial ? "event_challenge_ex_times" : "event_challenge_times",
                     TextManager::Format("times_count", _content->Challenges().Left()));
    const MasterData::Chapter chapter = _content->Chapter();
    const int price = CampaignUtility::GetCalcStaminaValue(chapter, chapter.RequireAp());
    // Points equal to the price are enough: with a price of 20, 19 points turn the text red and 20
    // do not. The colour is just a mark, as the button stays pressable.
    SetPlayPrice(price, GetDataStore<UserDataStore>()->ActionPoint.Value() >= price);
}

void EventContentView::SetChallengeCountRecoveryData() {
    SetChallengeText("event_challenge_recovery_times",
                     TextManager::Format("limit_times_count", _content->Challenges().RecoveriesLeft()));
    _playText->SetText(TextManager::Get("event_challenge_recovery_times_button"));
}

void EventContentView::SetChallengeOverData() {
    SetChallengeText("event_challenge_times", TextManager::Format("times_count", 0));
}

void EventContentView::SetChallengeState(ChallengeState state) {
    const bool isLive = state == ChallengeState::Start || state == ChallengeState::Recovery;
    _grayout->SetActive(!isLive);
    // Asks for the lock itself and not the state: Locked also covers an opened quest whose start
    // is yet to come, and that one gets no lock button.
    _lockButton->GetNode()->SetActive(IsEventLocked());
    _challengeLimit->SetActive(_content->EventQuest && !_content->Challenges().IsUnlimited());
    _openAtTimeText->GetNode()->SetActive(state == ChallengeState::Over);
    _playButton->GetNode()->SetActive(state != ChallengeState::Over);
    _playButton->Interactable = isLive;
    _selectLevelButton->Interactable = isLive;
    // In Recovery the play text is a caption and not a price, so no icon goes with it.
    _staminaIcon->GetNode()->SetActive(state != ChallengeState::Recovery);
    _campaignIcon->SetActive(state == ChallengeState::Start &&
                             CampaignUtility::IsHoldStaminaCampaign(_content->Chapter()));
}

void EventContentView::SetChallengeText(std::string_view titleKey, std::string count) {
    _challengeLimitCountTitleText->SetText(TextManager::Get(titleKey));
    _challengeLimitText->SetText(std::move(count));
}

void EventContentView::SetPlayPrice(int price, bool canPay) {
    _playText->SetText(Format(canPay ? "x{0}" : "<color=red>x{0}</color>", price));
}

// Writes over the price in _playText, so it has to follow PlayButtonTextUpdate, which puts its own
// text there in all states but Over.
void EventContentView::SetItemPrayButton(int itemId, int count) {
    GameManager::IconLoader().LoadItemIcon(_staminaIcon, itemId);
    SetPlayPrice(count, Utility::CanItemBuy(itemId, count));
}

void EventContentView::SetEventBanner(const std::string& nameKey, const std::string& descriptionKey, int bannerId) {
    _titleText->SetText(TextManager::Get(nameKey));
    _titleDescription->SetText(TextManager::Get(descriptionKey));
    if (bannerId < 1) {
        // With no image to load there is no loader callback, so the flag that GetEndBanner returns
        // is set at once.
        _endEventPanel = true;
        return;
    }
    GameManager::BgLoader().GetBackground({_eventPanel, [this] { _endEventPanel = true; }}, bannerId);
}

void EventContentView::SetUpdateTimeEvent(std::optional<DateTime> end, std::string_view formatKey, bool isOverLimit) {
    // The panel is reused, so the old count-down goes first; otherwise it would keep writing to
    // the same text.
    _countDown.Dispose();
    _eventTimeText->GetNode()->Parent()->SetActive(end.has_value());
    if (!end) {
        return;
    }
    const auto show = [this, format = TextManager::Get(formatKey)](TimeSpan left) {
        _eventTimeText->SetText(Format(format, DateTimeUtility::GetTimeRemainingText(left)));
    };
    const auto timeLeft = [clock = ServerClock(), end = *end] { return end - clock.Now(); };
    show(timeLeft());
    // A time already past gets its text but no subscription, so drawing such a panel does not send
    // OnEventTimeLimit.
    if (timeLeft() <= TimeSpan()) {
        return;
    }
    // A minute that has begun counts as a whole one, so 0 means that the time is up.
    const auto minutesLeft = [timeLeft] { return std::ceil(timeLeft().TotalMinutes()); };
    // Worked out every frame but passed on just when the whole minute changes: 90 seconds left
    // give 2, and 60 give 1.
    _countDown = Streams::EveryFrame().Map(minutesLeft).DistinctUntilChanged().Subscribe(this, [=, this](double left) {
        // TryBegin is asked only when no minute is left. If it refuses, the text is updated and no
        // signal goes out; the count runs on below zero, so the next chance comes a minute later,
        // at -1.
        if (left > 0 || !_renewalPause.TryBegin()) {
            return show(TimeSpan::FromMinutes(left));
        }
        if (isOverLimit) {
            Retire();
        }
        OnEventTimeLimit.Send();
    });
}

} // namespace Quor
