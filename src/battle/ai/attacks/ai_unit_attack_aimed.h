#pragma once

#include "battle/ai/attacks/ai_unit_attack_base.h"

namespace Quor {

/// An attack with a warning: the unit follows its target with a line for each shot, holds its aim, winds up and fires.
class AIUnitAttackAimed : public AIUnitAttackBase {
public:
    void Update() override;
    void AttackTo(Ref<Node> target, bool isMultiAttack) override;

protected:
    /// One firing of the weapon.
    struct Volley {
        Ref<Node> Target;
        bool IsMultiAttack = false;
        /// To be called when it has played out.
        std::function<void()> Finish;
    };

    /// Whom to attack when nobody is in reach any more. By default who has stepped out of it: he has been aimed at.
    virtual Ref<Node> FindTargetOutOfReach();
    /// Runs in every frame in which the target is in sight.
    virtual void UpdateAim();
    /// Shows the warning lines.
    virtual void ProcessBeforeAttack();
    virtual void RefreshPhantomLines();
    virtual Vector3 GetPhantomLineOrigin() const;
    virtual void FireVolley(const Volley& volley) = 0;

    /// Fires it at that point of the attack motion, even if the attack is cancelled meanwhile.
    void ScheduleVolley(Volley volley);
    /// Points a bullet that has been set up along the weapon's heading.
    static void AimBullet(Ref<UnitBulletBase> bullet, const Volley& volley);
    Vector3 LaunchPoint() const;

private:
    /// Where one shot of the volley will fly.
    struct Lane {
        Vector3 Origin;
        Vector3 Direction;
    };

    std::vector<Lane> GetLanes() const;
    Routine FireAfterDelay(Volley volley);
};

} // namespace Quor
