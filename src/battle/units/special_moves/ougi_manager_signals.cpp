// What the timelines of a special move set off.

#include "app/fade/fade_manager.h"
#include "battle/ai/enemy_unit.h"
#include "battle/buffs/buff_icon_manager.h"
#include "battle/buffs/buff_manager.h"
#include "battle/flow/battle_manager.h"
#include "battle/units/player.h"
#include "battle/units/player_unit.h"
#include "battle/units/special_moves/ougi_bullet.h"
#include "battle/units/special_moves/ougi_end_animation.h"
#include "battle/units/special_moves/ougi_manager.h"
#include "battle/units/special_moves/ougi_targets.h"
#include "engine/animation/timeline_player.h"
#include "engine/async/wait.h"
#include "engine/render/world/camera.h"
#include "engine/tween/node_tweens.h"
#include "protocol/schema/special_skills.h"

namespace Quor {
namespace {

/// Where the camera stands for whom the screen effect is laid out.
constexpr Vector3 BaseCameraPos{0, 21.94804F, -13.08758F};
// A world position, unlike the screen effect's, which is a local offset that follows the camera.
constexpr Vector3 BaseCharaEffectPos{11.03F, 9.99F, 1.69F};
constexpr float CameraSeconds = 0.25F;
constexpr float ReturnMoveSeconds = 0.1F;
constexpr float LandingHeight = 0.01F;
/// The last tracking effect starts this long before the end timeline ends.
constexpr float TrackingTailSeconds = 0.5F;

} // namespace

// The two fades answer on every playback, while the signals registered through `inBattle` need a
// player and are dropped for a character shown for purchase. Handlers such as `ReturnPlayer` use
// `_player` unchecked and rely on this filter.
void OugiManager::ListenToSignals(Ref<TimelinePlayer> timeline) {
    const auto inBattle = [&](std::string name, std::function<void(float)> action) {
        timeline->OnSignal(std::move(name))
            .Filter([this] { return _player && !_isBuyCharacter; })
            .Subscribe(this, action);
    };
    timeline->OnSignal("OugiFadeIn").Subscribe(this, [] { FadeManager::Instance()->FadeIn(true); });
    timeline->OnSignal("OugiFadeOut").Subscribe(this, [] { FadeManager::Instance()->FadeOut(true); });
    inBattle("EnableOugiAuraEffect", [this](float) { EnableOugiAuraEffect(); });
    inBattle("DisableOugiAuraEffect", [this](float) { DisableOugiAuraEffect(); });
    inBattle("SetOugiEffect", [this](float) { SetOugiEffect(); });
    inBattle("ReturnPlayer", [this](float) { ReturnPlayer(); });
    inBattle("VibrationCamera", [](float strength) { BattleManager::Instance()->VibrationCamera(strength); });
    inBattle("EndVibrationCamera", [](float) { BattleManager::Instance()->EndVibrationCamera(); });
    inBattle("SetFieldOfView", SetFieldOfView);
    inBattle("ResetFieldOfView", [](float) { ResetFieldOfView(); });
}

// The screen effect is shifted by as much as the camera has left `BaseCameraPos`: with the camera
// at x = 2 and otherwise at the base, its local position is (2, 0, 0). It is shown only if the
// character effect exists too, which is merely placed here and not activated.
void OugiManager::EnableOugiAuraEffect() {
    _ougiAuraEffect->SetPosition(_player->GetNode()->Position());
    _ougiAuraEffect->SetActive(true);
    if (_ougiScreenEffect && _ougiCharEffect) {
        _ougiScreenEffect->SetLocalPosition(_mainCamera->GetNode()->Position() - BaseCameraPos);
        _ougiCharEffect->SetPosition(BaseCharaEffectPos);
        _ougiScreenEffect->SetActive(true);
    }
}

void OugiManager::DisableOugiAuraEffect() {
    _ougiAuraEffect->SetActive(false);
    if (_ougiScreenEffect) {
        _ougiScreenEffect->SetActive(false);
    }
}

// The end animation and the tracking bullet are independent, so a move may have both. The buff
// comes only with an end animation object, even one that has no `IOugiEndAnimation`.
void OugiManager::SetOugiEffect() {
    if (_ougiEndAnimation) {
        if (const auto animation = _ougiEndAnimation->GetComponent<IOugiEndAnimation>()) {
            animation->StartAnimation();
        }
        GiveMoveBuff(CurrentSkill());
    }
    if (_bullet) {
        StartTracking();
    }
}

// `ValueE` is the buff and `ValueF` of 0 extends it to the reserve unit. The two adds are tried
// separately, so a refusal by the current unit doesn't keep the reserve from getting it.
void OugiManager::GiveMoveBuff(const MasterData::SpecialSkill& special) {
    const int buffId = special.ValueE();
    const Ref<PlayerUnit> reserve = _player->ReserveUnit();
    const bool isOnCurrent = _player->CurrentBuffManager()->OugiAddBuff(buffId);
    const bool isOnReserve = special.ValueF() == 0 && reserve && reserve->BuffManager->OugiAddBuff(buffId);
    if (isOnCurrent || isOnReserve) {
        BuffIconManager::Instance()->SetIcon(buffId);
    }
    // With the buff on the reserve alone, the icon set above goes again, so it stays only when the
    // current unit took the buff.
    if (isOnReserve && !isOnCurrent) {
        BuffIconManager::Instance()->RemoveIcon(buffId);
    }
}

// `AllEnemy` launches over time in a routine; the two player types launch one effect at once from
// `_startPos`, without a hit callback.
void OugiManager::StartTracking() {
    if (_trackingType == TrackingType::AllEnemy) {
        _trackingEffectRoutine = StartRoutine(CreateTrackingEffect());
    } else if (_trackingType == TrackingType::PlayerAround || _trackingType == TrackingType::PlayerFront) {
        _isFrontRotation = _trackingType == TrackingType::PlayerFront;
        MakeTrackingEffect()->SetBullet(_startPos);
    }
}

/// It belongs to the move, so that it neither rides down with the player nor vanishes with an enemy that it fells.
Ref<OugiBullet> OugiManager::MakeTrackingEffect() {
    const Ref<OugiBullet> effect = Clone(Ref<OugiBullet>(_bullet), GetNode());
    _trackingEffectsList.push_back(effect->GetNode());
    effect->GetNode()->SetActive(true);
    return effect;
}

/// Spreads one effect for each enemy over what is left of the end timeline.
Routine OugiManager::CreateTrackingEffect() {
    // Held by value, since the routine goes on over many frames and each hit callback takes its
    // own copy.
    const MasterData::SpecialSkill special = CurrentSkill();
    const std::vector<Ref<EnemyUnit>> enemies = OugiTargets::All();
    // With a 4 second timeline at second 1, 2.5 seconds are left to share, or 0.5 for each of five
    // enemies. The lower bound of 0 covers a start within the last half second.
    const float seconds = std::max(_endTimeLine->Duration() - _endTimeLine->Time() - TrackingTailSeconds, 0.0F);
    // The same clock as the timeline's, so that a changed time scale can't pull the launches and
    // the animation apart.
    const auto now = _endTimeLine->IsUnscaled ? Time::UnscaledNow : Time::Now;

    double next = now();
    for (const Ref<EnemyUnit>& enemy : enemies) {
        // Checked again for each enemy, as it may have died during the waits. A skipped one uses
        // up no time, so the later launches move forward.
        if (!OugiTargets::IsTarget(enemy)) {
            continue;
        }
        const auto onHit = [this, enemy, special] { Damage(enemy, special.ValueC(), special.ValueD()); };
        MakeTrackingEffect()->SetBullet(enemy->GetNode()->Position(), onHit);
        if (enemies.size() > 1) {
            // Deadlines add up from the start time rather than from the moment of waking, so late
            // frames don't accumulate.
            next += seconds / static_cast<float>(enemies.size());
            co_await WaitUntil([&] { return now() >= next; });
        }
    }
}

// Moves the player to `_leavePos` first and then lets it drop, slow at first, to just above the
// ground. The effect appears between the two, where the drop begins, and the return camera
// collider is switched off only after the landing.
void OugiManager::ReturnPlayer() {
    const Ref<Node> player = _player->GetNode();
    Sequence(this)
        .Append(Tweens::Move(this, player, _leavePos, ReturnMoveSeconds))
        .AppendCallback([this, player] {
            if (_returnPlayerEffect) {
                _returnPlayerEffect->SetPosition(player->Position());
                _returnPlayerEffect->SetActive(true);
            }
        })
        .Append(Tweens::MoveY(this, player, LandingHeight, _returnPlayerSec).SetEase(Ease::InSine))
        .OnComplete([] { BattleManager::Instance()->SetActiveOugiReturnCameraCollider(false); });
}

void OugiManager::SetFieldOfView(float zoom) {
    BattleManager::Instance()->SetActiveOugiCameraCollider(true, CameraSeconds);
    BattleManager::Instance()->FieldOfViewTween(zoom, CameraSeconds);
}

// The reverse order of `SetFieldOfView`: the collider stays on until the zoom is back at 1, and
// only then is released.
void OugiManager::ResetFieldOfView() {
    const Ref<BattleManager> battle = BattleManager::Instance();
    battle->FieldOfViewTween(1, CameraSeconds, [battle] { battle->SetActiveOugiCameraCollider(false, CameraSeconds); });
}

} // namespace Quor
