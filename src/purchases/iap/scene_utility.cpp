/*
 * Clones, creates, searches, switches and destroys scene nodes for the purchase code. The
 * functions keep no state of their own: each acts on the nodes it is handed, and those that reach
 * deeper either recurse through the children or leave the descent to the engine. Where the code
 * has no null check, the node handed in must exist.
 */
#include "purchases/iap/scene_utility.h"

#include "engine/assets/templates.h"
#include "engine/physics/collider.h"
#include "engine/render/world/renderer.h"
#include "engine/scene/lookup.h"

namespace Quor::QuorIAP {
namespace {

template <class T>
void EnableAll(Ref<Node> root, bool isEnabled) {
    for (const Ref<T>& component : Utility::SearchComponentsInChildren<T>(root)) {
        component->SetEnabled(isEnabled);
    }
}

} // namespace

void Utility::SetParent(Ref<Node> parent, Ref<Node> child) {
    child->SetParent(parent, Keep::LocalPose);
}

Ref<Node> Utility::Instantiate(Ref<Node> parent, Ref<Node> original, bool isSetLayer) {
    const Ref<Node> clone = original ? Clone(original, parent) : nullptr;
    // Without a parent there is no layer to take over, so the clone keeps its own.
    if (clone && parent && isSetLayer) {
        clone->SetLayerRecursively(parent->Layer());
    }
    return clone;
}

Ref<Node> Utility::Instantiate(Ref<Node> parent, Ref<Node> original, Vector3 position, Quaternion rotation,
                               bool isSetLayer) {
    const Ref<Node> clone = Instantiate(parent, original, isSetLayer);
    if (clone) {
        clone->SetLocalPosition(position);
        clone->SetLocalRotation(rotation);
    }
    return clone;
}

Ref<Node> Utility::NewSceneObject(Ref<Node> parent) {
    const Ref<Node> node = Node::Create({}, parent);
    if (parent) {
        // A new node has no children yet, so setting its own layer is enough.
        node->SetLayer(parent->Layer());
    }
    return node;
}

void Utility::SetLayerRecursively(Ref<Node> root, int layer) {
    root->SetLayerRecursively(layer);
}

// Sets the flag of every node below as well, so a child that had been switched off by itself comes
// on again with its parent.
void Utility::SetActiveWithChildren(Ref<Node> parent, bool isActive) {
    parent->SetActive(isActive);
    for (const Ref<Node>& child : GetChildren(parent)) {
        SetActiveWithChildren(child, isActive);
    }
}

// The nodes stay active; only these two kinds of component are switched.
void Utility::SetRendererAndColliderRecursively(Ref<Node> root, bool isVisible) {
    EnableAll<Renderer>(root, isVisible);
    EnableAll<Collider>(root, isVisible);
}

// Null entries are skipped. An index outside the list, such as -1 or 3 for three components,
// leaves them all disabled.
void Utility::SetEnables(const std::vector<Ref<Component>>& components, int index) {
    for (const Ref<Component>& component : components) {
        if (component) {
            component->SetEnabled(false);
        }
    }
    if (index >= 0 && index < std::ssize(components) && components[index]) {
        components[index]->SetEnabled(true);
    }
}

// Generation 0 tests the root alone, 1 its children too. A negative number only moves further from
// 0, so it never stops the descent. A match deep below the first child wins over a later child of
// the root.
Ref<Node> Utility::SearchSceneObjectInChildren(Ref<Node> root, std::string_view name, int generation) {
    if (root->Name == name) {
        return root;
    }
    if (generation != 0) {
        for (Node* child : root->Children()) {
            if (const Ref<Node> found = SearchSceneObjectInChildren(child, name, generation - 1)) {
                return found;
            }
        }
    }
    return nullptr;
}

bool Utility::ContainsSceneObjectInChildren(Ref<Node> root, Ref<Node> target) {
    return root && target && target->IsInside(*root);
}

// Returns a copy, so a caller can keep looping over it while the node's own child list changes.
std::vector<Ref<Node>> Utility::GetChildren(Ref<Node> node) {
    return {node->Children().begin(), node->Children().end()};
}

void Utility::GetChildrenAll(Ref<Node> node, std::vector<Ref<Node>>& list) {
    list.push_back(node);
    for (Node* child : node->Children()) {
        GetChildrenAll(child, list);
    }
}

void Utility::IfNullGetSceneObject(Ref<Node>& node, std::string_view name) {
    if (!node) {
        node = FindNode(name);
    }
}

void Utility::IfNullGetResource(Ref<Node>& node, std::string_view path) {
    // Checked before loading, so a path without a template leaves the node null.
    if (!node && Templates::IsShipped(path)) {
        node = Templates::Load(path);
    }
}

void Utility::DestroyResource(Ref<Object> object, bool withSceneObject) {
    const Ref<Component> component = object.As<Component>();
    // An object that is neither a component nor a node falls through both branches and is left
    // alone.
    if (component && !withSceneObject) {
        component->DestroyComponent();
    } else if (const Ref<Node> node = component ? component->GetNode() : object.As<Node>()) {
        node->Destroy();
    }
}

} // namespace Quor::QuorIAP
