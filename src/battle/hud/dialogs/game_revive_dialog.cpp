/*
 * Runs the choice between reviving and giving up around a count-down. SetParameters fills the view
 * while the clock stands, OnOpen starts it, and Update runs it down to zero. A click on a revive
 * button goes through Choose, which stops the clock and puts the way of payment into the shared
 * parameter before the revival is signalled. OnAnswer turns that signal into true, and the end of
 * the count-down or the close button into false.
 */
#include "battle/hud/dialogs/game_revive_dialog.h"

#include "app/controls/item_rows.h"
#include "app/game_manager.h"
#include "engine/loop/time.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "persistence/records/local_battle_save_data.h"
#include "platform/services/reachability.h"
#include "purchases/ads_manager.h"
#include "rules/text/text_manager.h"

#include <algorithm>
#include <cmath>

namespace Quor {

REGISTER_COMPONENT(GameReviveButtonView);
REGISTER_COMPONENT(GameReviveDialogView);

namespace {

using LocalAppConst::RebirthCostType;

constexpr Color ShortOfCrystalsColor{1, 0, 0};

void SaveRejectFlag(bool isRejected) {
    const auto record = LocalBattleUserSaveData::Load();
    record->RejectRevive = isRejected;
    record->Save();
}

void SaveRejectRevive() {
    SaveRejectFlag(false);
}

/// Keeps a player from escaping a fall by cutting the connection and resuming the battle.
void SaveRejectReviveToNotReachable() {
    SaveRejectFlag(!Reachability::IsReachable);
}

} // namespace

Stream<> GameReviveButtonView::OnClickReviveButton() const {
    return _reviveButton->OnClick();
}

void GameReviveButtonView::SetButtonInteractable(bool isInteractable) {
    _reviveButton->Interactable = isInteractable;
}

void GameReviveButtonView::SetButtonText(std::string text) {
    _reviveButtonText->SetText(std::move(text));
}

void GameReviveButtonView::SetButtonTextColor(Color color) {
    _reviveButtonText->SetColor(color);
}

void GameReviveButtonView::SetSkipAD(bool isSkipped) {
    _reviveButtonText->SetKey(isSkipped ? "skip_ad_text" : "ReviveAdButtonText");
    if (_adIcon) {
        _adIcon->SetActive(!isSkipped);
    }
}

void GameReviveButtonView::SetReviveCount(int count) {
    if (_reviveCountText) {
        _reviveCountText->SetText(std::to_string(count));
        // A single use needs no badge: a count of 1 hides it and 2 shows it. A prefab that has the
        // count text must have this node too.
        _reviveCountObject->SetActive(count > 1);
    }
}

Stream<> GameReviveDialogView::OnClickCloseButton() const {
    return _closeButton->OnClick();
}

Stream<bool> GameReviveDialogView::OnAnswer() const {
    const Stream<> defeats = FinishRviveCountDownObserble().Merge(OnClickCloseButton());
    return YesOrNo(RviveObserble(), defeats);
}

void GameReviveDialogView::Initialize() {
    _reviveStoneUseButton->OnClickReviveButton().Subscribe(this, [this] { ReviveAtOnce(RebirthCostType::Crystal); });
    _reviveFreeButton->OnClickReviveButton().Subscribe(this, [this] { ReviveAtOnce(RebirthCostType::Free); });
    _reviveViewADButton->OnClickReviveButton().Subscribe(this, [this] { OnClickAdRecoveryButton(); });
}

void GameReviveDialogView::SetParameters(Shared<GameReviveDialogParameter> param) {
    // The clock stands until OnOpen has finished, so the opening does not use up the player's
    // time.
    _isCountingDown = false;
    _revivePossibleTime = param->CountDownTime;
    // Reads the remaining time set above and the total from `_param`, which must already hold the
    // new parameter at this point.
    ShowTimeLeft();
    _reviveRemainText->SetText(Format(TextManager::GetUiText("ReviveRemainText"), param->RemainResurrectionTime));

    _reviveFreeButton->SetActive(param->ReviveFreeCount > 0);
    _reviveFreeButton->SetReviveCount(param->ReviveFreeCount);
    _reviveViewADButton->SetActive(param->ReviveAdCount > 0);
    _reviveViewADButton->SetReviveCount(param->ReviveAdCount);
    _reviveViewADButton->SetSkipAD(param->IsAdSkip);
    ShowCrystalPayment();
    SetButtonsInteractable(true);
}

void GameReviveDialogView::ShowCrystalPayment() {
    // Crystals are a last resort: with 0 free revivals and 1 by advertisement this payment is
    // hidden, and with 0 and 0 it is shown.
    const bool isOnlyWay = _param->ReviveFreeCount < 1 && _param->ReviveAdCount < 1;
    _crystalPaymentArea->SetActive(isOnlyWay);
    _reviveStoneUseButton->SetActive(isOnlyWay);
    _reviveStoneUseButton->SetButtonText(Format("x{0}", _param->ResurrectionGemCount));
    _reviveStoneUseButton->SetButtonTextColor(_param->IsStoneRevive() ? Color::White : ShortOfCrystalsColor);
    ShowCrystalUse(*_useFreeCrystalContent, *_usePremiumCrystalContent, _param->ResurrectionGemCount,
                   /*isPaidOnly=*/false);
}

Task<> GameReviveDialogView::OnOpen() {
    GameManager::StopTimeScale();
    co_await QuorDialogViewBase::OnOpen();
    _isCountingDown = true;
}

Task<> GameReviveDialogView::OnClose() {
    // Stops the clock before the base class starts to close, so that the count-down cannot run out
    // and signal a defeat in the meantime.
    _isCountingDown = false;
    return QuorDialogViewBase::OnClose();
}

void GameReviveDialogView::Update() {
    QuorDialogViewBase::Update();
    // The exchange is reached only while the clock runs. After a return from the background it
    // skips one frame and sets the flag again. If the clock stands at that moment, the flag waits
    // and the skip happens once it runs.
    if (!_isCountingDown || !std::exchange(_isUpdateCountDown, true)) {
        return;
    }
    // Unscaled time is needed because OnOpen stops the time scale. With 0.01 seconds left and a
    // frame of 0.02, the result is 0 and not a negative ring fill.
    _revivePossibleTime = std::max(_revivePossibleTime - Time::UnscaledDelta(), 0.0F);
    ShowTimeLeft();
    if (_revivePossibleTime <= 0) {
        // The clock and the buttons are off before the signal goes out, so it is sent once and a
        // late click cannot add a second answer.
        _isCountingDown = false;
        SetButtonsInteractable(false);
        _finishRviveCountDownSubject.Send();
    }
}

void GameReviveDialogView::OnApplicationPause(bool isPaused) {
    if (!isPaused) {
        _isUpdateCountDown = false;
    }
}

void GameReviveDialogView::ShowTimeLeft() {
    // Rounding up shows 9.2 seconds as 10, and 0 appears only when the time is really over. The
    // ring takes the exact share, and a total of 0 leaves it empty instead of dividing by zero.
    _reviveCountNumText->SetText(std::to_string(static_cast<int>(std::ceil(_revivePossibleTime))));
    _countDownRing->SetFillAmount(_param->CountDownTime > 0 ? _revivePossibleTime / _param->CountDownTime : 0);
}

void GameReviveDialogView::SetButtonsInteractable(bool isInteractable) {
    _closeButton->Interactable = isInteractable;
    _reviveFreeButton->SetButtonInteractable(isInteractable);
    _reviveViewADButton->SetButtonInteractable(isInteractable);
    // Enabling the buttons again must not open the crystal way to a player who cannot pay. Holding
    // exactly the price is enough.
    _reviveStoneUseButton->SetButtonInteractable(isInteractable && _param->IsStoneRevive());
}

void GameReviveDialogView::Choose(RebirthCostType costType) {
    _isCountingDown = false;
    SetButtonsInteractable(false);
    _param->CostType = costType;
}

void GameReviveDialogView::ReviveAtOnce(RebirthCostType costType) {
    // The flag and the cost type are stored before the signal, since its receiver may act on them
    // at once.
    SaveRejectReviveToNotReachable();
    Choose(costType);
    _rviveSubject.Send();
}

Task<> GameReviveDialogView::OnClickAdRecoveryButton() {
    // Also holds the clock and blocks the other buttons for as long as the advertisement takes.
    Choose(RebirthCostType::AD);
    if (_param->IsAdSkip) {
        SaveRejectRevive();
    } else if (!co_await AdsManager::Instance()->ShowAD(AdsPlace::Revival, SaveRejectRevive,
                                                        SaveRejectReviveToNotReachable)) {
        // Without a revival the player is back at the choice, with the time that was left at the
        // click. `CostType` still says AD here, so it has a meaning only once a revival is
        // signalled.
        SetButtonsInteractable(true);
        _isCountingDown = true;
        co_return;
    }
    _rviveSubject.Send();
}

} // namespace Quor
