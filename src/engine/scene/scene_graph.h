#pragma once

#include "engine/scene/component.h"

namespace Quor {

/// The engine's own access to nodes and components: building trees, calling hooks and tearing down.
class SceneGraph {
public:
    enum class Hook { FixedUpdate, Update, LateUpdate };

    /// Building: no hook runs until `Awaken`.
    static Node& NewNode(std::string name, Node* parent);
    static Node& NewTemplateRoot();
    static Component& Attach(Node& node, const ComponentType& type);
    static Node& CopyTree(const Node& original);

    /// Puts a built tree under a parent, or makes it a scene if there is none, and runs its create and enable hooks.
    static void Awaken(Node& root, Node* parent);
    static void Awaken(Component& component);

    static void Reparent(Node& node, Node& parent);
    static void RefreshActivity(Node& node);
    static void RefreshActivity(Component& component);
    static void NotifyChildrenChanged(Node& node);
    static void NotifyPoseChanged(Node& node);
    static void WatchPose(Node& node) { node._isPoseWatched = true; }

    static void RunStarts();
    static void RunHook(Hook hook);
    static void DropFromHook(Component& component, Hook hook);
    static void SendApplicationPause(bool isPaused);

    static void QueueDestroy(Node& node);
    static void QueueDestroy(Component& component);

    /// Switches off what is queued for destruction and adds it, with its subtrees, to the batch.
    static void TakeDoomed(std::vector<Object*>& batch);

    /// Takes the batch out of the tree and the indexes.
    static void UnlinkDoomed();

private:
    static void Call(Component& component, void (Component::*hook)());
    static void Enlist(Component& component);
    static void Delist(Component& component);
    static void LeaveHook(Component& component, int hook, int reason);
    static void FillHoles(int hook);
    static void PropagateActivity(Node& node, std::vector<Component*>& affected);
    static void NotifyParentChanged(Node& node);
    static void DoomTree(Node& node, std::vector<Object*>& batch);
    static void Doom(Component& component, std::vector<Object*>& batch);
};

/// What `FindComponents` and `FindNodesWithTag` search. Templates are not in it.
namespace SceneIndex {

void Add(Component& component);
void AddTag(Node& node);
void RemoveTag(Node& node);
void Remove(const std::vector<Component*>& components);

} // namespace SceneIndex
} // namespace Quor
