/*
 * Builds node trees, switches components on and off, runs their hooks and takes doomed ones out of
 * the tree. Trees are put together without hooks, and Awaken then creates and enables their
 * components. RefreshActivity decides whether a component is live: a live one waits for RunStarts,
 * then stays in the hook lists that RunHook walks until it is switched off. Destruction is only
 * queued; Lifetimes::Collect calls TakeDoomed to mark and disable, then UnlinkDoomed to detach.
 * The lists and queues in `state` link these steps, and hooks may add to them while they are being
 * worked through.
 */
#include "engine/scene/scene_graph.h"

#include "base/log.h"
#include "engine/scene/lookup.h"

#include <algorithm>
#include <map>
#include <span>
#include <unordered_map>

namespace Quor {
namespace {

/// The components of one execution order that get one per-frame hook. Leaving makes a hole, so that the list can change
/// while it runs.
struct HookList {
    std::vector<Component*> Components;
    /// Those that join while the hook runs are not due before the next frame.
    std::size_t DueCount = 0;
    bool HasHoles = false;
};

struct State {
    // Indexed by hook, then by execution order. The map goes in ascending order, and adding an
    // order while RunHook walks it leaves the walk valid.
    std::map<int, HookList> Hooks[3];
    std::vector<Ref<Component>> PendingStarts;
    std::vector<Ref<Node>> QueuedNodes;
    std::vector<Ref<Component>> QueuedComponents;
    // Raw pointers will do: both doomed lists are emptied by UnlinkDoomed before Bury frees
    // anything.
    std::vector<Node*> DoomedNodes;
    std::vector<Component*> DoomedComponents;
    /// A stack: a hook that switches further nodes on or off puts its components on top.
    std::vector<Component*> Switched;
} state;

int OrderOf(const Component* component) {
    return component->GetType().ExecutionOrder;
}

void SortByExecutionOrder(std::span<Component*> components) {
    if (!std::ranges::is_sorted(components, {}, OrderOf)) {
        std::ranges::stable_sort(components, {}, OrderOf);
    }
}

// Puts a node's components after those of its whole subtree, so that at equal execution order a
// child's OnCreate runs before its parent's.
void CollectChildrenFirst(const Node& node, std::vector<Component*>& components) {
    for (const Node* child : node.Children()) {
        CollectChildrenFirst(*child, components);
    }
    components.insert(components.end(), node.Components().begin(), node.Components().end());
}

void LogHookError(const Component& component) {
    Log::CurrentException(ReadableTypeName(typeid(component).name()) + " on " + component.GetNode()->Path());
}

class TreeCopies final : public CloneMap {
public:
    Object* CopyOf(Object* original) const override {
        const auto found = Copies.find(original);
        // A reference that leaves the copied tree, such as to a node elsewhere, keeps its target.
        return found == Copies.end() ? original : found->second;
    }

