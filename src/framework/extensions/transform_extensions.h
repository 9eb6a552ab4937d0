#pragma once

#include "engine/scene/node.h"

#include <span>

namespace Quor::TransformExtension {

/// One of a node's three-axis values, for the changes below.
struct Channel {
    Vector3 (*Read)(const Node& node);
    void (*Write)(Node& node, Vector3 value);
};

extern const Channel Position;
extern const Channel LocalPosition;
extern const Channel LocalScale;
extern const Channel EulerAngles;
extern const Channel LocalEulerAngles;

/// `&Vector3::x`, `&Vector3::y` or `&Vector3::z`.
using Axis = float Vector3::*;

/// `Set(node, EulerAngles, &Vector3::y, 90)` changes the yaw and keeps the other two angles.
void Set(Ref<Node> node, const Channel& channel, Axis axis, float value);
void Add(Ref<Node> node, const Channel& channel, Axis axis, float amount);
void Add(Ref<Node> node, const Channel& channel, Vector3 amount);

/// Gives the node its parent's pose.
void Reset(Ref<Node> node);
void SetParentAndReset(Ref<Node> node, Ref<Node> parent);
void SetWorldScale(Ref<Node> node, Vector3 scale);

/// Puts the node, in its parent's space, on a cubic Bézier curve. `rate` is not clamped.
void MoveJump(Ref<Node> node, Vector3 start, Vector3 firstControl, Vector3 secondControl, Vector3 end, float rate);

/// A child of that name, or else the first match in the subtree of each child in turn.
Ref<Node> FindChildRecursive(Ref<Node> node, std::string_view name);

/// The topmost ancestor below the scene.
Ref<Node> GetRoot(Ref<Node> node);

/// A copy of the list, which is safe to walk while the tree changes.
std::vector<Ref<Node>> GetChildren(Ref<Node> node);

/// The children leave at once and are destroyed at the end of the frame.
void RemoveChildren(Ref<Node> node);
void RemoveChildAt(Ref<Node> node, int index);

/// Adds clones that stand where their originals do.
void CopyChildren(Ref<Node> node, std::span<const Ref<Node>> originals);

} // namespace Quor::TransformExtension
