#pragma once

#include "battle/bullets/unit_bullet_base.h"
#include "engine/physics/contacts.h"

namespace Quor {

/// One straight piece of a beam, as long as its z scale. A bounce or a ricochet adds another piece to the same shot.
class UnitLaser final : public UnitBulletBase, public ContactListener {
public:
    /// The creator has placed it and set its width, and stretches it afterwards.
    void Initialize(Ref<UnitBase> unit, const MasterData::Weapon& weapon, Shared<BulletInfo> info) override;
    /// Gives it its length from where it stands, and notes where it ends.
    void Stretch(std::optional<int> skipInstanceId = {});
    /// How to rent the object of a further piece.
    void SetInstantiateBullet(std::function<Ref<Node>()> instantiate) { _instantiateBullet = std::move(instantiate); }
    /// From now on the beam starts wherever that node is.
    void SetParentBullet(Ref<Node> parentBullet) { _parentBulletTransform = parentBullet; }
    /// Sent when the piece is returned. Subscriptions end with that rental.
    Stream<> DestroyObserble() const { return _destroySubject; }

private:
    void Update() override;
    void OnDispose() override;
    void OnTriggerEnter(Ref<Collider> other) override { _colliderList.push_back(other); }
    void ProcCollision(Ref<Node> otherObj, Vector3 normal) override;

    void ArmEarlyClose();
    void CheckEarlyClose();
    void ProcessContacts();
    bool IsContainTargetLayer(int layer) const;
    void HitAndSpring(Ref<Node> target);
    void SpringLaserToNearTarget(Ref<Node> hitObj);
    void MakeLaser(Vector3 position, Vector3 moveDirection, Ref<Node> hitObj);

    LaserEnd _laserEnd;
    bool _isReflect = false;
    /// What entered the beam since the last frame.
    std::vector<Ref<Collider>> _colliderList;
    Ref<Node> _parentBulletTransform;
    /// Where the firer stood. The beam closes early when it walks away from there.
    std::optional<Vector3> _firedFrom;
    float _detectLengthSqr = 0;
    std::function<Ref<Node>()> _instantiateBullet;
    Subject<> _destroySubject;
};

} // namespace Quor
