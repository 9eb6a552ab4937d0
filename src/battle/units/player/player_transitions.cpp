/*
 * Moves agents on and off the field: the switch between the two party members, and the walk and
 * trip through the wormhole. ChangeCharacter checks that a switch is allowed, hands effects and
 * timers over, rebinds the player through Initialize and then animates both models. The tweens
 * live in sequence fields shared by all these methods, so running ones are completed or killed
 * before new ones start.
 */
#include "app/tutorial_manager.h"
#include "battle/ai/familiar.h"
#include "battle/ai/familiar_unit.h"
#include "battle/buffs/buff_manager.h"
#include "battle/flow/battle_manager.h"
#include "battle/hud/virtual_pad.h"
#include "battle/units/agent_motion.h"
#include "battle/units/gauges/hp_gauge.h"
#include "battle/units/player.h"
#include "battle/units/player_unit.h"
#include "battle/units/player_unit_info.h"
#include "engine/animation/animator.h"
#include "engine/async/wait.h"
#include "engine/render/world/particles.h"
#include "engine/tween/node_tweens.h"
#include "framework/utility/math_utility.h"
#include "sound/channel_players.h"
#include "sound/sound_manager.h"

namespace Quor {
namespace {

using TutorialType = TutorialManager::TutorialType;

constexpr float WormHoleDistance = 1;
constexpr float WormHoleWalkTime = 1;
constexpr float WormHoleTravelTime = 0.5F;

/// An agent leaves and arrives as an upright line.
Vector3 Narrowed(Vector3 scale) {
    return {0, scale.y, 0};
}

void Pose(Ref<Node> model, Vector3 position, Vector3 scale, bool isShown) {
    model->SetLocalPosition(position);
    model->SetLocalScale(scale);
    model->SetActive(isShown);
}

// The familiars' buff effects follow their agent, so nothing is left glowing around a hidden one.
void ShowBuffEffects(const PlayerUnitInfo& agent, bool isShown) {
    agent.Unit->BuffManager->ChangeActiveEffectObj(isShown);
    agent.Unit->BuffManager->ChangeActiveEffectCircleBuff(isShown);
    for (const Ref<FamiliarUnit>& familiar : agent.Familiar->Units()) {
        familiar->BuffManager->ChangeActiveEffectObj(isShown);
    }
}

/// Strikes and meteors keep their rhythm across a switch.
void HandOverTimers(BuffManager& from, BuffManager& to) {
    // The remaining times are saved before they are read, and the receiver's own times are reset
    // last, once it holds the handed-over values.
    from.SaveNextBuffEffectRemainingTime();
    to.ReInitDebuffStrikeCond(from.GetNextStrikeBuffTimeDict(), from.GetVoltStrikeBuffTime());
    to.ReInitDebuffAutoMeteorCond(from.GetNextAutoMeteorBuffTimeDict(), from.GetVoltAutoMeteorBuffTime());
    to.ResetNextBuffEffectTime();
}

} // namespace

bool Player::CanChangeCharacter() const {
    const Ref<TutorialManager> tutorial = TutorialManager::Instance();
    if (tutorial->CheckNotReachedTutorial(TutorialType::BattleCharaChange) ||
        tutorial->CheckReachedTutorial(TutorialType::BattleRageMode_3)) {
        return false;
    }
    // Covers both the accepted and the playing phase of a special move, since its timeline belongs
    // to the agent in play.
    const bool isInSpecialMove = _isSpecialSkillState || IsSpecialAttackProcess;
    return IsInitialized && ReserveVeyra() && !IsDead && !isInSpecialMove &&
           !BattleManager::Instance()->IninitializingStage;
}

bool Player::ChangeCharacter(bool isStartRageMode) {
    if (!CanChangeCharacter()) {
        return false;
    }
    const Ref<BattleManager> battle = BattleManager::Instance();
    // At this tutorial step, any switch fills the limit gauge and counts as a rage start.
    if (!isStartRageMode && TutorialManager::Instance()->CheckReachedTutorial(TutorialType::BattleRageMode_2)) {
        battle->TutorialSetLimitGaugeMax();
        isStartRageMode = true;
    }
    // Has to happen before the handover, while CurrentBuffManager still refers to the agent with
    // the rage buff.
    if (IsRageMode) {
        battle->FinishRageMode();
    }
    Replay(_changeCharacterEffect);
    HandOverToReserve();
    battle->ChangeCharacter(PlayerIndex == 0);

    // Completing comes before Initialize. On a quick switch back, the old exit sequence ends by
    // hiding the very agent who now returns, and Initialize then shows it again. The order also
    // lets the new tweens read full-size scales instead of half-narrowed ones.
    ChangeCharaTweenComplete();
    Initialize();
    // PlayerIndex has already moved, so the reserve is now the agent who leaves. Initialize has
    // just hidden it, and the tween shows it again for its exit.
    DisableCharacterTween(ReserveVeyra());
    AppearanceCharacterTween(CurrentVeyra());
    if (isStartRageMode) {
        PlayRageModeEffect();
    }
    return true;
}

void Player::HandOverToReserve() {
    // Both agents are fetched before the index changes, because afterwards the two accessors swap
    // their answers.
    const Ref<PlayerUnitInfo> leaving = CurrentVeyra();
    const Ref<PlayerUnitInfo> arriving = ReserveVeyra();
    ShowBuffEffects(*leaving, false);
    leaving->Unit->BuffManager->ChangeActiveOugiBuffIcon(false);
    leaving->FamiliarCancelAttack();

    // Turns 0 into 1 and 1 into 0; CanChangeCharacter has made sure that there is a second agent.
    PlayerIndex = 1 - PlayerIndex;
    ++_switchCount;
    ShowBuffEffects(*arriving, true);
    arriving->Unit->BuffManager->ChangeActiveOugiBuffIcon(true);
    HandOverTimers(*leaving->Unit->BuffManager, *arriving->Unit->BuffManager);
}

void Player::ChangeCharaTweenComplete() {
    _disableChangeSequence.Complete();
    _appearanceCharaSequence.Complete();
    _moveCharaSequence.Complete();
}

void Player::DisableCurrentVeyraTween() {
    ChangeCharaTweenComplete();
    DisableCharacterTween(CurrentVeyra());
}

void Player::AppearanceCurrentVeyraTween() {
    ChangeCharaTweenComplete();
    AppearanceCharacterTween(CurrentVeyra());
}

void Player::DisableCharacterTween(Ref<PlayerUnitInfo> agent) {
    const Ref<Node> model = agent->Character;
    // Remembers the full scale to restore at the end, so the model must not be mid-tween when this
    // is read.
    const Vector3 scale = model->LocalScale();
    Pose(model, Vector3::Zero, scale, true);

    _disableChangeSequence = Sequence(this);
    _disableChangeSequence
        .Append(Tweens::Move(this, model, _charaChagneEffectPos, _charaChangeEffectTime, Space::Local))
        .Join(Tweens::Scale(this, model, Narrowed(scale), _charaChangeEffectTime))
        .OnComplete([this, model, scale] { Pose(model, _charaChagneEffectPos, scale, false); });
}

void Player::AppearanceCharacterTween(Ref<PlayerUnitInfo> agent) {
    const Ref<Node> model = agent->Character;
    const Vector3 scale = model->LocalScale();
    Pose(model, _charaChagneEffectPos, Narrowed(scale), true);

    _appearanceCharaSequence = Sequence(this);
    // Only the height is animated; the final pose sets all three coordinates to zero.
    _appearanceCharaSequence.Append(Tweens::MoveY(this, model, 0, _charaChangeEffectTime, Space::Local))
        .Join(Tweens::Scale(this, model, scale, _charaChangeEffectTime))
        .OnComplete([model, scale] { Pose(model, Vector3::Zero, scale, true); });
}

void Player::ShowMarks(bool isShown) {
    _inGameCharaCircleObject->SetActive(isShown);
    _hpGauge->GetNode()->SetActive(isShown);
}

Task<> Player::ClearStageToCharaEffectTween() {
    ShowBuffEffects(*CurrentVeyra(), false);
    _runEffect->Stop();
    ShowMarks(false);
    SoundManager::Instance()->SE()->Play(SoundDefine::SEType::Warphole);
    // Any switch still in motion ends here, so that the walk starts from a settled model.
    ChangeCharaTweenComplete();
    co_await MoveToWormHoleCharacterTween();
}

Task<> Player::MoveToWormHoleCharacterTween() {
    // Once a travel sequence exists, the walk is skipped, so the two do not compete over the same
    // agent.
    if (_wormHoleTravelSequence) {
        co_return;
    }
    FaceWormHole();
    _playerAnimator->SetBool(AgentMotion::IsMove, true);
    // Relative, so the player's node walks 1 unit on from wherever it stands.
    _moveCharaSequence = Tweens::MoveZ(this, GetNode(), WormHoleDistance, WormHoleWalkTime).SetRelative();
    co_await _moveCharaSequence;
}

Task<> Player::WormHoleTravelTween() {
    // Completing an earlier trip clears IsWormholeEvent in its handler, so this must come before
    // the flag is set below.
    _wormHoleTravelSequence.Complete();
    BattleManager::Instance()->IsWormholeEvent = true;
    // Stops the walk, which would otherwise go on moving the player's node during the trip.
    _moveCharaSequence.Kill();
    co_await NextFrame();

    FaceWormHole();
    // Shrinks and moves the unit's node, not the player's. ResetWhenChangeStage later puts its
    // position and scale back.
    const Ref<Node> body = CurrentUnit()->GetNode();
    _wormHoleTravelSequence = Sequence(this);
    _wormHoleTravelSequence.Append(Tweens::Scale(this, body, 0, WormHoleTravelTime))
        .Join(Tweens::MoveZ(this, body, WormHoleDistance, WormHoleTravelTime, Space::Local))
        .OnComplete([] { BattleManager::Instance()->IsWormholeEvent = false; });
    co_await _wormHoleTravelSequence;
}

void Player::FaceWormHole() {
    GetNode()->SetLocalRotation(Quaternion::Euler(MathUtility::UpDirectionRotate));
}

void Player::TranslateToStopPlayer() {
    SetRunning(false);
    // Ends the drag as well, so the stick does not keep an old direction.
    _virtualPad->OnEndDrag();
    _targetEnemyUnit = nullptr;
    HideEffectCircle();
}

} // namespace Quor
