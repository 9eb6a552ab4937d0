/*
 * Works out world shapes from collider measures and the node's pose, and tells the shared index
 * when a collider is enabled, disabled or changed. A change only marks the collider stale; its
 * shape is computed when the index refreshes.
 */
#include "engine/physics/collider.h"

#include "engine/physics/collider_index.h"

#include <algorithm>

namespace Quor {
namespace {

Vector3 SizeOf(const Node& node) {
    // The larger of a number and its negative drops the sign, so a mirrored node still gives
    // positive sizes.
    return Max(node.WorldScale(), -node.WorldScale());
}
float Largest(Vector3 v) {
    return std::max({v.x, v.y, v.z});
}

} // namespace

REGISTER_COMPONENT(SphereCollider);
REGISTER_COMPONENT(BoxCollider);
REGISTER_COMPONENT(CapsuleCollider);

void Collider::OnEnable() {
    ColliderIndex::Instance().Add(*this);
}
void Collider::OnDisable() {
    ColliderIndex::Instance().Remove(*this);
}
void Collider::OnPoseChanged() {
    ColliderIndex::Instance().MarkStale(*this);
}

Shape SphereCollider::GetShape() const {
    const Node& node = *GetNode();
    return Shape::Sphere(node.TransformPoint(Center()), _radius * Largest(SizeOf(node)));
}

Shape BoxCollider::GetShape() const {
    const Node& node = *GetNode();
    return Shape::Box(node.TransformPoint(Center()), Scale(_size, node.WorldScale()) / 2, node.Rotation());
}

Vector3 CapsuleCollider::LocalAxis() const {
    switch (_direction) {
    case CapsuleDirection::X:
        return Vector3::Right;
    case CapsuleDirection::Z:
        return Vector3::Forward;
    default:
        return Vector3::Up;
    }
}

Shape CapsuleCollider::GetShape() const {
    const Node& node = *GetNode();
    const Vector3 size = SizeOf(node);
    const Vector3 axis = LocalAxis();
    // The axis is zeroed so that only scale across the rod widens it. Upright, with scale (2, 3,
    // 1), radius 0.5 and height 2, the radius is 0.5 * 2 = 1 and the half rod 2 * 3 / 2 - 1 = 2.
    const float radius = _radius * Largest(Scale(size, Vector3::One - axis));
    const float halfRod = std::max(_height * Dot(size, axis) / 2 - radius, 0.0F);
    return {node.TransformPoint(Center()), node.Rotation(), axis * halfRod, radius};
}

} // namespace Quor
