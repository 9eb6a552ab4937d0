#pragma once

#include "battle/units/attacks/volley_pattern.h"
#include "engine/async/routine.h"
#include "engine/scene/object.h"
#include "protocol/schema/weapons.h"

#include <functional>

namespace Quor {

class BulletInfo;
class UnitBase;
class UnitBulletBase;

/// Makes one bullet at the launch point, aimed straight. May give none.
using BulletFactory = std::function<Ref<UnitBulletBase>()>;

/// Turns one shot into the volley or the barrage that its buffs ask for.
class VolleyShooter : public Object {
public:
    ShootDict GetShootDict() const;
    /// Fires `shotCount` bullets abreast.
    void DegShot(int deg, int shotCount, const BulletFactory& makeBullet);
    /// Empty when the factory gives none.
    virtual Ref<UnitBulletBase> MakeDegShot(int deg, const BulletFactory& makeBullet);

protected:
    /// `onPreFinish` runs just before the last bullets are made, or when a barrage is cut short.
    void Fire(const BulletFactory& makeBullet, const std::function<void()>& onPreFinish);
    bool IsBarrage() const;

    /// Whether the pattern buffs that are meant for familiars count.
    virtual bool HasFamiliarPatterns() const { return false; }
    virtual bool IsBarrageStopped() const = 0;
    virtual void OnBarrageShot() {}
    /// A bullet of `DegShot` stands in its place.
    virtual void OnBulletPlaced(Ref<UnitBulletBase> bullet) {}

    Ref<UnitBase> _unit;
    MasterData::Weapon _weapon;
    Shared<BulletInfo> _bulletInfo;

private:
    Routine BarrageShot(BulletFactory makeBullet, std::function<void()> onPreFinish);

    /// A barrage ends when a newer one has started.
    int _barrageShotIndex = 0;
};

} // namespace Quor
