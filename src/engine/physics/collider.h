#pragma once

#include "engine/physics/shape.h"
#include "engine/scene/component.h"

namespace Quor {

/// Gives its node a solid form on the node's layer, for queries and contacts, while it is enabled.
class Collider : public Component {
public:
    Vector3 Center() const { return _center; }
    void SetCenter(Vector3 center) { Reshape(_center, center); }

    /// Its form in the world as it stands now, enabled or not.
    virtual Shape GetShape() const = 0;

    /// A trigger reports what enters it, and neither pushes nor is pushed. Queries hit it all the same.
    bool IsTrigger = false;

protected:
    template <class T>
    void Reshape(T& measure, T value) {
        measure = value;
        OnPoseChanged();
    }

private:
    friend class ColliderIndex;

    void OnCreate() override { WatchPose(); }
    void OnEnable() override;
    void OnDisable() override;
    void OnPoseChanged() override;

    static constexpr int Unlisted = -1;

    Vector3 _center;
    FIELDS(_center, IsTrigger)

    int _listedLayer = Unlisted;
    int _slot = Unlisted;
    int _staleSlot = Unlisted;
};

/// A ball, scaled by the node's largest axis.
class SphereCollider final : public Collider {
public:
    float Radius() const { return _radius; }
    void SetRadius(float radius) { Reshape(_radius, radius); }
    Shape GetShape() const override;

private:
    float _radius = 0.5F;
    FIELDS(_radius)
};

/// A box that turns and scales with the node.
class BoxCollider final : public Collider {
public:
    Vector3 Size() const { return _size; }
    void SetSize(Vector3 size) { Reshape(_size, size); }
    Shape GetShape() const override;

private:
    Vector3 _size = Vector3::One;
    FIELDS(_size)
};

enum class CapsuleDirection { X, Y, Z };

/// A rod with round ends along one of the node's axes. The height includes the ends.
class CapsuleCollider final : public Collider {
public:
    float Radius() const { return _radius; }
    float Height() const { return _height; }
    CapsuleDirection Direction() const { return _direction; }
    void SetRadius(float radius) { Reshape(_radius, radius); }
    void SetHeight(float height) { Reshape(_height, height); }
    void SetDirection(CapsuleDirection direction) { Reshape(_direction, direction); }
    /// The unit vector of its direction, in the node's own space.
    Vector3 LocalAxis() const;
    Shape GetShape() const override;

private:
    float _radius = 0.5F;
    float _height = 2;
    CapsuleDirection _direction = CapsuleDirection::Y;
    FIELDS(_radius, _height, _direction)
};

} // namespace Quor
