/*
 * Carries a drop through a chain of steps: a hop, a lower bounce, a rise, a short pause and a
 * flight to the player. Launch starts the chain, Update advances the current step, and Enter makes
 * each change, restarting the step's clock and playing its sound. After the bounce the drop moves
 * only while it is ordered in or the DropManager is recovering. Coin and DropItem supply the
 * sounds, and each kind shares one skip flag among its drops.
 */
#include "battle/units/drops/field_drop.h"

#include "battle/units/drops/drop_manager.h"
#include "engine/loop/random.h"
#include "engine/loop/time.h"
#include "engine/render/world/line_renderer.h"
#include "engine/render/world/sprite_renderer.h"
#include "sound/channel_players.h"
#include "sound/sound_manager.h"

#include <cmath>

namespace Quor {
namespace {

using SoundDefine::SEType;

constexpr float HopHeight = 3;
constexpr float HopSeconds = 1 / 1.75F;
constexpr float RiseHeight = 1.5F;
/// Units a second for each unit of the recover speed.
constexpr float FlightSpeedFactor = 6;
constexpr float CollectDistance = 1;

constexpr float CoinVolume = 0.4F;
constexpr float CoinBounceSoundChance = 0.8F;
constexpr float CoinCollectSoundChance = 0.5F;

void PlayCoinSound(SEType sound, float chance) {
    if (Random::Cosmetic().Value() < chance) {
        SoundManager::Instance()->SE()->Play(sound, CoinVolume);
    }
}

} // namespace

REGISTER_COMPONENT(Coin);
REGISTER_COMPONENT(DropItem);

void FieldDrop::Launch(Ref<Node> player, Vector3 scatter) {
    _player = player;
    _scatter = scatter;
    // Cleared on each launch, so a caller who wants the drop to come at once must set it
    // afterwards.
    IsOrderedRecovery = false;
    Enter(Step::Hop);
    GetNode()->SetActive(true);
}

void FieldDrop::Enter(Step step) {
    _step = step;
    _secondsInStep = 0;
    _trail->Emitting = step == Step::Recover;
    // Only collecting uses the skip flag, which flips each time: of four collections in a row, the
    // first and third ask for a sound.
    if (step == Step::Bounce) {
        PlayBounceSound();
    } else if (step == Step::Collected && !std::exchange(SkipsNextSound(), !SkipsNextSound())) {
        PlayCollectSound();
    }
}

void FieldDrop::Update() {
    const bool isHopping = _step == Step::Hop || _step == Step::Bounce;
    // A landed drop already stands in Up but returns here before its clock runs, so the rise
    // starts from zero whenever recovery begins.
    if (!isHopping && !IsOrderedRecovery && !DropManager::Instance()->GetRecover()) {
        return;
    }
    _secondsInStep += Time::Delta();
    switch (_step) {
    case Step::Hop:
        Hop(HopSeconds, HopHeight, Step::Bounce);
        break;
    case Step::Bounce:
        // With the default attenuation of 2.6, the bounce lasts about 0.22 seconds and peaks at
        // about 1.15 units.
        Hop(HopSeconds / _attenuation, HopHeight / _attenuation, Step::Up);
        break;
    case Step::Up:
        Rise();
        break;
    case Step::RecoverDelay:
        if (_secondsInStep >= _recoverDelay) {
            Enter(Step::Recover);
        }
        break;
    case Step::Recover:
        FlyToPlayer();
        break;
    case Step::Collected:
        break;
    }
}

void FieldDrop::Hop(float seconds, float height, Step next) {
    const float progress = Clamp01(_secondsInStep / seconds);
    const Vector3 drifted = GetNode()->Position() + _scatter * Time::Delta();
    // Half a sine wave starts and ends at height 0, whatever height the drop was launched at. The
    // absolute value removes a tiny negative that rounding can give at the end.
    GetNode()->SetPosition(drifted.WithY(std::abs(std::sin(progress * Pi)) * height));
    if (progress >= 1) {
        Enter(next);
    }
}

void FieldDrop::Rise() {
    // At the default speed of 4 the rise takes a quarter of a second.
    const float progress = Clamp01(_secondsInStep * _recoverSpeed);
    GetNode()->SetPosition(GetNode()->Position().WithY(progress * RiseHeight));
    if (progress >= 1) {
        Enter(Step::RecoverDelay);
    }
}

void FieldDrop::FlyToPlayer() {
    // Read anew each frame, so the flight follows a player who moves.
    const Vector3 goal = _player->Position();
    const float step = _recoverSpeed * FlightSpeedFactor * Time::Delta();
    GetNode()->SetPosition(MoveTowards(GetNode()->Position(), goal, step));
    if (Distance(GetNode()->Position(), goal) <= CollectDistance) {
        Enter(Step::Collected);
    }
}

void Coin::Update() {
    // Turned before the base update, which may return early, so a coin keeps spinning while it
    // lies waiting.
    GetNode()->SetLocalRotation(GetNode()->LocalRotation() * Quaternion::Euler(0, _rotateSpeed * Time::Delta(), 0));
    FieldDrop::Update();
}

void Coin::PlayBounceSound() const {
    PlayCoinSound(SEType::QuorSeBatCoinDrop, CoinBounceSoundChance);
}

void Coin::PlayCollectSound() const {
    PlayCoinSound(SEType::QuorSeBatCoinGet, CoinCollectSoundChance);
}

bool& Coin::SkipsNextSound() const {
    static bool skips = false;
    return skips;
}

void DropItem::Initialize(Shared<Sprite> icon) {
    _contentIcon->Picture = std::move(icon);
}

void DropItem::PlayBounceSound() const {
    SoundManager::Instance()->SE()->Play(SEType::QuorSeBatCoinGet);
}

void DropItem::PlayCollectSound() const {
    SoundManager::Instance()->SE()->Play(SEType::QuorSeBatCoinGet);
}

bool& DropItem::SkipsNextSound() const {
    static bool skips = false;
    return skips;
}

} // namespace Quor
