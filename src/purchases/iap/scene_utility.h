#pragma once

#include "engine/scene/component.h"

/// The purchase code's helpers for nodes and components. Searches take in inactive nodes too.
namespace Quor::QuorIAP::Utility {

/// The child keeps its local pose.
void SetParent(Ref<Node> parent, Ref<Node> child);

/// Empty without an original. With `isSetLayer` the clone takes its parent's layer throughout.
Ref<Node> Instantiate(Ref<Node> parent, Ref<Node> original, bool isSetLayer = true);
/// The pose is the one under the parent.
Ref<Node> Instantiate(Ref<Node> parent, Ref<Node> original, Vector3 position, Quaternion rotation,
                      bool isSetLayer = true);
template <class T>
Ref<T> Instantiate(Ref<Node> parent, Ref<Node> original, bool isSetLayer = true) {
    const Ref<Node> clone = Instantiate(parent, original, isSetLayer);
    return clone ? clone->GetComponent<T>() : nullptr;
}
Ref<Node> NewSceneObject(Ref<Node> parent);

void SetLayerRecursively(Ref<Node> root, int layer);
void SetActiveWithChildren(Ref<Node> parent, bool isActive);
void SetRendererAndColliderRecursively(Ref<Node> root, bool isVisible);
/// Enables the one at the index, and no other.
void SetEnables(const std::vector<Ref<Component>>& components, int index);

/// Depth first, from the root itself down so many generations; all of them when that is negative.
Ref<Node> SearchSceneObjectInChildren(Ref<Node> root, std::string_view name, int generation);
bool ContainsSceneObjectInChildren(Ref<Node> root, Ref<Node> target);
std::vector<Ref<Node>> GetChildren(Ref<Node> node);
/// Appends the node and all below it, parents first.
void GetChildrenAll(Ref<Node> node, std::vector<Ref<Node>>& list);

template <class T>
Ref<T> SearchComponrntInParent(Ref<Node> node) {
    return node ? node->GetComponentInParent<T>() : nullptr;
}

template <class T>
Ref<T> SearchComponent(Ref<Node> node) {
    return node->GetComponent<T>();
}

template <class T>
std::vector<Ref<T>> SearchComponentsInChildren(Ref<Node> root) {
    return root->GetComponentsInChildren<T>(Inactive::Include);
}

/// The first on a node of this name.
template <class T>
Ref<T> SearchComponentInChildren(Ref<Node> root, std::string_view name) {
    for (const Ref<T>& component : SearchComponentsInChildren<T>(root)) {
        if (component->GetNode()->Name == name) {
            return component;
        }
    }
    return nullptr;
}

template <class T>
Ref<T> GetSetComponent(Ref<Node> node) {
    return node->GetOrAddComponent<T>();
}

template <class T>
void IfNullGetComponent(Ref<T>& component, Ref<Node> node) {
    if (!component) {
        component = node->GetComponent<T>();
    }
}

void IfNullGetSceneObject(Ref<Node>& node, std::string_view name);
/// Fills it with the template at this path, if there is one.
void IfNullGetResource(Ref<Node>& node, std::string_view path);

/// Destroys a node or a component, or with `withSceneObject` the component's node, at the end of the frame.
void DestroyResource(Ref<Object> object, bool withSceneObject);

} // namespace Quor::QuorIAP::Utility
