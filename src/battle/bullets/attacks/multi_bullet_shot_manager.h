#pragma once

#include "engine/engine.h"
#include "masterdata/buff_data.h"
#include "protocol/buff_const.h"

namespace Quor {

class UnitBase;

/// Turns one remote attack into a rain: chooses where the shots land, and releases them together or in turn.
class MultiBulletShotManager final : public Object {
public:
    using ShotLandingCategory = BuffConst::ShotLandingCategory;
    using ShotLandingPattern = BuffConst::ShotLandingPattern;
    using ShotAnimationPattern = BuffConst::ShotAnimationPattern;

    /// `attackRange` is the diameter of one blast.
    void MultiBulletShot(Vector3 position, const Shared<const BuffData>& buff, Ref<UnitBase> unit, float attackRange);
    /// The landing spots.
    Stream<Vector3> BulletShotObserble() const { return _bulletShotSubject; }

    /// Spots whose blasts do not overlap. A crowded map gives fewer.
    static std::vector<Vector3> GetRandomLandingPosition(int count, float attackRange, Vector2 mapSize);
    static std::vector<Vector3> GetCrossShotPositon(Vector3 center, float attackRange);
    static std::vector<Vector3> GetRhombusShotPositon(Vector3 center, float attackRange);

private:
    void RandomShot(const BuffData& buff, Ref<UnitBase> unit, float attackRange);
    void PatternShot(const BuffData& buff, Vector3 center, float attackRange);
    void TogetherShot(const std::vector<Vector3>& positions);
    Task<> OrderShot(std::vector<Vector3> positions, Ref<UnitBase> unit);

    Subject<Vector3> _bulletShotSubject;
};

} // namespace Quor
