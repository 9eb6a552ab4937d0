#pragma once

#include "battle/ai/ai_unit_base.h"

namespace Quor {

class PlayerUnit;
struct BuffInfo;

/// A companion that fights on the player's side and cannot be hurt.
class FamiliarUnit : public AIUnitBase {
public:
    using BuffList = std::vector<Shared<const BuffInfo>>;

    void Initialize(int characterId) override;

    /// These two come before `Initialize`.
    void SetParentUnit(Ref<PlayerUnit> unit) { _parentUnit = unit; }
    void SetStatus(int equipmentLevel) { _equipmentLevel = equipmentLevel; }

    void SetAttack(int attack) { UnitStatus.Atk = attack; }
    /// The share of its agent's attack that a buff hands over to it.
    int GetAddAtk() const;

    /// Its buffs become those that it was set up with, and these of its agent.
    void RemakeBuffList(const BuffList& agentBuffs);
    /// Its attack is worked out anew, since a buff may hand over some of its agent's.
    void FamiliarRecalcBuff();

    void SetMotion(Motion motion, int motionIndex = 0) override;

private:
    void InitStatus(Status& status) override;
    void Dead() override {}

    void TakeOverAgentBuffs();
    bool IsPlayerController();

    OptionalRef<Node> _ingameCharaCircleObject;
    FIELDS(_ingameCharaCircleObject)

    Ref<PlayerUnit> _parentUnit;
    int _equipmentLevel = 1;
    BuffList _familiarOriginalBuffInfoList;
    /// Whether it moves like an agent, as a clone does. Decided with its first motion.
    std::optional<bool> _isPlayerController;
};

/// A familiar that a buff has summoned. It stands where it was put until its time is up.
class TemporaryFamiliarUnit final : public FamiliarUnit {
public:
    using FamiliarUnit::Initialize;
    /// `lifetime` is in seconds of the buff clock.
    void Initialize(int characterId, float lifetime, bool isCollisionDestroy);

    float GetTimeToLive() const;
    /// Sends it back to its pool. Harmless a second time.
    void Destroy();

    int GetCollisionDamage() const { return UnitStatus.Atk; }
    /// An enemy has touched it.
    void CollisionNotice();

    /// When there are too many summons, those of a lower priority make way.
    int SurvivalPriority = 0;

private:
    void Update() override;
    void SetStayHeading() override;

    float _destroyTime = 0;
    bool _isCollisionDestroy = true;
    bool _isDestroyed = false;
};

} // namespace Quor
