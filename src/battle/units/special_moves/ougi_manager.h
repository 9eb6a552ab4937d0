#pragma once

#include "engine/async/routine.h"
#include "engine/scene/component.h"
#include "protocol/schema/fwd.h"
#include "widgets/characters/special_move_cut_in.h"

namespace Quor {

class BattleUIView;
class Camera;
class Canvas;
class DimEffect;
class EnemyUnit;
class OugiAreaBase;
class OugiBullet;
class Player;
class PlayerUnit;
class TimelinePlayer;

/// Plays an agent's special move as three timelines: the wind-up in the field, the cut-in, and the strike in the
/// field. Outside battle it plays the cut-in alone, as a preview.
class OugiManager final : public Component, public SpecialMoveCutIn {
public:
    enum class TrackingType { None = -1, AllEnemy, PlayerAround, PlayerFront, HeadingBox, HeadingFront };

    /// A weapon in the cut-in, which gives way to the agent's own. Either of the two nodes is enough.
    struct OugiWeapon {
        OptionalRef<Node> ParentObject;
        OptionalRef<Node> DefaultWeapon;
        std::string AddWeaponName;
        std::string RemoveWeaponName;
        RECORD(ParentObject, DefaultWeapon, AddWeaponName, RemoveWeaponName)
    };

    OugiManager();

    /// Puts the agent's weapon into the cut-in, if it is one of the agent's own.
    Task<> Initialized(Ref<PlayerUnit> playerUnit);
    void SetReferenceValue(Ref<DimEffect> dimEffect, Ref<BattleUIView> battleUI, Ref<Canvas> padCanvas);

    void Play();
    void PlayBuyCharacter() override;
    bool HasTarget();
    /// Hits every enemy in the move's area.
    void OugiDamage();

    /// The cut-in starts; it has ended; the whole move has ended.
    Stream<> StartTimelineObservable() const override { return _startTimelineSubject; }
    Stream<> EndTimelineObservable() const override { return _endTimelineSubject; }
    Stream<> EndOugiObservable() const { return _endOugiSubject; }

private:
    void OnCreate() override;
    void Update() override;
    void OnDestroy() override;

    Task<> ReplaceWeapon(OugiWeapon weapon, std::string modelName);
    Ref<OugiAreaBase> Area();
    MasterData::SpecialSkill CurrentSkill() const;
    void Damage(Ref<EnemyUnit> enemy, int attackRate, int buffId);

    // The course of the move
    void PlayOugiTimeline();
    Task<> PlayEndTimeline();
    Task<> EndAllTimeline();
    Task<> FadeToPreview();
    void LeavePlayer();
    void SetFieldVisible(bool isVisible);
    void SetActiveUI(bool isActive);
    float OutlineSeconds() const;
    void SetOugiAudioVolume();
    void HideTimelines();
    std::vector<Ref<TimelinePlayer>> Timelines() const;

    // What timelines ask for, by signals of the same names
    void ListenToSignals(Ref<TimelinePlayer> timeline);
    void EnableOugiAuraEffect();
    void DisableOugiAuraEffect();
    void SetOugiEffect();
    void ReturnPlayer();
    static void SetFieldOfView(float zoom);
    static void ResetFieldOfView();

    void GiveMoveBuff(const MasterData::SpecialSkill& special);
    void StartTracking();
    Ref<OugiBullet> MakeTrackingEffect();
    Routine CreateTrackingEffect();

    Ref<Node> _ougiObject;
    OptionalRef<TimelinePlayer> _ougiTimeLine;
    Ref<TimelinePlayer> _startTimeLine;
    Ref<TimelinePlayer> _endTimeLine;
    Ref<Node> _ougiAuraEffect;
    OptionalRef<Node> _ougiScreenEffect;
    OptionalRef<Node> _ougiCharEffect;
    OptionalRef<OugiBullet> _bullet;
    OptionalRef<Node> _returnPlayerEffect;
    OptionalRef<Node> _ougiEndAnimation;
    Ref<Node> _areaViewObject;
    std::vector<OugiWeapon> _ougiWeapons;
    float _returnPlayerSec = 0.5F;
    /// The player is out of the field from the cut-in until `ReturnPlayer`.
    bool _isLeave = false;
    bool _isOugiFadeBlack = false;
    FIELDS(_ougiObject, _ougiTimeLine, _startTimeLine, _endTimeLine, _ougiAuraEffect, _ougiScreenEffect,
           _ougiCharEffect, _bullet, _returnPlayerEffect, _ougiEndAnimation, _areaViewObject, _ougiWeapons,
           _returnPlayerSec, _isLeave, _isOugiFadeBlack)

    Ref<DimEffect> _dimEffect;
    Ref<BattleUIView> _battleUI;
    Ref<Canvas> _padCanvas;
    Ref<Camera> _mainCamera;
    Ref<Player> _player;
    Ref<OugiAreaBase> _area;

    TrackingType _trackingType = TrackingType::None;
    std::vector<Ref<Node>> _trackingEffectsList;
    RoutineHandle _trackingEffectRoutine;
    Vector3 _startPos;
    Vector3 _leavePos;
    bool _isFrontRotation = false;
    bool _isBuyCharacter = false;

    Subject<> _startTimelineSubject;
    Subject<> _endTimelineSubject;
    Subject<> _endOugiSubject;
};

} // namespace Quor
