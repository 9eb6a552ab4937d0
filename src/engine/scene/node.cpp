/*
 * Keeps a node's place in the tree, its pose and its components, and leaves waking, reparenting
 * and notifying to SceneGraph. The local pose is the one that is set; the world pose is a cache,
 * marked stale down the tree by a change and rebuilt from the parent when next read. Nodes and
 * copies are prepared first and awakened under their parent last.
 */
#include "engine/scene/node.h"

#include "engine/reactive/streams.h"
#include "engine/scene/scene_graph.h"
#include "engine/scene/scenes.h"

#include <algorithm>

namespace Quor {
namespace {

/// An axis that is scaled to nothing has no inverse, and stays at zero.
Vector3 Unscale(Vector3 value, Vector3 scale) {
    // Dividing 6 5 8 by 2 0 4 gives 3 0 2.
    const auto divide = [](float top, float bottom) { return bottom == 0 ? 0 : top / bottom; };
    return {divide(value.x, scale.x), divide(value.y, scale.y), divide(value.z, scale.z)};
}

Node& ParentOrActiveScene(const Ref<Node>& parent) {
    return parent ? *parent : *Scenes::Active();
}

} // namespace

Node::Node() {
    Lifetimes::Manage(*this);
}

Ref<Node> Node::Create(std::string name, Ref<Node> parent) {
    Node& node = SceneGraph::NewNode(std::move(name), nullptr);
    SceneGraph::Awaken(node, &ParentOrActiveScene(parent));
    return &node;
}

void Node::Destroy() {
    if (_isTemplate) {
        throw std::logic_error("the template " + Path() + " cannot be destroyed, only its clones");
    }
    SceneGraph::QueueDestroy(*this);
}

void Node::DestroyAfter(double seconds) {
    Streams::Timer(seconds).Subscribe(this, [this] { Destroy(); });
}

void Node::DestroyChildren() {
    // Destroy queues the child and leaves this list alone for now, so it can be walked directly.
    for (Node* child : _children) {
        child->Destroy();
    }
}

void Node::KeepAcrossScenes() {
    SetParent(Scenes::Persistent());
}

void Node::SetTag(std::string tag) {
    // The index finds the node by its current tag, so it must be taken out before the tag changes
    // and put back after.
    SceneIndex::RemoveTag(*this);
    _tag = std::move(tag);
    SceneIndex::AddTag(*this);
}

void Node::SetLayer(int layer) {
    _layer = layer;
    if (_isPoseWatched) {
        SceneGraph::NotifyPoseChanged(*this);
    }
}

void Node::SetLayerRecursively(int layer) {
    SetLayer(layer);
    for (Node* child : _children) {
        child->SetLayerRecursively(layer);
    }
}

std::string Node::Path() const {
    return _parent ? _parent->Path() + "/" + Name : Name;
}

void Node::SetActive(bool isActive) {
    if (std::exchange(_isActiveSelf, isActive) == isActive) {
        return;
    }
    SceneGraph::RefreshActivity(*this);
    if (_parent) {
        SceneGraph::NotifyChildrenChanged(*_parent);
    }
}

Ref<Node> Node::Scene() const {
    return _parent ? _parent->Scene() : Ref<Node>(const_cast<Node*>(this));
}

void Node::SetParent(Ref<Node> parent, Keep keep) {
    // On a node that has no parent, Scene() is the node itself, so passing null there ends in the
    // exception below.
    Node& target = parent ? *parent : *Scene();
    if (&target == _parent || _isDoomed) {
        return;
    }
    // Prevents a cycle in the tree, and keeps template nodes and live nodes from mixing.
    if (target.IsInside(*this) || target._isTemplate != _isTemplate) {
        throw std::logic_error(Path() + " cannot be put under " + target.Path());
    }
    // Must run before Reparent, as World() may still need the old parent. A node at world x 5 with
    // scale 1, put under an unrotated target at x 2 with scale 2, gets local x 1.5 and scale 0.5.
    if (keep == Keep::WorldPose) {
        const Pose world = World();
        _local = {target.InverseTransformPoint(world.Position), target.Rotation().Inverse() * world.Rotation,
                  Unscale(world.Scale, target.WorldScale())};
    }
    InvalidateWorld();
    SceneGraph::Reparent(*this, target);
}

bool Node::IsInside(const Node& ancestor) const {
    return this == &ancestor || (_parent && _parent->IsInside(ancestor));
}

Ref<Node> Node::FindChild(std::string_view path) const {
    // "Body/Head" looks for "Body" here and then for "Head" below it. Just the first child of a
    // matching name is followed, even if a later namesake holds the rest of the path.
    const auto slash = path.find('/');
    const auto found = std::ranges::find(_children, path.substr(0, slash), &Node::Name);
    if (found == _children.end()) {
        return nullptr;
    }
    return slash == std::string_view::npos ? Ref<Node>(*found) : (*found)->FindChild(path.substr(slash + 1));
}

Ref<Node> Node::FindDescendant(std::string_view name) const {
    // Breadth first, which makes the shallowest match win. The queue grows during the walk, so it
    // is read by index; iterators would be invalidated by the insert.
    std::vector<Node*> queue = _children;
    for (std::size_t i = 0; i < queue.size(); ++i) {
        Node* node = queue[i];
        if (node->Name == name) {
            return node;
        }
        queue.insert(queue.end(), node->_children.begin(), node->_children.end());
    }
    return nullptr;
}

int Node::SiblingIndex() const {
    return _parent ? static_cast<int>(std::ranges::find(_parent->_children, this) - _parent->_children.begin()) : 0;
}

void Node::SetSiblingIndex(int index) {
    if (!_parent) {
        return;
    }
    // The count includes this node, so the upper bound is at least 0. SetAsLastSibling passes the
    // count itself: 3 among three children becomes 2.
    index = std::clamp(index, 0, _parent->ChildCount() - 1);
    if (index != SiblingIndex()) {
        // The index means the final position, counted after the node is taken out: moving A to 2
        // in A B C leaves B C, then gives B C A.
        std::erase(_parent->_children, this);
        _parent->_children.insert(_parent->_children.begin() + index, this);
        SceneGraph::NotifyChildrenChanged(*_parent);
    }
}

void Node::SetAsLastSibling() {
    SetSiblingIndex(_parent ? _parent->ChildCount() : 0);
}

void Node::SetLocalPosition(Vector3 position) {
    _local.Position = position;
    InvalidateWorld();
}

void Node::SetLocalRotation(Quaternion rotation) {
    _local.Rotation = rotation;
    InvalidateWorld();
}

void Node::SetLocalScale(Vector3 scale) {
    _local.Scale = scale;
    InvalidateWorld();
}

void Node::SetPosition(Vector3 position) {
    SetLocalPosition(_parent ? _parent->InverseTransformPoint(position) : position);
}

void Node::SetRotation(Quaternion rotation) {
    SetLocalRotation(_parent ? _parent->Rotation().Inverse() * rotation : rotation);
}

void Node::LookAt(Vector3 point) {
    // A point at the node's own position gives no direction, so the rotation is kept.
    if (const Vector3 direction = point - Position(); direction.LengthSquared() > 0) {
        SetRotation(Quaternion::LookRotation(direction));
    }
}

Vector3 Node::TransformPoint(Vector3 local) const {
    const Pose& world = World();
    // Scales, then rotates, then moves. InverseTransformPoint undoes these steps in reverse order.
    return world.Position + world.Rotation * Scale(world.Scale, local);
}

Vector3 Node::InverseTransformPoint(Vector3 point) const {
    const Pose& world = World();
    return Unscale(world.Rotation.Inverse() * (point - world.Position), world.Scale);
}

void Node::UpdateWorld() const {
    if (_parent) {
        const Pose& outer = _parent->World();
        _world = {_parent->TransformPoint(_local.Position), outer.Rotation * _local.Rotation,
                  Scale(outer.Scale, _local.Scale)};
        // Tells the parent's InvalidateWorld that it has to descend. Without this, the child would
        // keep an outdated pose after the parent moves.
        _parent->_isWorldUsedBelow = true;
    } else {
        _world = _local;
    }
    _isWorldStale = false;
}

void Node::InvalidateWorld() {
    // Below a stale node everything is stale already.
    if (std::exchange(_isWorldStale, true)) {
        return;
    }
    // If no child has read this pose since it was last stale, the children are stale already and
    // the walk down is skipped.
    if (std::exchange(_isWorldUsedBelow, false)) {
        for (Node* child : _children) {
            child->InvalidateWorld();
        }
    }
    // Reached just when the pose turns from fresh to stale, so several moves without a read of
    // World() in between give one notice.
    if (_isPoseWatched) {
        SceneGraph::NotifyPoseChanged(*this);
    }
}

Component* Node::AddComponent(const ComponentType& type) {
    // Adds the required type first, recursively, so that it is there when this component awakens.
    // An own component that passes the required type's test is enough.
    if (type.Required && !FindOwn(type.Required->Test)) {
        AddComponent(*type.Required);
    }
    Component& component = SceneGraph::Attach(*this, type);
    // On a template the component is attached but not awakened.
    if (!_isTemplate) {
        SceneGraph::Awaken(component);
    }
    return &component;
}

Component* Node::FindOwn(TypeTest test) const {
    const auto found = std::find_if(_components.begin(), _components.end(), test);
    return found == _components.end() ? nullptr : *found;
}

Component* Node::FindBelow(TypeTest test, Inactive inactive, std::vector<Component*>* all) const {
    for (Component* component : _components) {
        if (test(component)) {
            if (!all) {
                return component;
            }
            all->push_back(component);
        }
    }
    for (const Node* child : _children) {
        // Activity is checked from the children down; the node the search starts at is searched
        // even when inactive.
        if (child->_isActiveSelf || inactive == Inactive::Include) {
            // When collecting into `all`, the result is null throughout, so the walk goes on
            // through the remaining children.
            if (Component* found = child->FindBelow(test, inactive, all)) {
                return found;
            }
        }
    }
    return nullptr;
}

Component* Node::FindAbove(TypeTest test) const {
    Component* own = FindOwn(test);
    return own || !_parent ? own : _parent->FindAbove(test);
}

Ref<Node> Clone(Ref<Node> original, Ref<Node> parent) {
    Node& copy = SceneGraph::CopyTree(*original);
    SceneGraph::Awaken(copy, &ParentOrActiveScene(parent));
    return &copy;
}

Ref<Node> Clone(Ref<Node> original, Vector3 position, Quaternion rotation, Ref<Node> parent) {
    Node& target = ParentOrActiveScene(parent);
    Node& copy = SceneGraph::CopyTree(*original);
    // Converted through the target, because the copy is given its parent by Awaken below. The
    // scale is not converted: the copy keeps the original's local scale.
    copy.SetLocalPosition(target.InverseTransformPoint(position));
    copy.SetLocalRotation(target.Rotation().Inverse() * rotation);
    SceneGraph::Awaken(copy, &target);
    return &copy;
}

int Layers::Index(std::string_view name) {
    constexpr std::size_t LayerCount = 32;
    static std::vector<std::string> names{"Default"};
    const auto index = static_cast<std::size_t>(std::ranges::find(names, name) - names.begin());
    // An unknown name yields the size of the list as its index. With 32 names taken that is 32,
    // one past the last bit of a mask, while known names are still found.
    if (index == LayerCount) {
        throw std::length_error("no layer is left for " + std::string(name));
    }
    if (index == names.size()) {
        // Numbers follow the order of first use: after "Default" at 0, the next new name gets 1.
        names.emplace_back(name);
    }
    return static_cast<int>(index);
}

unsigned Layers::Mask(std::initializer_list<std::string_view> names) {
    unsigned mask = 0;
    for (const std::string_view name : names) {
        // Layers 0 and 3 give 1 | 8 = 9. A name not used before is registered here too, and can
        // throw when no layer is left.
        mask |= 1u << Index(name);
    }
    return mask;
}

} // namespace Quor
