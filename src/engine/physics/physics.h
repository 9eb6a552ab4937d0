#pragma once

#include "engine/physics/shape.h"
#include "engine/scene/object.h"

#include <span>
#include <vector>

namespace Quor {

class Collider;
class Node;

/// Bit n stands for layer n; see `Layers::Mask`.
using LayerMask = unsigned;
inline constexpr LayerMask AllLayers = ~0U;

/// What a cast ran into. A default-made one is no hit.
struct CastHit {
    Ref<Quor::Collider> Collider;
    float Distance = 0;
    Vector3 Point;
    Vector3 Normal;

    explicit operator bool() const { return static_cast<bool>(Collider); }
    /// Empty when there is no hit.
    Ref<Node> GetNode() const;
};

/// Questions to the enabled colliders, triggers included, as they stand at this very moment. Directions need not have
/// length 1, and a distance may be infinite. Only the functions that return a vector allocate.
namespace Physics {

/// The first collider in the way of a moving shape, leaving out those it starts in.
CastHit Cast(const Shape& shape, Vector3 direction, float distance, LayerMask mask = AllLayers);
CastHit Raycast(Vector3 origin, Vector3 direction, float distance, LayerMask mask = AllLayers);

/// Fills `hits` with the nearest colliders in the way, in order, and returns their number. Those the shape starts in
/// come at distance 0, with the normal against the direction.
int CastAll(const Shape& shape, Vector3 direction, float distance, LayerMask mask, std::span<CastHit> hits);

/// Fills `colliders` with as many as fit of those that touch the shape, and returns their number.
int Overlap(const Shape& shape, LayerMask mask, std::span<Ref<Collider>> colliders);
std::vector<Ref<Collider>> Overlap(const Shape& shape, LayerMask mask = AllLayers);

} // namespace Physics
} // namespace Quor
