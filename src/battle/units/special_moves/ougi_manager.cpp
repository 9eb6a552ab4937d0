// The course of a special move. What its timelines set off is in `ougi_manager_signals.cpp`.

#include "battle/units/special_moves/ougi_manager.h"

#include "app/fade/dim_effect.h"
#include "app/fade/fade_manager.h"
#include "base/decimal.h"
#include "base/text.h"
#include "battle/ai/enemy_unit.h"
#include "battle/buffs/buff_manager.h"
#include "battle/bullets/damage/unit_damage_parameter.h"
#include "battle/flow/battle_manager.h"
#include "battle/hud/battle_ui_view.h"
#include "battle/map/map_manager.h"
#include "battle/units/player.h"
#include "battle/units/player_manager.h"
#include "battle/units/player_unit.h"
#include "battle/units/player_unit_info.h"
#include "battle/units/special_moves/ougi_area.h"
#include "battle/units/special_moves/ougi_bullet.h"
#include "battle/units/special_moves/ougi_info.h"
#include "battle/units/special_moves/ougi_targets.h"
#include "engine/animation/timeline_player.h"
#include "engine/async/wait.h"
#include "engine/render/world/camera.h"
#include "engine/ui/canvas.h"
#include "framework/extensions/number_extensions.h"
#include "framework/extensions/timeline_extensions.h"
#include "persistence/stores/local_user_data_store.h"
#include "protocol/schema/special_skills.h"
#include "rules/agents/character_utility.h"
#include "rules/queries/skills.h"
#include "widgets/characters/model_controller.h"

