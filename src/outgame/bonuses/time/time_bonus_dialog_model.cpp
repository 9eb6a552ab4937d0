/*
 * Measures how long the time bonus has piled up and collects it from the server. Initialize works
 * out the limit from the cleared chapters, then starts a loop that publishes the bonus time and
 * the advertisement's waiting time twice a second. GetTimeBonusItem leaves _limitTime alone, so a
 * caller has to follow a successful collection with CheckTimeBonusUpperLimit.
 */
#include "outgame/bonuses/time/time_bonus_dialog_model.h"

#include "masterdata/queries/constants.h"
#include "masterdata/queries/tables.h"
#include "network/endpoints/home.h"
#include "outgame/bonuses/time/time_bonus_rates.h"
#include "persistence/stores/api_access_data_store.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/schema/chapters.h"
#include "rules/queries/player_chapters.h"

namespace Quor {
namespace {

constexpr double RefreshSeconds = 0.5;

int CountCleared(LocalAppConst::ChapterMode mode) {
    const int tutorialId = MasterUtility::GetConstInt("tutorial_chapter_id");
    const auto counts = [&](const MasterData::Chapter& chapter) {
        // The tutorial chapter doesn't count: a player who has cleared it and three other Normal
        // chapters gets 3.
        return chapter.Id() != tutorialId && chapter.Mode() == mode && ChapterExtensions::IsClear(chapter);
    };
    return static_cast<int>(MasterUtility::GetTable<MasterData::Chapters>().Where(counts).size());
}

} // namespace

REGISTER_COMPONENT(TimeBonusDialogModel);

void TimeBonusDialogModel::Initialize() {
    _initializing.Begin();
    // Comes before the loop, whose first pass already subtracts from _limitTime. The limit and the
    // clear counts are set even while the bonus is locked.
    CheckTimeBonusUpperLimit();
    if (_userDataStore->IsUnlockTimeBonus()) {
        StartRoutine(InitBonusReceivedAt());
    }
}

void TimeBonusDialogModel::CheckQuestClearCount() {
    _normalQuestClearCount = CountCleared(LocalAppConst::ChapterMode::Normal);
    _hardQuestClearCount = CountCleared(LocalAppConst::ChapterMode::Hard);
}

void TimeBonusDialogModel::CheckTimeBonusUpperLimit() {
    CheckQuestClearCount();
    const TimeBonusRates rates(_normalQuestClearCount, _hardQuestClearCount);
    // Counted from the last collection: with 480 minutes, a bonus received at 08:00 is full at
    // 16:00.
    _limitTime = _userDataStore->TimeBonusReceivedAt.Value().AddMinutes(rates.LimitMinutes());
}

Routine TimeBonusDialogModel::InitBonusReceivedAt() {
    while (true) {
        UpdateBonusInfo();
        co_await Delay(RefreshSeconds);
    }
}

void TimeBonusDialogModel::UpdateBonusInfo() {
    const DateTime now = ServerClock().Now();
    const DateTime receivedAt = _userDataStore->TimeBonusReceivedAt.Value();
    const TimeSpan untilAd = _userDataStore->TimeBonusAdReceivedAt.Value() - now;
    const TimeSpan passed = std::max(now - receivedAt, TimeSpan()); // The record may be ahead of the reply's time.
    const TimeSpan limit = _limitTime - receivedAt;
    // The advertisement is ready once the span is negative; at exactly zero it is not yet.
    TimeBonusAdIntervalTime.SetAndNotify({untilAd < TimeSpan(), untilAd});
    // The time shown stops at the limit. With a limit of 480 minutes, 500 passed gives 480 and
    // true, while exactly 480 still gives false.
    TimeBonusCountTime.SetAndNotify({std::min(passed, limit), passed > limit});
}

Task<int> TimeBonusDialogModel::GetTimeBonusItem(bool isUseAd, bool isSkipAd) {
    const auto [response, ok] =
        co_await CallApi(Server::Home::HomeReceiveTimeBonusPost, {.IsUseAd = isUseAd, .IsSkipAd = isSkipAd});
    // A refusal leaves before the updates below, so the stores keep their old state.
    if (!ok) {
        co_return response.ResultCode;
    }
    UpdatePossessions(*response.Data);
    UpdateTimeBonusItem(response.Data->ReceiveItems);
    co_return 0;
}

} // namespace Quor
