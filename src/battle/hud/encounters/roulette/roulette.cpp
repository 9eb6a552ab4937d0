/*
 * Spins a wheel whose result is fixed beforehand, and shows it. The presenter passes the hit slot
 * to the model, which sends the highlighted slot each frame for the view to mark. A click on stop
 * makes the model brake until it stands on the hit slot; it then reports the halt, the view pulses
 * that slot's icon, and OnFinishedRoulette tells the owner that the show is over. The movement
 * runs on unscaled time, so it goes on while the battle is frozen.
 */
#include "battle/hud/encounters/roulette/roulette.h"

#include "app/assets/icon_loader.h"
#include "app/game_manager.h"
#include "base/format.h"
#include "base/text.h"
#include "battle/hud/encounters/npc_dialog_view.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/rates.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/local_app_const.h"
#include "protocol/schema/skills.h"
#include "purchases/ads_manager.h"
#include "rules/queries/skills.h"
#include "rules/text/text_manager.h"
#include "sound/sound_manager.h"

#include <cmath>
#include <numbers>

namespace Quor {

REGISTER_COMPONENT(RouletteModel);
REGISTER_COMPONENT(RouletteContentView);
REGISTER_COMPONENT(RouletteView);
REGISTER_COMPONENT(RoulettePresenter);

namespace {

using SoundDefine::SEType;

/// In slots a sixtieth of a second. Below 1 a frame, the highlight never skips one.
constexpr float RouletteSpeedMax = 0.9F;
// Braking begins here, not at full speed: the first sixtieth after the request gives 0.05 + 0.4 ×
// 0.95 = 0.43 slots, down from 0.9.
constexpr float RouletteSpeedBraking = 0.45F;
constexpr float RouletteSpeedMin = 0.05F;
// What is left of the momentum after a sixtieth of a second. After a full second that is about
// 0.046, which gives a speed of about 0.07.
constexpr float BrakingDecay = 0.95F;

/// Radians a sixtieth of a second.
constexpr float SinSpeed = 0.1F;
constexpr float PulseGrowth = 0.5F;

/// How many of them this frame lasts. The battle stands still meanwhile.
float Sixtieths() {
    return Time::UnscaledDelta() * 60;
}

void PlaySound(SEType type) {
    SoundManager::Instance()->SE()->Play(type);
}

} // namespace

void RouletteModel::StartRoulette(int hitIndex, int contentsCount) {
    if (!_spin.IsRunning()) {
        // Otherwise the time since the previous stop request would carry over, and the new spin
        // could brake and halt unasked.
        _sinceStop.Reset();
        _spin = StartRoutine(Spin(hitIndex, contentsCount));
    }
}

void RouletteModel::StopRouletteRequest() {
    _sinceStop.Restart();
    PlaySound(SEType::Ok);
}

// Ends when two things hold together: more than the least time has passed since the stop request,
// and the highlight is on hitIndex. Before a request the stopwatch stays at zero, so the wheel
// passes over the hit slot and runs on. hitIndex must lie from 0 to contentsCount - 1, or the loop
// never ends.
Routine RouletteModel::Spin(int hitIndex, int contentsCount) {
    const float leastMilliseconds = MasterUtility::GetConstFloat("roulette_stop_time");
    float position = 0;
    float speed = RouletteSpeedMax;
    float momentum = 1;
    while (_sinceStop.Milliseconds() <= leastMilliseconds || _selectContentsIndex != hitIndex) {
        if (_sinceStop.IsRunning()) {
            // The power makes braking independent of the frame rate: a frame of two sixtieths
            // multiplies by 0.95 twice.
            momentum *= std::pow(BrakingDecay, Sixtieths());
            speed = std::lerp(RouletteSpeedMin, RouletteSpeedBraking, momentum);
        }
        // The cap matters on long frames. Four sixtieths at 0.9 would move 3.6 slots and could
        // jump over the hit slot; capped, the step stays below one.
        const float step = std::min(speed * Sixtieths(), RouletteSpeedMax);
        // Keeps the fraction when wrapping: with 8 slots, 7.5 + 0.9 becomes 0.4, which is slot 0.
        position = std::fmod(position + step, static_cast<float>(contentsCount));
        Select(static_cast<int>(position));
        co_await NextFrame();
    }
    PlaySound(SEType::QuorSeBatLuckeyRouletteStop);
    _stopedRouletteSubject.Send(_selectContentsIndex);
}

void RouletteModel::Select(int index) {
    // The exchange stands first so that the new index is stored even when the tick is not yet due.
    // At full speed some 54 slots pass in a second, but only about six ticks may sound.
    if (std::exchange(_selectContentsIndex, index) != index && Time::UnscaledNow() >= _nextTickTime) {
        PlaySound(SEType::QuorSeBatLuckeyRouletteSpin);
        _nextTickTime = Time::UnscaledNow() + TickSeconds;
    }
    _changeselectContentsSubject.Send(index);
}

void RouletteContentView::RefreshContent(const MasterData::Roulette& row, const std::string& iconName,
                                         const std::string& info) {
    IconLoader& icons = GameManager::IconLoader();
    switch (row.GiftType()) {
    case LocalAppConst::GiftType::Item:
        // An icon name that is empty or not a number falls back to the row's own gift id.
        icons.LoadItemIcon(_contentIcon, TryParseInt(iconName).value_or(row.Gift()));
        _contentNameText->SetText(row.Gift() > 0 ? TextManager::FormatFixed("×{0}", row.GiftValue()) : "");
        break;
    case LocalAppConst::GiftType::Skill: {
        const MasterData::Skill skill = MasterUtility::GetSkill(row.Gift());
        icons.LoadSkillIcon(_contentIcon, iconName.empty() ? skill.Icon() : iconName);
        _contentNameText->SetText(skill.IsValid() ? TextManager::Get(skill.Name()) : "");
        break;
    }
    case LocalAppConst::GiftType::RecoveryHp:
        icons.LoadSkillIcon(_contentIcon, "skill_icon_medical");
        _contentNameText->SetText(TextManager::Get("medical_name"));
        break;
    }
    // Comes after the switch, so that a given caption replaces whatever the gift type has set.
    if (!info.empty()) {
        _contentNameText->SetText(info);
    }
}

void RouletteContentView::SetLook(Shared<Sprite> panel, Shared<Sprite> frame) {
    _panelImage->SetSprite(std::move(panel));
    _selectFrame->SetSprite(std::move(frame));
}

void RouletteContentView::SetSelected(bool isSelected) {
    _selectFrame->GetNode()->SetActive(isSelected);
}

void RouletteContentView::SetIconScale(float scale) {
    _contentIcon->GetNode()->SetLocalScale(Vector3::One * scale);
}

// Needs at least one row for each slot, since at() throws when the rows run out.
void RouletteView::SetContents(const std::vector<MasterData::Roulette>& rows) {
    for (int slot = 0; slot < ContentsCount(); ++slot) {
        _rouletteContents[slot]->RefreshContent(rows.at(slot));
    }
}

void RouletteView::SetPanel(bool isEvent) {
    for (int slot = 0; slot < ContentsCount(); ++slot) {
        _rouletteContents[slot]->SetLook(isEvent ? _eventPanels.at(slot) : _normalPanel,
                                         isEvent ? _rouletteEventFrameSprite : _rouletteNormalFrameSprite);
    }
    _titleImage->SetSprite(isEvent ? _eventTitle : _normalTitle);
    for (const Ref<Node>& effect : _eventEffects) {
        effect->SetActive(isEvent);
    }
}

void RouletteView::SelectContents(int index) {
    for (int slot = 0; slot < ContentsCount(); ++slot) {
        _rouletteContents[slot]->SetSelected(slot == index);
    }
}

// Scales the icon along half a sine wave, from 1 up to 1.5 and back, in about half a second (π /
// 0.1 ≈ 31 sixtieths). Clamping the angle to π brings the last scale back to 1, whatever the frame
// length.
Routine RouletteView::Pulse(int index) {
    constexpr float Pi = std::numbers::pi_v<float>;
    for (float angle = 0; angle < Pi;) {
        angle = std::min(angle + SinSpeed * Sixtieths(), Pi);
        _rouletteContents.at(index)->SetIconScale(1 + PulseGrowth * std::sin(angle));
        co_await NextFrame();
    }
    _finishedRouletteSubject.Send();
}

RoulettePresenter::RoulettePresenter() = default;

void RoulettePresenter::Initialize() {
    // The owner listens to the same click through OnClickStopButton; this subscription is the one
    // that brakes the wheel.
    _stopButton->OnClick().Subscribe(this, [this] { _model->StopRouletteRequest(); });
    _rewardAdButton->OnClick().Subscribe(this, [this] { StartRewardAd(); });
    _model->OnChangeselectContents().Subscribe(this, [this](int index) { _view->SelectContents(index); });
    _model->OnStopedRoulette().Subscribe(this, [this](int index) { _view->Stoped(index); });
    IsInitialized = true;
}

void RoulettePresenter::SetNpcName(const std::string& key) {
    _npcNameText->SetKey(key);
}

// Also turns the buttons back on and clears the stock text, so SetRewardAdStock has to be called
// after this, not before.
void RoulettePresenter::SetPaidFor(bool isPaidFor) {
    _stopButton->GetNode()->SetActive(isPaidFor);
    _rewardAdButton->GetNode()->SetActive(!isPaidFor);
    _backButton->GetNode()->SetActive(!isPaidFor);
    SetEnableButton(true);
    _rewardAdStockText->SetText({});

    const bool isSkipAd = GetDataStore<UserDataStore>()->IsSkipAd();
    _adIcon->SetActive(!isSkipAd);
    _adText->SetKey(isSkipAd ? "skip_ad_text" : "RouletteADButtonText");
}

void RoulettePresenter::SetRewardAdStock(int stock) {
    _rewardAdStockText->SetText(TextManager::Format("reward_ad_stock_text", stock));
}

void RoulettePresenter::StartRoulette(int hitIndex) {
    _model->StartRoulette(hitIndex, _view->ContentsCount());
}

void RoulettePresenter::SetEnableButton(bool isEnabled) {
    _stopButton->Interactable = isEnabled;
    SetAdButtonsInteractable(isEnabled);
}

Stream<> RoulettePresenter::OnClickStopButton() const {
    return _stopButton->OnClick();
}

Stream<> RoulettePresenter::OnClickBackButton() const {
    return _backButton->OnClick();
}

Task<> RoulettePresenter::StartRewardAd() {
    // Going back is blocked as well while the advertisement runs. If it earns nothing, both
    // buttons return and the player may try again or leave.
    SetAdButtonsInteractable(false);
    if (co_await WatchOrSkipAd(AdsPlace::Roulette)) {
        _endRewardAdSubject.Send();
    }
    SetAdButtonsInteractable(true);
}

void RoulettePresenter::SetAdButtonsInteractable(bool isInteractable) {
    _rewardAdButton->Interactable = isInteractable;
    _backButton->Interactable = isInteractable;
}

} // namespace Quor
