/*
 * Leads from a won event battle to a retry or back out, and saves the outcome as the retry record
 * that RetryScene reads. ShowEventDialog announces the next level, checks that a challenge is left
 * or recoverable, asks the player, then secures the challenge and the action points. The event is
 * fetched again after the answer, since it may have changed meanwhile. The recovery dialog and its
 * attempts share _isRecovered and _isRecoveryProcess.
 */
#include "battle/flow/story/event_retry.h"

#include "app/dialogs/common_dialog.h"
#include "base/scope_guard.h"
#include "battle/flow/battle_model.h"
#include "battle/flow/battle_presenter.h"
#include "battle/flow/story/chapter_records.h"
#include "framework/utility/date_time_utility.h"
#include "framework/utility/utility.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/stages.h"
#include "masterdata/queries/tables.h"
#include "outgame/events/event_content.h"
#include "outgame/events/event_count_recovery_dialog.h"
#include "persistence/records/small_records.h"
#include "persistence/stores/api_access_data_store.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/local_app_const.h"
#include "protocol/schema/chapters.h"
#include "purchases/ads_manager.h"
#include "rules/campaign_utility.h"
#include "rules/text/text_manager.h"

#include <algorithm>

namespace Quor {

namespace {

int RecoveredActionPoints() {
    const auto user = GetDataStore<UserDataStore>();
    const int intervalMinutes = MasterUtility::GetConstInt("ap_interval") / LocalAppConst::ConversionTime;
    return DateTimeUtility::GetCurrentPoint(ServerClock().Now(), user->ActionPointRecoveredAt.Value(), intervalMinutes,
                                            user->MaxActionPoint.Value());
}

Task<bool> AskToRetry() {
    const auto dialog = co_await CustomDialog<CommonDialogView>::Open(Share(CommonDialogParameter{
        .Title = TextManager::Get("event_retry_dialog_title_text"),
        .Message = TextManager::Get("event_retry_dialog_message_text"),
        .NegativeButtonText = TextManager::GetUiText("NoButtonText"),
        .PositiveButtonText = TextManager::GetUiText("YesButtonText"),
        .IsCloseButton = true,
    }));
    // The close button is merged in as a "no", and whichever click comes first settles the wait.
    const bool isRetry = co_await dialog->OnAnswer(false).Merge(dialog->OnClickCloseButton().MapTo(false));
    co_await dialog->Close();
    co_return isRetry;
}

} // namespace

Task<bool> EventRetry::ShowEventDialog(bool isKillHiddenBoss) {
    // The request runs only when the store has no event record for the chapter. If there is still
    // none afterwards, the method returns before the retry record is written.
    if (!ChapterRecords::FindEvent(_chapterId)) {
        if (!co_await _presenter->Model()->RequestGetEventList() || !ChapterRecords::FindEvent(_chapterId)) {
            co_return false;
        }
    }
    co_await AnnounceNextLevel(isKillHiddenBoss);
    // The checks short-circuit: the player is not asked when no challenge can be had, and nothing
    // is recovered before a "yes".
    const bool isRetry = co_await RetoryChapter() && co_await AskToRetry() && co_await ChackRetoryChapter();
    // The record is written after a refusal too, with EventChapter 0 and IsEvent true; a retry
    // stores the chapter id and false.
    LocalRetryChapterData{.EventChapter = isRetry ? _chapterId : 0, .IsEvent = !isRetry}.SaveResumeData();
    co_return isRetry;
}

Task<> EventRetry::AnnounceNextLevel(bool isKillHiddenBoss) {
    // UnlockChapterId must equal the id as a whole string, so a chapter that lists several ids is
    // not found here.
    const MasterData::Chapter next = MasterUtility::GetTable<MasterData::Chapters>().First(
        &MasterData::Chapter::UnlockChapterId, std::to_string(_chapterId));
    const bool isEarned = next.UnlockKillHiddenBoss() != LocalAppConst::On || isKillHiddenBoss;
    if (!next.IsValid() || !isEarned || ChapterRecords::FindEvent(next.Id())) {
        return {};
    }
    const auto levels = MasterUtility::GetTable<MasterData::EventQuestLevels>();
    const int level = levels.First(&MasterData::EventQuestLevel::ChapterId, next.Id()).Level();
    return CommonDialog::ShowCommonDialog(
        TextManager::Get("event_unlock_next_level_dialog_title"),
        TextManager::Format("event_unlock_next_level_dialog_text", TextManager::Get(next.Name()), level), Size::Small);
}

Task<Shared<EventContent>> EventRetry::FetchEvent() {
    if (!co_await _presenter->Model()->RequestGetEventList()) {
        co_return nullptr;
    }
    for (const Shared<Models::EventQuest>& quest : GetDataStore<EventListDataStore>()->GetEventList()) {
        const Shared<EventContent> event = EventContent::Of(quest);
        // The first event whose levels include the chapter decides. If it has not started, the
        // result is null and later events are not tried.
        if (std::ranges::count(event->EventQuestLevelList, _chapterId, &MasterData::EventQuestLevel::ChapterId) > 0) {
            co_return event->HasStarted() ? event : nullptr;
        }
    }
    co_return nullptr;
}

Task<bool> EventRetry::RetoryChapter() {
    const Shared<EventContent> event = co_await FetchEvent();
    co_return event && (event->Challenges().CanPlay() || event->Challenges().CanRecover());
}

Task<bool> EventRetry::ChackRetoryChapter() {
    co_return co_await RetryEvent() && co_await ChackStamina();
}

Task<bool> EventRetry::RetryEvent() {
    const Shared<EventContent> event = co_await FetchEvent();
    co_return event && (event->Challenges().CanPlay() || co_await EventCountRecovery(event));
}

Task<bool> EventRetry::ChackStamina() {
    const MasterData::Chapter chapter = MasterUtility::GetChapter(_chapterId);
    const int cost = CampaignUtility::GetCalcStaminaValue(chapter, chapter.RequireAp());
    int points = RecoveredActionPoints();
    // The dialog comes back until the points cover the cost or it returns false. With a cost of 10
    // and 4 points, a refill that leaves ActionPoint at 14 ends the loop.
    while (points < cost) {
        if (!co_await _presenter->Model()->ShowRecoveryActionPointDialog()) {
            co_return false;
        }
        points = std::max(RecoveredActionPoints(), GetDataStore<UserDataStore>()->ActionPoint.Value());
    }
    co_return true;
}

Task<bool> EventRetry::EventCountRecovery(Shared<EventContent> eventContent) {
    // Reset for each dialog, or an earlier success would end the wait below at once.
    _isRecovered = false;
    const auto dialog = co_await CustomDialog<EventCountRecoveryDialogView>::Open(
        Share(EventCountRecoveryDialogParameter{.EventContent = eventContent}));
    SubscriptionGroup buttons;
    buttons += dialog->OnPositiveClickButton().Subscribe(this, [=, this] { AttemptRecovery(eventContent, true); });
    buttons += dialog->OnClickRecoveryButton().Subscribe(this, [=, this] { AttemptRecovery(eventContent, false); });
    const Task<> closeClick = dialog->OnClickClose().ToTask();

    // A running attempt holds the dialog open. The task remembers a close click made meanwhile,
    // which takes effect if the attempt fails; a success returns true either way.
    co_await WaitUntil([&] { return _isRecovered || (closeClick.IsDone() && !_isRecoveryProcess); });
    buttons.Clear();
    co_await dialog->Close();
    co_return _isRecovered;
}

Task<> EventRetry::AttemptRecovery(Shared<EventContent> eventContent, bool isByAdvertisement) {
    // Allows one attempt at a time: exchange sets the flag and tells whether it was already set.
    // After a success, the first test turns further clicks away without touching the flag.
    if (_isRecovered || std::exchange(_isRecoveryProcess, true)) {
        co_return;
    }
    const ScopeGuard endAttempt([this] { _isRecoveryProcess = false; });
    // The result is stored before the guard clears _isRecoveryProcess, so the wait in
    // EventCountRecovery cannot see an ended attempt without its result.
    _isRecovered = co_await (isByAdvertisement ? ADShowRecoverEventChallengeCount(eventContent->EventQuest->Id)
                                               : ItemRecoverEventChallengeCount(eventContent));
}

Task<bool> EventRetry::ADShowRecoverEventChallengeCount(int eventId) {
    const auto [isEarned, isSkipAd] = co_await AdsManager::Instance()->SkipOrShowAD(AdsPlace::Event);
    co_return (isEarned && co_await _presenter->Model()->EventRecoverEventChallengeCount(eventId, true, isSkipAd) == 0);
}

Task<bool> EventRetry::ItemRecoverEventChallengeCount(Shared<EventContent> eventContent) {
    const int itemId = eventContent->EventQuest->PaymentTimeLimitItemId;
    // When CanItemBuy refuses, an ordinary item ends in an error dialog. For crystals the purchase
    // dialog opens instead, and a true from it lets this same attempt go on to the request.
    if (!Utility::CanItemBuy(itemId, eventContent->PaymentItemQuantity())) {
        if (!Utility::IsCurrencyCrystal(itemId)) {
            co_await CommonDialog::ShowCommonDialog(TextManager::Get("event_quest_error_header_402"),
                                                    TextManager::Get("event_quest_error_text_402"), Size::Small);
            co_return false;
        }
        if (!co_await _presenter->ShowBuyCrystalDialog()) {
            co_return false;
        }
    }
    const int eventId = eventContent->EventQuest->Id;
    co_return co_await _presenter->Model()->EventRecoverEventChallengeCount(eventId, false, false) == 0;
}

} // namespace Quor
