/*
 * Drives the two battle buttons, one to change agents and one for the special move, along with
 * their pictures, cool time and tutorial steps. Pictures arrive through callbacks, are stored by
 * party order, and are drawn according to `_isFirstOnField`. A click passes the slide-off check
 * first, then goes to the player, whose answer decides what the display does next. The active
 * state of `_coolTimeMask` is the only record that a cool time is running, so whatever shows or
 * hides the mask also locks or unlocks the change button.
 */
#include "app/assets/icon_loader.h"
#include "app/game_manager.h"
#include "app/tutorial_manager.h"
#include "base/format.h"
#include "battle/flow/battle_manager.h"
#include "battle/hud/battle_ui_view.h"
#include "battle/hud/gauges/party_gauges.h"
#include "battle/units/player.h"
#include "engine/input/input.h"
#include "engine/loop/time.h"
#include "engine/reactive/streams.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/controls/pointer_trigger.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "engine/ui/layout/rect_transform.h"
#include "masterdata/queries/agents.h"
#include "masterdata/queries/rates.h"
#include "persistence/stores/inventory_stores.h"
#include "protocol/schema/special_skills.h"
#include "protocol/schema/veyras.h"
#include "rules/queries/skills.h"
#include "sound/selectable_click_sound.h"

namespace Quor {

namespace {

/// Sends false when the button is pressed and true when the pointer slides off it. A press may be the start of a
/// steering gesture, which must not end in a click.
Stream<bool> PointerExits(const Button& button) {
    const Ref<PointerTrigger> trigger = button.GetComponent<PointerTrigger>();
    // The latest event wins, so a new press clears the mark left by an earlier slide-off.
    return trigger->Pressed.MapTo(false).Merge(trigger->Exited.MapTo(true));
}

} // namespace

// Sets `_hasSecondAgent` before the loop because the overload below reads it to decide whether
// portraits are needed.
void BattleUIView::LoadAgentPictures() {
    const auto party = GetDataStore<UserPartyDataStore>();
    _hasSecondAgent = party->Data->UserVeyraId2 > 0;
    _changeCharaObject->GetNode()->SetActive(_hasSecondAgent);
    _limitGauge->GetNode()->SetActive(_hasSecondAgent);
    // While no icon is stored for the agent on the field, this hides the special-move button; the
    // icon's callback shows it again.
    SetSpecialAttackButton(_isFirstOnField);

    // Party order counts from 1 and the sprite arrays from 0. An empty place in the party gives an
    // invalid agent and leaves its slot empty.
    for (int index = 0; index < PartySize; ++index) {
        const MasterData::Veyra veyra = MasterUtility::GetVeyra(party->GetVeyraIdByOrder(index + 1));
        if (veyra.IsValid()) {
            LoadAgentPictures(index, veyra);
        }
    }
}

void BattleUIView::LoadAgentPictures(int index, const MasterData::Veyra& veyra) {
    // The agents may have changed places before a picture arrives, so both callbacks redraw from
    // the current `_isFirstOnField`, not from the index they loaded.
    const auto keepPortrait = [this, index](Shared<Sprite> sprite) {
        _charaSprites.at(index) = sprite;
        SetChangeChara(_isFirstOnField);
    };
    const auto keepMoveIcon = [this, index](Shared<Sprite> sprite) {
        _specialAttackSprites.at(index) = sprite;
        SetSpecialAttackButton(_isFirstOnField);
    };
    // Portraits appear only on the change button, which a party of one doesn't show.
    if (_hasSecondAgent) {
        GameManager::IconLoader().LoadCharaIcon({this, keepPortrait}, veyra.Icon());
    }
    const std::string moveIcon = MasterUtility::GetSpecialSkill(veyra.SpecialSkill()).Icon();
    // A move without an icon keeps its slot empty, so the button stays hidden while that agent is
    // on the field.
    if (!moveIcon.empty()) {
        GameManager::IconLoader().LoadSpecialSkillIcon({this, keepMoveIcon}, moveIcon);
    }
}

void BattleUIView::SetChangeChara(bool isFirst) {
    _isFirstOnField = isFirst;
    // The portrait is that of the waiting agent, the one a click would bring in, so the choice is
    // the reverse of the one for the special-move icon.
    _changeCharaImage->SetSprite(isFirst ? _charaSprites.back() : _charaSprites.front());
}

void BattleUIView::SetSpecialAttackButton(bool isFirst) {
    _isFirstOnField = isFirst;
    const Shared<Sprite>& icon = isFirst ? _specialAttackSprites.front() : _specialAttackSprites.back();
    _specialAttackImage->SetSprite(icon);
    _specialAttackObject->GetNode()->SetActive(static_cast<bool>(icon));
}

void BattleUIView::SetinteractableSpecialAttackButton(bool isInteractable) {
    _specialAttackButton->Interactable = isInteractable;
}

// Places the two buttons at mirrored x positions and keeps their heights. The larger x is taken as
// the right side, so with -300 and 300 `isLeft` puts the special move at -300 and the change
// button at 300, whichever way round they stood. Repeating a call changes nothing.
void BattleUIView::SetSpecialAttackButtonPosition(bool isLeft) {
    const Vector2 special = _specialAttackObject->AnchoredPosition();
    const Vector2 change = _changeCharaObject->AnchoredPosition();
    const float right = std::max(special.x, change.x);
    const float specialX = isLeft ? -right : right;
    _specialAttackObject->SetAnchoredPosition({specialX, special.y});
    _changeCharaObject->SetAnchoredPosition({-specialX, change.y});
}

void BattleUIView::BindSpecialAttackButton() {
    const Ref<Player> player = _player;
    Streams::ValueChanges([player] { return player->RemainSpecialSkillCount; }).Subscribe(player, [this](int count) {
        _specialAttackCountText->SetText(std::to_string(count));
        // The button goes dead at zero uses left and comes back when the count rises.
        SetinteractableSpecialAttackButton(count > 0);
    });
    Streams::ValueChanges([player] { return player->SpecialSkillMaxCount; }).Subscribe(player, [this](int count) {
        _specialAttackMaxCountText->SetText(Format("/{0}", count));
    });
    PointerExits(*_specialAttackButton).Subscribe(this, [this](bool hasLeft) { _isExitSpecialAttackButton = hasLeft; });
    _specialAttackButton->OnClick().Subscribe(this, [this] { OnClickSpecialAttack(); });
}

void BattleUIView::OnClickSpecialAttack() {
    if (_isExitSpecialAttackButton) {
        return;
    }
    using SoundDefine::SEType;
    // The player is asked first because the click sound depends on the answer: a refused move gets
    // the ordinary cue.
    const bool isAccepted = _player->OnSpecialAttackButton();
    const SEType cue = isAccepted ? SEType::QuorSeBatOugiButtonCommon : SEType::Ok;
    _specialAttackButton->GetComponent<SelectableClickSound>()->SetSESound(cue);
    // A special move accepted during rage mode takes the rage gauge off the screen.
    if (isAccepted && _player->IsRageMode) {
        _rageGauge->GetNode()->SetActive(false);
    }
}

void BattleUIView::BindChangeButton() {
    _coolTimeInterval = MasterUtility::GetConstRate("veyra_change_cooltime");
    PointerExits(*_changeCharaButton).Subscribe(this, [this](bool hasLeft) { _isExitChangeCharaButton = hasLeft; });
    _changeCharaButton->OnClick().Subscribe(this, [this] { OnClickChange(); });
}

// Shared by the click handler and the tutorial's frame check, so that the button looks usable
// there only when a click would get through.
bool BattleUIView::CanTakeChangeClick() const {
    return !_isExitChangeCharaButton && !_coolTimeMask->GetNode()->IsActiveSelf();
}

void BattleUIView::OnClickChange() {
    if (!_hasSecondAgent || !CanTakeChangeClick() || BattleManager::Instance()->IsWormholeEvent) {
        return;
    }
    // Gauges and cool time are touched only after the player accepts, so a refused change costs
    // nothing. With a full limit the change starts rage mode; otherwise `SetRageMode(false)` still
    // empties the limit gauge.
    if (_player->ChangeCharacter(IsMaxLimit)) {
        SetRageMode(IsMaxLimit);
        _coolTime = 0;
        _coolTimeMask->SetFillAmount(1);
        _coolTimeMask->GetNode()->SetActive(true);
    }
}

void BattleUIView::UpdateCoolTime() {
    if (!_coolTimeMask->GetNode()->IsActiveSelf()) {
        return;
    }
    _coolTime += Time::Delta();
    // Tested before the division, so an interval of 0 ends the cool time at once and never divides
    // by zero. With an interval of 4 and 1 second gone, the mask is filled to 0.75.
    if (_coolTime >= _coolTimeInterval) {
        _coolTimeMask->GetNode()->SetActive(false);
    } else {
        _coolTimeMask->SetFillAmount(1 - _coolTime / _coolTimeInterval);
    }
}

// Needs `_player` and both gauges in place, since the player is captured by value here and the
// gauges are used at once.
void BattleUIView::AddTutorialTargets() {
    using Step = TutorialManager::TutorialType;
    const Ref<TutorialManager> tutorial = TutorialManager::Instance();
    const Ref<RectTransform> changeRect = _changeCharaButton->GetComponent<RectTransform>();
    const Ref<RectTransform> specialRect = _specialAttackButton->GetComponent<RectTransform>();
    const auto waitForMove = [player = _player] { return player->WaitSpecialAttack(); };
    const auto forgetExit = [self = Ref<BattleUIView>(this)] { self->InitExitChangeCharaButton(); };

    tutorial->AddTutorialButton({Step::BattleCharaChange, _changeCharaButton, changeRect, nullptr, forgetExit});
    tutorial->AddTutorialButton({Step::BattleUseSpecialAttack, _specialAttackButton, specialRect, waitForMove});
    tutorial->AddTutorialButton({Step::BattleRageMode_1, nullptr, _limitGauge->GetComponent<RectTransform>()});
    tutorial->AddTutorialButton({Step::BattleRageMode_2, _changeCharaButton, changeRect, nullptr, forgetExit});
    tutorial->AddTutorialButton({Step::BattleRageMode_3, nullptr, _rageGauge->GetComponent<RectTransform>()});

    Streams::EveryFrame().Subscribe(this, [this] {
        if (TutorialManager::Instance()->CheckReachedTutorial(Step::BattleRageMode_2)) {
            // Only the finger that slid off is refused: the one thing to tap must not stay off after it.
            _isExitChangeCharaButton = _isExitChangeCharaButton && !Input::Touches().empty();
            // Set again every frame of this step, so other writes to `Interactable` don't last:
            // the button works only with a full limit and no cool time.
            _changeCharaButton->Interactable = CanTakeChangeClick() && IsMaxLimit;
        }
    });
}

Task<> BattleUIView::InitExitChangeCharaButton() {
    // Resuming a frame later lets the reset override whatever this frame's pointer events wrote to
    // the flag.
    co_await NextFrame();
    _isExitChangeCharaButton = false;
    _changeCharaButton->Interactable = true;
}

} // namespace Quor
