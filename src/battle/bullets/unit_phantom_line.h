#pragma once

#include "battle/flow/pools/pool_types.h"
#include "engine/engine.h"
#include "engine/physics/physics.h"

namespace Quor {

class BulletInfo;
class UnitBase;

/// The line on the floor that shows where a shot will go. Each bounce is a further segment, owned by the one before.
class UnitPhantomLine final : public Component, public IDisposableBattlePoolObject {
public:
    /// How far above the floor lines lie.
    static constexpr float Height = 0.02F;

    /// An inactive line from the pool, at that point.
    static Ref<UnitPhantomLine> Rent(Vector3 position);

    /// Before `Initialize`: how many bounces to draw.
    void SetReflectCount(int count) { _reflectCount = count; }
    /// Move the line to the shot's origin before this call, and activate it afterwards.
    void Initialize(Vector3 direction, Ref<UnitBase> unit, Shared<BulletInfo> info, float width);
    /// Aims the whole chain anew. No segment is added or removed.
    void SetTarget(Vector3 launchPosition, Vector3 direction, float width);
    /// Returns the line and its chain to the pool.
    void Dead();
    void Dispose() override;
    /// Whether it is out, and for that unit. A line ends by itself when its unit dies, and may then serve another.
    bool BelongsTo(Ref<UnitBase> unit) const { return _isInUse && _unit == unit; }

    /// False when a wall stands right in front of the unit.
    bool CanView(Vector3 direction) const;

private:
    void OnCreate() override;
    void Update() override;
    void Aim(Vector3 direction);
    CastHit Stretch(float width);
    void GrowNextSegment(Vector3 position, Vector3 direction, float width);
    void EndNextSegment();
    bool IsUnitGone() const;
    void HideDuringSpecialMove();

    Ref<Node> _plane;
    FIELDS(_plane)

    Vector3 _originalScale;
    Vector3 _targetDir;
    int _reflectCount = 0;
    LayerMask _reflectLayers = 0;
    bool _isInUse = false;
    Ref<UnitPhantomLine> _phantomLine;
    Ref<UnitPhantomLine> _previous;
    Ref<UnitBase> _unit;
    Shared<BulletInfo> _bulletInfo;
    Subscription _ougiWait;
};

} // namespace Quor