namespace Quor {
namespace {

// Runs a special move as a chain in which the handler of each stopped timeline sets up the next
// stage. Play starts the wind-up, PlayOugiTimeline hides the field for the cut-in, PlayEndTimeline
// brings the field back behind a fade, and EndAllTimeline cleans up. PlayBuyCharacter enters at
// the cut-in, and a flag ends the chain there. SetReferenceValue has to come before Play, which
// uses the UI objects it stores. Damage stands apart from the chain, in OugiDamage.
constexpr float LeavePositionY = 25;
constexpr float DimStrength = 0.3F;
constexpr float OutlineFadeSeconds = 0.2F;
constexpr bool NotAsLoad = true;

} // namespace

REGISTER_COMPONENT(OugiManager);

OugiManager::OugiManager() = default;

void OugiManager::OnCreate() {
    _startTimeLine->OnStopped().Subscribe(this, [this] { PlayOugiTimeline(); });
    _endTimeLine->OnStopped().Subscribe(this, [this] { EndAllTimeline(); });
    // A move without a cut-in gets no handler here, and both Play and PlayBuyCharacter then do
    // nothing.
    if (_ougiTimeLine) {
        _ougiTimeLine->OnStopped().Subscribe(this, [this] { PlayEndTimeline(); });
    }
    for (const Ref<TimelinePlayer>& timeline : Timelines()) {
        ListenToSignals(timeline);
    }
}

void OugiManager::Update() {
    if (_isFrontRotation) {
        _player->GetNode()->SetRotation(Quaternion::Identity);
    }
    if (_area) {
        // The ratio is not clamped here. It reaches 1 after 0.2 seconds and goes on growing, to 5
        // after one second.
        _area->SetStrength(OutlineSeconds() / OutlineFadeSeconds);
    }
}

/// Since the outline began to show, or until it has to be gone.
float OugiManager::OutlineSeconds() const {
    // HideTimelines keeps the end timeline's node inactive until the strike, so its state tells
    // the two phases apart. At 2.9 of 3 seconds the result is 0.1, which Update turns into a
    // strength of 0.5.
    const bool isEnding = _endTimeLine->IsActiveAndEnabled();
    return isEnding ? _endTimeLine->Duration() - _endTimeLine->Time() : _startTimeLine->Time();
}

void OugiManager::OnDestroy() {
    _startTimelineSubject.Complete();
    _endTimelineSubject.Complete();
    _endOugiSubject.Complete();
}

Task<> OugiManager::Initialized(Ref<PlayerUnit> playerUnit) {
    if (!playerUnit->IsSpecialEquipment()) {
        co_return;
    }
    for (const OugiWeapon& weapon : _ougiWeapons) {
        // An entry with neither node ends the list, and entries after it are not looked at.
        // ReplaceWeapon relies on having at least one of the two.
        if (!weapon.DefaultWeapon && !weapon.ParentObject) {
            break;
        }
        co_await ReplaceWeapon(weapon, playerUnit->EquipmentWeapon.WeaponModel());
    }
}

// The arguments are taken by value, so they stay valid while the model is being loaded.
Task<> OugiManager::ReplaceWeapon(OugiWeapon weapon, std::string modelName) {
    const Ref<Node> standIn = weapon.DefaultWeapon ? weapon.DefaultWeapon : weapon.ParentObject->Child(0);
    const Ref<Node> hand = weapon.ParentObject ? weapon.ParentObject : standIn->Parent();
    if (!weapon.RemoveWeaponName.empty()) {
        // With "_r" to remove and "_l" to add, "sword_r" becomes "sword_l".
        modelName = Replace(modelName, weapon.RemoveWeaponName, "");
    }
    const auto model = co_await ModelController::Instance()->ResourceLoadWeaponModel(modelName + weapon.AddWeaponName);
    if (!model) {
        co_return;
    }
    // Parented first, since the local position and scale set next are relative to the hand.
    model->SetParent(hand, Keep::LocalPose);
    model->SetLocalPosition(Vector3::Zero);
    model->SetLocalScale(standIn->LocalScale());
    model->SetRotation(standIn->Rotation());
    model->SetLayerRecursively(standIn->Layer());
    standIn->SetActive(false);
}

void OugiManager::SetReferenceValue(Ref<DimEffect> dimEffect, Ref<BattleUIView> battleUI, Ref<Canvas> padCanvas) {
    _dimEffect = dimEffect;
    _battleUI = battleUI;
    _padCanvas = padCanvas;
    // Kept so that SetFieldVisible switches the same camera off and on again.
    _mainCamera = Camera::Main();
}

void OugiManager::Play() {
    if (!_ougiTimeLine) {
        return;
    }
    // Clears what an unfinished preview may have left, or PlayEndTimeline would skip the strike.
    _isBuyCharacter = false;
    _player = PlayerManager::Instance()->GetPlayer();
    _startPos = _player->GetNode()->Position();
    // The skill's ValueA is the enum's number: 0 is AllEnemy, 1 is PlayerAround, up to 4 for
    // HeadingFront.
    _trackingType = static_cast<TrackingType>(CurrentSkill().ValueA());

    SetActiveUI(false);
    SetOugiAudioVolume();
    HideTimelines();
    _startTimeLine->GetNode()->SetActive(true);
    FadeManager::Instance()->ChangeFadeColor(Color::Black);
    if (Area()) {
        _area->Show();
    }
    if (_returnPlayerEffect) {
        _returnPlayerEffect->SetActive(false);
    }
}

void OugiManager::PlayOugiTimeline() {
    // Read before LeavePlayer, which may lift the player out of the field.
    _leavePos = _player->GetNode()->Position();
    if (_isLeave) {
        LeavePlayer();
    }
    _startTimelineSubject.Send();
    _ougiObject->SetActive(true);
    SetFieldVisible(false);
    _player->OnSpecialObstacleListClear();
    if (GetDataStore<LocalUserDataStore>()->LocalUserData.Value()->IsSkipSpecialAttack()) {
        // Stopping leads on to PlayEndTimeline through the OnStopped handler, so a skipped cut-in
        // is still followed by the fade and the strike.
        _ougiTimeLine->Stop();
    }
}

Task<> OugiManager::PlayEndTimeline() {
    const Ref<FadeManager> fade = FadeManager::Instance();
    fade->ChangeFadeColor(_isOugiFadeBlack ? Color::Black : Color::White);
    co_await fade->FadeOut(NotAsLoad);

    // A preview's owner may have dropped it meanwhile, and the screen has to clear all the same.
    if (!IsDestroyed()) {
        // Reads and clears the flag in one step, so the next move is not taken for a preview. A
        // preview gets no strike, and the field it never hid needs no return.
        const bool wasPreview = std::exchange(_isBuyCharacter, false);
        _endTimelineSubject.Send();
        _ougiObject->SetActive(false);
        if (!wasPreview) {
            _endTimeLine->GetNode()->SetActive(true);
            SetFieldVisible(true);
        }
    }
    co_await fade->FadeIn(NotAsLoad);
    // Set back only once the screen is clear, so a white fade does not change colour midway.
    fade->ChangeFadeColor(Color::Black);
}

Task<> OugiManager::EndAllTimeline() {
    SetActiveUI(true);
    // The effects are cleared only after the tracking routine has ended, so that it cannot add one
    // behind the loop below.
    co_await WaitWhile([&] { return _trackingEffectRoutine.IsRunning(); });

    _endOugiSubject.Send();
    if (_area) {
        _area->Hide();
    }
    HideTimelines();
    // The member list is emptied before anything is destroyed. An entry may be empty by now, hence
    // the check.
    for (const Ref<Node>& effect : std::exchange(_trackingEffectsList, {})) {
        if (effect) {
            effect->Destroy();
        }
    }
    _isFrontRotation = false;
}

void OugiManager::PlayBuyCharacter() {
    if (_ougiTimeLine) {
        _isBuyCharacter = true;
        SetOugiAudioVolume();
        HideTimelines();
        FadeToPreview();
    }
}

Task<> OugiManager::FadeToPreview() {
    const Ref<FadeManager> fade = FadeManager::Instance();
    fade->ChangeFadeColor(Color::Black);
    co_await fade->FadeOut(NotAsLoad);
    // The cut-in is switched on behind the black screen. The fade-in stands outside this check, so
    // the screen clears even when the preview has been dropped.
    if (!IsDestroyed()) {
        _ougiObject->SetActive(true);
        _startTimelineSubject.Send();
    }
    co_await fade->FadeIn(NotAsLoad);
}

void OugiManager::LeavePlayer() {
    BattleManager::Instance()->SetActiveOugiReturnCameraCollider(true);
    // Only these two types lift the player, from (3, 0, -4) to (3, 25, -4) for example. With the
    // others he stays where he is.
    if (_trackingType == TrackingType::AllEnemy || _trackingType == TrackingType::PlayerAround) {
        _player->GetNode()->SetPosition(_leavePos.WithY(LeavePositionY));
    }
    // Comes after the move, so that the springs start from the new place.
    ModelController::InitSpring(_player->GetNode());
}

void OugiManager::SetFieldVisible(bool isVisible) {
    MapManager::Instance()->GetNode()->SetActive(isVisible);
    _mainCamera->SetEnabled(isVisible);
}

void OugiManager::SetActiveUI(bool isActive) {
    _battleUI->SetActiveFadeOugiArea(isActive);
    _padCanvas->SetEnabled(isActive);
    _dimEffect->ChangeDuration(isActive ? 0 : DimStrength);
}

void OugiManager::SetOugiAudioVolume() {
    for (const Ref<TimelinePlayer>& timeline : Timelines()) {
        TimelineExtension::SetTimelineAudioClip(timeline);
    }
}

void OugiManager::HideTimelines() {
    _ougiObject->SetActive(false);
    _startTimeLine->GetNode()->SetActive(false);
    _endTimeLine->GetNode()->SetActive(false);
}

std::vector<Ref<TimelinePlayer>> OugiManager::Timelines() const {
    std::vector<Ref<TimelinePlayer>> timelines{_startTimeLine, _endTimeLine};
    if (_ougiTimeLine) {
        timelines.push_back(_ougiTimeLine);
    }
    return timelines;
}

MasterData::SpecialSkill OugiManager::CurrentSkill() const {
    // Asks PlayerManager and not `_player`, which is empty until the first Play, since HasTarget
    // can be called before that.
    const Ref<PlayerUnitInfo> agent = PlayerManager::Instance()->GetPlayer()->CurrentVeyra();
    return MasterUtility::GetSpecialSkill(agent->OugiInfo->SpecialAttackId);
}

Ref<OugiAreaBase> OugiManager::Area() {
    // Made on first use and then kept, with the skill and unit of that moment. If none could be
    // made, the next call tries again.
    if (!_area) {
        const Ref<Node> agent = PlayerManager::Instance()->GetPlayer()->CurrentUnit()->GetNode();
        _area = OugiAreaBase::Create(CurrentSkill(), agent, _areaViewObject);
    }
    return _area;
}

bool OugiManager::HasTarget() {
    return Area() && !_area->GetTargetUnits().empty();
}

void OugiManager::OugiDamage() {
    // Without a Play there is no player yet, and a move may have no area. Neither case hurts
    // anybody.
    if (!_player || !_area) {
        return;
    }
    const MasterData::SpecialSkill special = CurrentSkill();
    for (const Ref<EnemyUnit>& enemy : _area->GetTargetUnits()) {
        // ValueC is the attack rate in thousandths, and ValueD the id of the buff to leave.
        Damage(enemy, special.ValueC(), special.ValueD());
    }
}

void OugiManager::Damage(Ref<EnemyUnit> enemy, int attackRate, int buffId) {
    if (!OugiTargets::IsTarget(enemy)) {
        return;
    }
    const int veyraId = _player->CurrentVeyra()->VeyraId;
    const int attack =
        CharacterUtility::GetUserVeyraTotalAttack(veyraId, WeaponTakeType::Higher, 0, _player->IsRageMode);
    // Buffs act on the attack before the skill's rate does. A buffed attack of 1200 at a rate of
    // 2500 deals 1200 * 2.5 = 3000.
    const Decimal buffed = _player->CurrentBuffManager()->GetBuffedAttackValue(attack);
    UnitDamageParameter hit{
        .DamageValue = (buffed * Decimal(ThousandthRateToFloat(attackRate))).ToInt(),
        .AttackerUnit = _player->CurrentUnit(),
        .IsOugi = true,
    };
    enemy->Damage(hit);
    enemy->CheckKnockBack({}, nullptr, Vector3::Zero, true);
    // An id of 0 or less means no buff. It is added after the damage, so it has no part in this
    // hit.
    if (buffId > 0) {
        enemy->BuffManager->OugiAddBuff(buffId);
    }
}

} // namespace Quor
