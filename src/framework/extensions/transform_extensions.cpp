/*
 * Changes the pose of nodes and rearranges their children. A `Channel` pairs a read with a write
 * of one vector, so `Set` and `Add` serve positions, scales and angles alike by reading the whole
 * vector, changing it and writing it back. The child functions build on `SetWorldScale`,
 * `GetChildren` and the local `Remove`.
 */
#include "framework/extensions/transform_extensions.h"

namespace Quor::TransformExtension {
namespace {

void Remove(Ref<Node> child) {
    child->SetActive(false);
    // Detached before `Destroy`, so the parent no longer lists the child, whenever the destruction
    // itself takes place.
    child->SetParent(nullptr);
    child->Destroy();
}

/// No scale can undo a parent's scale of zero; the wanted one is then kept for when the parent grows again.
float ScaleUnder(float parentScale, float worldScale) {
    // Under a parent scale of 2, a world scale of 3 needs a local 1.5.
    return parentScale != 0 ? worldScale / parentScale : worldScale;
}

} // namespace

const Channel Position{[](const Node& node) { return node.Position(); },
                       [](Node& node, Vector3 value) { node.SetPosition(value); }};
const Channel LocalPosition{[](const Node& node) { return node.LocalPosition(); },
                            [](Node& node, Vector3 value) { node.SetLocalPosition(value); }};
const Channel LocalScale{[](const Node& node) { return node.LocalScale(); },
                         [](Node& node, Vector3 value) { node.SetLocalScale(value); }};
// The angles are derived from a quaternion on each read, so they may come back as a different
// triple for the same rotation.
const Channel EulerAngles{[](const Node& node) { return node.Rotation().EulerAngles(); },
                          [](Node& node, Vector3 value) { node.SetRotation(Quaternion::Euler(value)); }};
const Channel LocalEulerAngles{[](const Node& node) { return node.LocalRotation().EulerAngles(); },
                               [](Node& node, Vector3 value) { node.SetLocalRotation(Quaternion::Euler(value)); }};

void Set(Ref<Node> node, const Channel& channel, Axis axis, float value) {
    Vector3 changed = channel.Read(*node);
    changed.*axis = value;
    channel.Write(*node, changed);
}

void Add(Ref<Node> node, const Channel& channel, Axis axis, float amount) {
    // Relies on a new vector being zero, which leaves the other two axes unchanged.
    Vector3 step;
    step.*axis = amount;
    Add(node, channel, step);
}

void Add(Ref<Node> node, const Channel& channel, Vector3 amount) {
    channel.Write(*node, channel.Read(*node) + amount);
}

void Reset(Ref<Node> node) {
    node->SetLocalPosition(Vector3::Zero);
    node->SetLocalRotation(Quaternion::Identity);
    node->SetLocalScale(Vector3::One);
}

void SetParentAndReset(Ref<Node> node, Ref<Node> parent) {
    node->SetParent(parent, Keep::LocalPose);
    Reset(node);
}

void SetWorldScale(Ref<Node> node, Vector3 scale) {
    const Vector3 parent = node->Parent() ? node->Parent()->WorldScale() : Vector3::One;
    node->SetLocalScale({ScaleUnder(parent.x, scale.x), ScaleUnder(parent.y, scale.y), ScaleUnder(parent.z, scale.z)});
}

void MoveJump(Ref<Node> node, Vector3 start, Vector3 firstControl, Vector3 secondControl, Vector3 end, float rate) {
    // A cubic Bézier curve in local space: rate 0 gives `start` and 1 gives `end`. At 0.5 the four
    // points weigh 0.125, 0.375, 0.375 and 0.125. The rate is not clamped, so values outside 0 to
    // 1 leave the stretch between the ends.
    const float rest = 1 - rate;
    node->SetLocalPosition(start * (rest * rest * rest) + firstControl * (3 * rest * rest * rate) +
                           secondControl * (3 * rest * rate * rate) + end * (rate * rate * rate));
}

Ref<Node> FindChildRecursive(Ref<Node> node, std::string_view name) {
    // Each level is asked before its branches are entered, so a match here wins over a deeper one.
    // The starting node itself is not compared.
    if (const Ref<Node> child = node->FindChild(name)) {
        return child;
    }
    for (Node* child : node->Children()) {
        if (const Ref<Node> found = FindChildRecursive(child, name)) {
            return found;
        }
    }
    return nullptr;
}

Ref<Node> GetRoot(Ref<Node> node) {
    const Ref<Node> scene = node->Scene();
    // The scene is a node too, so the climb stops just below it. A node without a parent is its
    // own root.
    while (node->Parent() && node->Parent() != scene) {
        node = node->Parent();
    }
    return node;
}

std::vector<Ref<Node>> GetChildren(Ref<Node> node) {
    return {node->Children().begin(), node->Children().end()};
}

void RemoveChildren(Ref<Node> node) {
    // Works on the copied list, because `Remove` takes each child out of the node's own list
    // during the loop.
    for (const Ref<Node>& child : GetChildren(node)) {
        Remove(child);
    }
}

void RemoveChildAt(Ref<Node> node, int index) {
    Remove(node->Child(index));
}

void CopyChildren(Ref<Node> node, std::span<const Ref<Node>> originals) {
    for (const Ref<Node>& original : originals) {
        const Ref<Node> copy = Clone(original, original->Position(), original->Rotation(), node);
        copy->Name = original->Name;
        // The new parent may be scaled differently: under a scale of 2, an original of world scale
        // 1 gets a local 0.5 and keeps its size.
        SetWorldScale(copy, original->WorldScale());
    }
}

} // namespace Quor::TransformExtension
