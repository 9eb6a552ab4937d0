/*
 * Offers action points for crystals or an advertisement and reports the choice without acting on
 * it. The parameter's constructor takes the prices, the amounts and the advertisement stock from
 * the constants and the user store; the view then draws them once on opening. The state of the
 * alert toggle is loaded on opening and saved on closing.
 */
#include "widgets/dialogs/recovery_action_point_dialog.h"

#include "engine/reactive/streams.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/controls/toggle.h"
#include "engine/ui/graphics/text.h"
#include "framework/utility/date_time_utility.h"
#include "masterdata/queries/constants.h"
#include "masterdata/system_voice.h"
#include "persistence/records/small_records.h"
#include "persistence/stores/api_access_data_store.h"
#include "persistence/stores/user_data_store.h"
#include "rules/text/text_manager.h"
#include "sound/sound_manager.h"

namespace Quor {
namespace {

using MasterUtility::GetConstInt;

// Advertisements come back with time, up to a limit. The interval constant is in hours and is
// passed on in minutes: 8 becomes 480.
int AdvertisementsInStock() {
    constexpr int MinutesPerHour = 60;
    return DateTimeUtility::GetCurrentPoint(
        ServerClock().Now(), GetDataStore<UserDataStore>()->ActionPointAdRecoveredAt.Value(),
        MinutesPerHour * GetConstInt("staminashop_ad_interval"), GetConstInt("staminashop_ad_limittime"));
}

// The offer must fit whole. With a limit of 200, an offer of 50 fits at 150 points but not at 151.
bool HasRoomFor(int points) {
    return GetDataStore<UserDataStore>()->ActionPoint.Value() + points <= GetConstInt("ap_limit");
}

} // namespace

// IsEnough compares against RecoveryCrystalCount, so that field must stay declared before it:
// members are initialized in the order of their declaration.
RecoveryActionPointDialogParameter::RecoveryActionPointDialogParameter()
    : RecoveryActionPointCount(GetConstInt("staminashop_gem_stamina")),
      RecoveryCrystalCount(GetConstInt("staminashop_gem_purchase")),
      AdRecoveryActionPointCount(GetConstInt("staminashop_ad_stamina")), RewardAdStock(AdvertisementsInStock()),
      IsEnough(GetDataStore<UserDataStore>()->AllCrystal.Value() >= RecoveryCrystalCount) {}

bool RecoveryActionPointDialogParameter::IsRecoveryActionPoint() const {
    return HasRoomFor(RecoveryActionPointCount);
}

bool RecoveryActionPointDialogParameter::IsAdRecoveryActionPoint() const {
    return HasRoomFor(AdRecoveryActionPointCount);
}

REGISTER_COMPONENT(RecoveryActionPointDialogView);

// Gives one stream for the three ways out, so the opener need not watch the buttons separately.
// Nothing is paid or closed here.
Stream<RecoveryActionPointDialogView::Choice> RecoveryActionPointDialogView::OnChoice() const {
    return Streams::Merge<Choice>({OnClickClose().MapTo(Choice::Back),
                                   _recoveryButton->OnClick().MapTo(Choice::Crystals),
                                   _adRecoveryButton->OnClick().MapTo(Choice::Advertisement)});
}

void RecoveryActionPointDialogView::SetParameters(Shared<Parameter> param) {
    _alertBoxChackButton->SetOn(LocalActionPointData::LoadResumeData()->IsAlertCheckBox);
    RefreshView();
}

void RecoveryActionPointDialogView::RefreshView() {
    _recoveryActionPointCountText->SetText(Format("x{0}", _param->RecoveryActionPointCount));
    // Too few crystals only turn the price red. The button stays usable, so the opener can receive
    // Crystals while IsEnough is false.
    _recoveryCrystalCountText->SetText(
        Format(_param->IsEnough ? "x{0}" : "<color=red>x{0}</color>", _param->RecoveryCrystalCount));
    _recoveryButton->Interactable = _param->IsRecoveryActionPoint();

    _rewardAdActionPointCountText->SetText(Format("x{0}", _param->AdRecoveryActionPointCount));
    _rewardAdStockText->SetText(Format(TextManager::GetUiText("RewardAdStockText"), _param->RewardAdStock));
    // Needs both room for the points and an advertisement in stock.
    _adRecoveryButton->Interactable = _param->IsAdRecoveryActionPoint() && _param->RewardAdStock > 0;

    // Skipping advertisements changes the icon and label only; the button still reports
    // Advertisement, and the opener must tell the cases apart.
    const bool isSkipAd = GetDataStore<UserDataStore>()->IsSkipAd();
    _adIcon->SetActive(!isSkipAd);
    _adText->SetText(isSkipAd ? TextManager::Get("skip_ad_text") : TextManager::GetUiText("RecoveryActionPointDialog"));
}

Task<> RecoveryActionPointDialogView::OnOpen() {
    // The voice and OnOpenDialog wait until the base has finished opening.
    co_await QuorDialogViewBase::OnOpen();
    SoundManager::Instance()->PlaySystemVoice(SystemVoiceConstants::SystemVoiceType::RecoveryActionPointVoice);
    OnOpenDialog.Send();
}

Task<> RecoveryActionPointDialogView::OnClose() {
    co_await QuorDialogViewBase::OnClose();
    // Saved whichever way the dialog was left, even if the toggle was not touched, with the
    // server's time as the day.
    const LocalActionPointData record{.IsAlertCheckBox = _alertBoxChackButton->IsOn(),
                                      .SaveDay = ServerClock().ReplyTime()};
    record.SaveResumeData();
}

} // namespace Quor
