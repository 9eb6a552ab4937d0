#pragma once

#include "engine/async/routine.h"
#include "engine/scene/fields.h"
#include "engine/scene/node.h"

namespace Quor {

/// Behaviour on a node. An exception in a hook is logged and ends only that call.
class Component : public Object {
public:
    /// A class may redeclare these three. Lower orders are created, started and updated first.
    static constexpr int ExecutionOrder = 0;
    /// A component that is added to the node first, unless it has one.
    using Requires = void;
    /// Whether, in a template, the children of a node with this component get one too.
    static constexpr bool IsPassedToChildren = false;

    Ref<Node> GetNode() const { return _node; }
    const ComponentType& GetType() const { return *_type; }

    bool IsEnabled() const { return _isEnabled; }
    void SetEnabled(bool isEnabled);

    /// True between `OnEnable` and `OnDisable`.
    bool IsActiveAndEnabled() const { return _isLive; }

    /// Removes this component alone, at the end of the frame.
    void DestroyComponent();

    template <class T>
    Ref<T> GetComponent() const {
        return _node->GetComponent<T>();
    }
    template <class T>
    Ref<T> GetComponentInChildren(Inactive inactive = Inactive::Skip) const {
        return _node->GetComponentInChildren<T>(inactive);
    }
    template <class T>
    std::vector<Ref<T>> GetComponentsInChildren(Inactive inactive = Inactive::Skip) const {
        return _node->GetComponentsInChildren<T>(inactive);
    }
    template <class T>
    Ref<T> GetComponentInParent() const {
        return _node->GetComponentInParent<T>();
    }

    /// Runs it to its first wait. It is stopped when the node is deactivated or this component is destroyed.
    RoutineHandle StartRoutine(Routine routine);
    void StopAllRoutines();

    /// What `FIELDS` lists in this class and its bases.
    FieldList Fields();

protected:
    Component();

    /// Inside the call that adds or clones it, active or not, with its fields set. Children come before parents.
    virtual void OnCreate() {}
    virtual void OnEnable() {}
    /// Once, before its first update.
    virtual void Start() {}
    virtual void OnDisable() {}
    virtual void OnApplicationPause(bool isPaused) {}

    /// The node, or one above it, got another parent.
    virtual void OnParentChanged() {}
    /// A child of the node came, went, changed places or was switched on or off.
    virtual void OnChildrenChanged() {}

    /// After `WatchPose`: the layer changed, or the world pose for the first time since it was last read. Only take a
    /// note here.
    virtual void OnPoseChanged() {}
    void WatchPose();

private:
    friend class FieldLink;
    friend class SceneGraph;

    // These defaults take the component off the list, so it costs nothing not to override them.
    virtual void FixedUpdate();
    virtual void Update();
    virtual void LateUpdate();

    static constexpr int HookCount = 3;
    static constexpr int Unlisted = -1;
    static constexpr int NotOverridden = -2;

    Ref<Node> _node;
    const ComponentType* _type = nullptr;
    const FieldLink* _lastFieldLink = nullptr;
    std::vector<RoutineHandle> _routines;
    int _hookSlots[HookCount] = {Unlisted, Unlisted, Unlisted};
    bool _isEnabled = true;
    bool _isCreated = false;
    bool _isStarted = false;
    bool _isLive = false;
    bool _isDoomed = false;
};

namespace Detail {

Ref<Component> CounterpartIn(const Node& copy, const Component& original);

}

/// Clones the component's node and returns the copy's component.
template <class T, class... Placement>
    requires std::is_base_of_v<Component, T>
Ref<T> Clone(Ref<T> original, Placement... placement) {
    return Detail::CounterpartIn(*Clone(original->GetNode(), placement...), *original).template As<T>();
}

} // namespace Quor
