// Finishes that the battle's own camera watches.

#include "battle/flow/battle_manager.h"
#include "battle/units/player.h"
#include "battle/units/player_manager.h"
#include "battle/units/special_moves/ougi_bullet.h"
#include "battle/units/special_moves/ougi_end_animation.h"
#include "battle/units/special_moves/ougi_targets.h"
#include "engine/animation/timeline_player.h"
#include "engine/async/wait.h"
#include "engine/tween/node_tweens.h"
#include "sound/channel_players.h"
#include "sound/sound_manager.h"

namespace Quor {
namespace {

using SoundDefine::SEType;

// Stages two finishes in the field. Both begin in StartAnimation, which places a projectile at the
// player and switches it on. One leaves the rest to that projectile. The other holds the end
// timeline while a routine sweeps the player over the map, then resumes it and lets a tween
// sequence bring him back to his saved starting point.
Ref<Player> ThePlayer() {
    return PlayerManager::Instance()->GetPlayer();
}

void PlaySound(SEType cue) {
    SoundManager::Instance()->SE()->Play(cue);
}

/// Sends a projectile from the player towards the nearest enemy.
class OugiEndAnimation_Grisel final : public Component, public IOugiEndAnimation {
public:
    void StartAnimation() override {
        // The turn comes first, because the projectile copies the player's rotation just below.
        OugiTargets::FaceNearest();
        _bullet->SetPosition(ThePlayer()->GetNode()->Position());
        _bullet->SetRotation(ThePlayer()->GetNode()->Rotation());
        _bullet->SetActive(true);
    }

private:
    void OnDisable() override { _bullet->SetActive(false); }

    Ref<Node> _bullet;
    FIELDS(_bullet)
};

/// Flies the player across the whole map along its heading, then up and back to where it stood.
class OugiEndAnimation_Kaelis final : public Component, public IOugiEndAnimation {
public:
    void StartAnimation() override {
        const Ref<Node> player = ThePlayer()->GetNode();
        const Vector3 start = player->Position();
        _bullet->GetNode()->SetPosition(start);
        // The half turn makes the projectile face against the heading in which it will be carried.
        _bullet->GetNode()->SetRotation(player->Rotation() * Quaternion::Euler(0, HalfTurnDegrees, 0));
        _bullet->GetNode()->SetActive(true);
        // Only the player is lifted. `start` keeps the old height, so the landing undoes this rise
        // as well.
        player->SetPosition(start + Vector3::Up * AddPlayerY);
        StartRoutine(CharacterMove(player, start));
    }

private:
    static constexpr float AddPlayerY = 2;
    static constexpr float AddJumpPosition = 15;
    static constexpr float StartWaitTime = 0.1F;
    static constexpr float MoveTime = 0.5F;
    static constexpr float SeTime = 0.55F;
    /// How far apart the places are at which the sweep may begin.
    static constexpr float Stride = 0.75F;
    // 45 units a second, which is one stride of 0.75 per frame at 60 frames a second.
    static constexpr float UnitsPerSecond = 60 * Stride;
    static constexpr float SweepZoom = 0.75F;
    static constexpr float ZoomSeconds = 0.3F;
    static constexpr float CameraRoomSeconds = 0.25F;

    static bool IsOverMap(Vector3 position) {
        const MapEdges map = BattleManager::GetMapSizePosition();
        return map.Bottom <= position.z && position.z <= map.Top && map.Left <= position.x && position.x <= map.Right;
    }

    void OnDisable() override {
        _bullet->SetActiveBulletParticle(false);
        _bullet->SetActiveHitParticle(false);
    }

    void FlyTo(Ref<Node> player, Vector3 place) {
        player->SetPosition(place);
        // Follows the player in x and z but keeps its own height, without his lift of 2.
        _bullet->GetNode()->SetPosition(place.WithY(_bullet->GetNode()->Position().y));
    }

    Routine CharacterMove(Ref<Node> player, Vector3 start) {
        const Ref<BattleManager> battle = BattleManager::Instance();
        const Vector3 heading = player->Forward();
        const Vector3 stride = heading * Stride;
        // Held so that the end timeline cannot run out before the sweep is over.
        _endTimeLine->Pause();
        battle->SetActiveOugiCameraCollider(true, CameraRoomSeconds);
        _bullet->ShowFlight();
        // Kept here, since a boss in the way pushes the player back.
        Vector3 place = player->Position();
        // Steps back until just past the edge. Heading along +z from z 0 with the bottom edge at
        // -10, it stops at -10.5, and the stride added afterwards gives -9.75. Without that stride
        // the sweep below would start outside the map and end at once.
        while (IsOverMap(place)) {
            place -= stride;
        }
        place += stride;
        FlyTo(player, place);
        co_await Delay(StartWaitTime);

        battle->FieldOfViewTween(SweepZoom, ZoomSeconds);
        PlaySound(SEType::QuorSeBatKaelisOugi001);
        while (IsOverMap(place)) {
            // Scaled by frame time, so crossing 20 units takes about 0.44 seconds at any frame
            // rate.
            place += heading * (UnitsPerSecond * Time::Delta());
            FlyTo(player, place);
            co_await NextFrame();
        }

        PlaySound(SEType::QuorSeBatPellisOugi001);
        _endTimeLine->Resume();
        _bullet->ShowHit();
        // This only starts the sequence, so the delay below runs beside it, and the last sound
        // comes at 0.55 seconds, just after the climb of 0.5.
        SoarAndReturn(player, start);
        co_await Delay(SeTime);
        PlaySound(SEType::QuorSeBatKaelisOugi002);
    }

    void SoarAndReturn(Ref<Node> player, Vector3 start) {
        // He is gone before he is so high that he would hide the field.
        ThePlayer()->DisableCurrentVeyraTween();
        ThePlayer()->ShowMarks(false);
        // The climb ends at 0.5 seconds, the unseen return comes at 1.0, and he reappears at 1.5.
        // The last interval outlasts the zoom of 0.3 and the camera change of 0.25, so both have
        // settled by then.
        Sequence(this)
            .Append(Tweens::MoveY(this, player, player->Position().y + AddJumpPosition, MoveTime))
            .AppendInterval(MoveTime)
            .AppendCallback([player, start] {
                player->SetPosition(start);
                BattleManager::Instance()->FieldOfViewTween(1, ZoomSeconds);
                BattleManager::Instance()->SetActiveOugiCameraCollider(false, CameraRoomSeconds);
            })
            .AppendInterval(MoveTime)
            .AppendCallback([this] {
                ThePlayer()->AppearanceCurrentVeyraTween();
                ThePlayer()->ShowMarks(true);
                PlaySound(SEType::QuorSeBatKaelisOugi003);
                _bullet->GetNode()->SetActive(false);
            });
    }

    Ref<OugiBullet> _bullet;
    Ref<TimelinePlayer> _endTimeLine;
    FIELDS(_bullet, _endTimeLine)
};

} // namespace

REGISTER_COMPONENT(OugiEndAnimation_Grisel);
REGISTER_COMPONENT(OugiEndAnimation_Kaelis);

} // namespace Quor
