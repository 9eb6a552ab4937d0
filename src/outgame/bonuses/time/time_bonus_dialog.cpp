/*
 * Draws the time bonus dialog: the elapsed time, the gauge, the expected item counts and the two
 * collect buttons. `SetParameters` sets up the icons and the first state, after which
 * `SetTimeBonusCountTime` and `SetAdReceiveIntervalTime` can be called again to move the clocks
 * on. Gauge and counts both depend on `_rates`. The active state of the two collect buttons
 * doubles as the source of the badge number.
 */
#include "outgame/bonuses/time/time_bonus_dialog.h"

#include "app/dialogs/custom_dialog.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/controls/scroll_view.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/constants.h"
#include "masterdata/system_voice.h"
#include "outgame/bonuses/time/time_bonus_bonus_dialog.h"
#include "outgame/bonuses/time/time_bounus_icon_view.h"
#include "persistence/stores/inventory_stores.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/time_bonus_count.h"
#include "rules/text/text_manager.h"
#include "sound/sound_manager.h"
#include "widgets/characters/chara_release_effect.h"
#include "widgets/characters/character_texture_view.h"
#include "widgets/icons/chara_icon_view.h"
#include "widgets/icons/item_icon_view.h"

namespace Quor {
namespace {

constexpr int SecondsInMinute = 60;

std::string ElapsedText(TimeSpan span, bool isLimit) {
    // Total hours are used so that a span over a day keeps counting: 1 day, 1 hour, 3 minutes and
    // 7 seconds reads 25:03:07.
    const int hours = static_cast<int>(span.TotalHours());
    if (isLimit) {
        return Format("<color=red>{0}:{1:D2}:{2:D2}\n{3}</color>", hours, span.Minutes(), span.Seconds(),
                      TextManager::Get("time_bonus_limited_text"));
    }
    return Format("{0, 2}:{1:D2}:{2:D2}", hours, span.Minutes(), span.Seconds());
}

} // namespace

REGISTER_COMPONENT(TimeBonusDialogView);

void TimeBonusDialogView::Initialize() {
    _charaReleaseEffect->Initialize();
    BindRateIcons();
}

void TimeBonusDialogView::SetParameters(Shared<Parameter> param) {
    _characterTexture->LoadCharacter(GetDataStore<UserPartyDataStore>()->GetVeyraIdByOrder(1),
                                     /*isAttackAnimation=*/true);
    // The icons come before the time is set, because `SetItemCount` writes only to the icons
    // already in `_itemContentList`.
    ShowRates();
    CreateVeyraIcons();
    CreateItemIcon();
    SetTimeBonusCountTime(param->Span, param->IsLimit);
    SetAdReceiveIntervalTime(param->IsAdReceive, param->AdSpan);
    ResetScroll(_charaContentScrollRect);
    ResetScroll(_itemContentScrollRect);
    ShowAdLabel();
}

Task<> TimeBonusDialogView::OnOpen() {
    co_await QuorDialogViewBase::OnOpen();
    SoundManager::Instance()->PlaySystemVoice(SystemVoiceConstants::SystemVoiceType::TimeBonusVoice);
}

void TimeBonusDialogView::OnHide() {
    // With the lists empty, a later time update finds no item icons to write to.
    _charaContentList.clear();
    _itemContentList.clear();
}

void TimeBonusDialogView::SetQuestClearCount(int normal, int hard) {
    _normalQuestClearLv = normal;
    _hardQuestClearLv = hard;
}

void TimeBonusDialogView::SetTimeBonusCountTime(TimeSpan span, bool isLimit) {
    // Gauge and counts work in whole minutes, so 59 minutes 59 seconds counts as 59. The receive
    // button gets the full span, since its countdown runs in seconds.
    const int minutes = static_cast<int>(span.TotalMinutes());
    _timeCountText->SetText(ElapsedText(span, isLimit));
    SetTimeGauge(minutes, isLimit);
    SetReceiveButton(span);
    SetItemCount(minutes);
}

void TimeBonusDialogView::SetTimeGauge(int minutes, bool isLimit) {
    using TimeBonusCount::MinutesInHour;
    const int limit = _rates.LimitMinutes();
    // The lower bound of 1 prevents a division by zero when the limit is 0. With a limit of 90
    // minutes, 45 minutes fill half the gauge and the label reads 1:30.
    _timeGaugeBody->SetFillAmount(static_cast<float>(minutes) / static_cast<float>(std::max(limit, 1)));
    _gaugeMaxCountText->SetText(Format("{0}:{1:D2}", limit / MinutesInHour, limit % MinutesInHour));
    _gaugeMaxText->SetActive(isLimit);
}

void TimeBonusDialogView::SetReceiveButton(TimeSpan span) {
    // The constant is in minutes. With an interval of 10 and 535 seconds elapsed, 600 - 535 leaves
    // 65, shown as 1:05. At 0 or below, the collect button takes the countdown's place.
    const int secondsLeft = MasterUtility::GetConstInt("time_bonus_require_interval") * SecondsInMinute -
                            static_cast<int>(span.TotalSeconds());
    _getButton->GetNode()->SetActive(secondsLeft <= 0);
    _timeButton->SetActive(secondsLeft > 0);
    if (secondsLeft > 0) {
        _timeButtonText->SetText(Format("{0}:{1:D2}", secondsLeft / SecondsInMinute, secondsLeft % SecondsInMinute));
    }
}

void TimeBonusDialogView::SetAdReceiveIntervalTime(bool isReceive, TimeSpan span) {
    _adGetButton->GetNode()->SetActive(isReceive);
    _timeAdButton->SetActive(!isReceive);
    if (!isReceive) {
        _timeAdButtonText->SetText(Format("{0, 2}:{1:D2}:{2:D2}", span.Hours(), span.Minutes(), span.Seconds()));
    }
}

void TimeBonusDialogView::SetItemCount(int minutes) {
    for (const auto& [row, icon] : _itemContentList) {
        // The rate is looked up for each icon's own item, so one span of minutes can raise
        // different items by different shares.
        const int count = TimeBonusCount::Earned(row, minutes, _rates.TotalRate(icon->ItemId()));
        icon->CountText()->SetText(Format("x{0}", count));
    }
}

void TimeBonusDialogView::ShowAdLabel() {
    const bool isSkipAd = GetDataStore<UserDataStore>()->IsSkipAd();
    _adIcon->SetActive(!isSkipAd);
    _adText->SetText(isSkipAd ? TextManager::Get("skip_ad_text") : TextManager::GetUiText("TimeBonusAdTitleText"));
}

int TimeBonusDialogView::IsHasNotBeenTakenTimeBonus() const {
    enum Badge { NothingReady, FreeBonusReady, AdBonusReady };
    // Reads the buttons and not the clock, so the answer is as fresh as the last time update. The
    // free bonus is tested first and hides the advertisement's badge when both are ready.
    if (_getButton->GetNode()->IsActiveSelf()) {
        return FreeBonusReady;
    }
    return _adGetButton->GetNode()->IsActiveSelf() ? AdBonusReady : NothingReady;
}

Task<> TimeBonusDialogView::ShowBonusListDialog() {
    return CustomDialog<TimeBonusBonusDialogView>::Show(TimeBonusBonusDialogParameter::From(_rates));
}

Stream<> TimeBonusDialogView::OnClickGetItemButton() const {
    return _getButton->OnClick();
}

Stream<> TimeBonusDialogView::OnClickAdGetItemButton() const {
    return _adGetButton->OnClick();
}

Stream<> TimeBonusDialogView::OnClickBonusButton() const {
    return _bonusButton->OnClick();
}

Stream<> TimeBonusDialogView::OnClickTipsButton() const {
    return _tipsButton->OnClick();
}

} // namespace Quor