    std::unordered_map<const Object*, Object*> Copies;
    std::vector<std::pair<Component*, Component*>> ComponentPairs;
};

} // namespace

Node& SceneGraph::NewNode(std::string name, Node* parent) {
    Node& node = *new Node;
    node.Name = std::move(name);
    if (parent) {
        node._parent = parent;
        node._isTemplate = parent->_isTemplate;
        parent->_children.push_back(&node);
    }
    return node;
}

Node& SceneGraph::NewTemplateRoot() {
    Node& root = NewNode({}, nullptr);
    root._isTemplate = true;
    return root;
}

Component& SceneGraph::Attach(Node& node, const ComponentType& type) {
    Component& component = *type.Make();
    component._node = &node;
    component._type = &type;
    node._components.push_back(&component);
    if (!node._isTemplate) {
        SceneIndex::Add(component);
    }
    return component;
}

// Copies in two passes. The first makes nodes and components and records who copies whom, without
// running hooks. The copied root has no parent to take the template flag from, so a copy of a
// template can come to life.
Node& SceneGraph::CopyTree(const Node& original) {
    TreeCopies map;
    const auto copyNode = [&map](const auto& recurse, const Node& from, Node* parent) -> Node& {
        Node& to = NewNode(from.Name, parent);
        to._layer = from._layer;
        to._local = from._local;
        to._isActiveSelf = from._isActiveSelf;
        to.SetTag(from._tag);
        map.Copies[&from] = &to;
        for (Component* component : from._components) {
            Component& copy = Attach(to, *component->_type);
            copy._isEnabled = component->_isEnabled;
            map.Copies[component] = &copy;
            map.ComponentPairs.emplace_back(component, &copy);
        }
        for (const Node* child : from._children) {
            recurse(recurse, *child, &to);
        }
        return to;
    };
    Node& root = copyNode(copyNode, original, nullptr);
    // Fields come last: a field of the first component may point to the last node, whose copy must
    // already be in the map.
    for (const auto& [from, to] : map.ComponentPairs) {
        to->Fields().CopyFrom(from->Fields(), map);
    }
    return root;
}

void SceneGraph::Awaken(Node& root, Node* parent) {
    if (parent) {
        root._parent = parent;
        parent->_children.push_back(&root);
        root.InvalidateWorld();
        if (parent->_isDoomed) {
            QueueDestroy(root);
        }
    }
    std::vector<Component*> toEnable;
    PropagateActivity(root, toEnable);

    std::vector<Component*> toCreate;
    CollectChildrenFirst(root, toCreate);
    SortByExecutionOrder(toCreate);
    for (Component* component : toCreate) {
        Call(*component, &Component::OnCreate);
        // Set after the hook, so that switching things on inside OnCreate cannot enable this
        // component before its own creation is over.
        component->_isCreated = true;
    }

    // A create hook may have switched nodes on, so every component is asked, parents first.
    toEnable.insert(toEnable.end(), toCreate.begin(), toCreate.end());
    SortByExecutionOrder(toEnable);
    // A component can be in the list twice. The second call finds _isLive unchanged and does
    // nothing.
    for (Component* component : toEnable) {
        RefreshActivity(*component);
    }
    if (parent) {
        NotifyChildrenChanged(*parent);
    }
}

void SceneGraph::Awaken(Component& component) {
    if (component._node->_isDoomed) {
        QueueDestroy(component);
    }
    Call(component, &Component::OnCreate);
    component._isCreated = true;
    RefreshActivity(component);
}

void SceneGraph::Reparent(Node& node, Node& parent) {
    Node* oldParent = std::exchange(node._parent, &parent);
    if (oldParent) {
        std::erase(oldParent->_children, &node);
    }
    parent._children.push_back(&node);
    if (parent._isDoomed) {
        QueueDestroy(node);
    }
    NotifyParentChanged(node);
    RefreshActivity(node);
    if (oldParent) {
        NotifyChildrenChanged(*oldParent);
    }
    NotifyChildrenChanged(parent);
}

void SceneGraph::PropagateActivity(Node& node, std::vector<Component*>& affected) {
    const bool isActive = node._isActiveSelf && !node._isTemplate && !node._isDoomed &&
                          (!node._parent || node._parent->_isActiveInHierarchy);
    // An unchanged node ends the descent, since what lies below depends only on it and on flags
    // further down: if a node is switched off itself, turning on its parent changes nothing in its
    // subtree.
    if (std::exchange(node._isActiveInHierarchy, isActive) == isActive) {
        return;
    }
    affected.insert(affected.end(), node._components.begin(), node._components.end());
    for (Node* child : node._children) {
        PropagateActivity(*child, affected);
    }
}

void SceneGraph::RefreshActivity(Node& node) {
    // Each call owns the part of the stack from `first` to `end`. With 3 entries here, a nested
    // call starts at 3, adds its own and cuts back to 3 before returning. Hence indexes, as the
    // vector may move when it grows.
    const std::size_t first = state.Switched.size();
    PropagateActivity(node, state.Switched);
    const std::size_t end = state.Switched.size();
    SortByExecutionOrder(std::span(state.Switched).subspan(first));
    for (std::size_t i = first; i < end; ++i) {
        Component& component = *state.Switched[i];
        // Asked for each component in turn, as an earlier hook may have switched the node back.
        // Disabling just the component does not stop its routines here.
        if (!component._node->_isActiveInHierarchy) {
            component.StopAllRoutines();
        }
        RefreshActivity(component);
    }
    state.Switched.resize(first);
}

void SceneGraph::RefreshActivity(Component& component) {
    const bool isLive =
        component._isCreated && component._isEnabled && !component._isDoomed && component._node->_isActiveInHierarchy;
    // Stored before the hook runs, so a hook that switches its own component again compares with
    // the new state instead of recursing on the old one.
    if (std::exchange(component._isLive, isLive) == isLive) {
        return;
    }
    if (!isLive) {
        Delist(component);
    } else if (component._isStarted) {
        Enlist(component);
    } else {
        // Switched off and on again before RunStarts, a component is queued twice; _isStarted lets
        // it start once.
        state.PendingStarts.emplace_back(&component);
    }
    Call(component, isLive ? &Component::OnEnable : &Component::OnDisable);
}

// Hooks may add components and children, so the three below walk by index.
void SceneGraph::NotifyChildrenChanged(Node& node) {
    for (std::size_t i = 0; i < node._components.size(); ++i) {
        if (node._components[i]->_isCreated) {
            Call(*node._components[i], &Component::OnChildrenChanged);
        }
    }
}

void SceneGraph::NotifyPoseChanged(Node& node) {
    for (std::size_t i = 0; i < node._components.size(); ++i) {
        node._components[i]->OnPoseChanged();
    }
}

void SceneGraph::NotifyParentChanged(Node& node) {
    for (std::size_t i = 0; i < node._components.size(); ++i) {
        if (node._components[i]->_isCreated) {
            Call(*node._components[i], &Component::OnParentChanged);
        }
    }
    for (std::size_t i = 0; i < node._children.size(); ++i) {
        NotifyParentChanged(*node._children[i]);
    }
}

// Keeps one failing hook from stopping the others. Cancelled is dropped without a log entry.
void SceneGraph::Call(Component& component, void (Component::*hook)()) {
    try {
        (component.*hook)();
    } catch (const Cancelled&) {
    } catch (...) {
        LogHookError(component);
    }
}

void SceneGraph::Enlist(Component& component) {
    for (int hook = 0; hook < Component::HookCount; ++hook) {
        if (component._hookSlots[hook] == Component::Unlisted) {
            std::vector<Component*>& components = state.Hooks[hook][OrderOf(&component)].Components;
            component._hookSlots[hook] = static_cast<int>(components.size());
            components.push_back(&component);
        }
    }
}

void SceneGraph::Delist(Component& component) {
    for (int hook = 0; hook < Component::HookCount; ++hook) {
        if (component._hookSlots[hook] >= 0) {
            LeaveHook(component, hook, Component::Unlisted);
        }
    }
}

// Leaves a mark that Enlist passes over, so the component stays out of this hook when it is
// switched on again.
void SceneGraph::DropFromHook(Component& component, Hook hook) {
    LeaveHook(component, static_cast<int>(hook), Component::NotOverridden);
}

// The component must be listed, as its slot is used as an index. Only a hole is made, because
// removing the entry would shift the others under a running RunHook and spoil their slots.
void SceneGraph::LeaveHook(Component& component, int hook, int reason) {
    HookList& list = state.Hooks[hook][OrderOf(&component)];
    list.Components[std::exchange(component._hookSlots[hook], reason)] = nullptr;
    list.HasHoles = true;
}

// Closes the gaps and renumbers: [A, null, C] becomes [A, C] and C's slot goes from 2 to 1.
// RunHook calls it before its walk, as moving entries during one would skip some.
void SceneGraph::FillHoles(int hook) {
    for (auto& [order, list] : state.Hooks[hook]) {
        if (std::exchange(list.HasHoles, false)) {
            std::erase(list.Components, nullptr);
            for (std::size_t slot = 0; slot < list.Components.size(); ++slot) {
                list.Components[slot]->_hookSlots[hook] = static_cast<int>(slot);
            }
        }
        list.DueCount = list.Components.size();
    }
}

void SceneGraph::RunStarts() {
    while (!state.PendingStarts.empty()) {
        std::vector<Component*> starting;
        for (const Ref<Component>& component : std::exchange(state.PendingStarts, {})) {
            if (component) {
                starting.push_back(component.Get());
            }
        }
        SortByExecutionOrder(starting);
        for (Component* component : starting) {
            // An earlier Start may have switched this one off. It then stays unstarted, and
            // RefreshActivity queues it again when it comes back on.
            if (component->_isLive && !std::exchange(component->_isStarted, true)) {
                Enlist(*component);
                Call(*component, &Component::Start);
            }
        }
    }
}

void SceneGraph::RunHook(Hook hook) {
    constexpr void (Component::* Methods[])() = {&Component::FixedUpdate, &Component::Update, &Component::LateUpdate};
    const int index = static_cast<int>(hook);
    // Starts come before the count of who is due, so a component that starts now gets this hook in
    // the same pass.
    RunStarts();
    FillHoles(index);
    for (const auto& [order, list] : state.Hooks[index]) {
        for (std::size_t slot = 0; slot < list.DueCount; ++slot) {
            if (Component* component = list.Components[slot]) {
                Call(*component, Methods[index]);
            }
        }
    }
}

void SceneGraph::SendApplicationPause(bool isPaused) {
    for (const Ref<Component>& component : FindComponents<Component>()) {
        try {
            component->OnApplicationPause(isPaused);
        } catch (...) {
            LogHookError(*component);
        }
    }
}

void SceneGraph::QueueDestroy(Node& node) {
    if (!std::exchange(node._isDestroyPending, true)) {
        state.QueuedNodes.emplace_back(&node);
    }
}

void SceneGraph::QueueDestroy(Component& component) {
    // The same component may be queued twice; Doom ignores the second entry.
    state.QueuedComponents.emplace_back(&component);
}

void SceneGraph::TakeDoomed(std::vector<Object*>& batch) {
    // Collect may call this several times before UnlinkDoomed empties the list, so only entries
    // from here on are new.
    const std::size_t firstNew = state.DoomedComponents.size();
    for (const Ref<Node>& node : std::exchange(state.QueuedNodes, {})) {
        if (node) {
            DoomTree(*node, batch);
        }
    }
    for (const Ref<Component>& component : std::exchange(state.QueuedComponents, {})) {
        if (component) {
            Doom(*component, batch);
        }
    }
    // Runs OnDisable on those that were live, after everything taken from the queues has been
    // marked.
    for (std::size_t i = firstNew; i < state.DoomedComponents.size(); ++i) {
        state.DoomedComponents[i]->StopAllRoutines();
        RefreshActivity(*state.DoomedComponents[i]);
    }
}

void SceneGraph::DoomTree(Node& node, std::vector<Object*>& batch) {
    if (std::exchange(node._isDoomed, true)) {
        return;
    }
    node._isDestroyPending = true;
    node._isActiveInHierarchy = false;
    state.DoomedNodes.push_back(&node);
    batch.push_back(&node);
    for (Component* component : node._components) {
        Doom(*component, batch);
    }
    for (Node* child : node._children) {
        DoomTree(*child, batch);
    }
}

void SceneGraph::Doom(Component& component, std::vector<Object*>& batch) {
    if (std::exchange(component._isDoomed, true)) {
        return;
    }
    state.DoomedComponents.push_back(&component);
    batch.push_back(&component);
    // A template's components were never created, so they are not told of their end either.
    if (!component._isCreated) {
        Lifetimes::SkipDestroyHook(component);
    }
}

void SceneGraph::UnlinkDoomed() {
    const auto components = std::exchange(state.DoomedComponents, {});
    SceneIndex::Remove(components);
    for (Component* component : components) {
        // Done again, because disable and destroy hooks ran since TakeDoomed and may have started
        // more.
        component->StopAllRoutines();
        std::erase(component->_node->_components, component);
    }

    std::vector<Node*> bereaved;
    const auto nodes = std::exchange(state.DoomedNodes, {});
    for (Node* node : nodes) {
        SceneIndex::RemoveTag(*node);
        // Only a surviving parent needs its child list mended; each doomed node has its own
        // cleared in this loop.
        if (Node* parent = std::exchange(node->_parent, nullptr); parent && !parent->_isDoomed) {
            bereaved.push_back(parent);
        }
        node->_children.clear();
    }
    bereaved.erase(std::unique(bereaved.begin(), bereaved.end()), bereaved.end());
    for (Node* parent : bereaved) {
        std::erase_if(parent->_children, [](const Node* child) { return child->_isDoomed; });
    }
    // A loop of its own, so that no hook finds a doomed child in a list not yet mended.
    for (Node* parent : bereaved) {
        NotifyChildrenChanged(*parent);
    }
}

} // namespace Quor
