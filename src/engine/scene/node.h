#pragma once

#include "engine/math/quaternion.h"
#include "engine/math/vector.h"
#include "engine/scene/component_type.h"
#include "engine/scene/object.h"

#include <string>
#include <string_view>

namespace Quor {

class Component;

/// Which pose stays as it is when a node gets another parent.
enum class Keep { WorldPose, LocalPose };

enum class Inactive { Skip, Include };

/// An object of a scene: a name, a pose, children and components. Space is left-handed with y up.
class Node final : public Object {
public:
    /// Without a parent it goes to the top of the active scene.
    static Ref<Node> Create(std::string name = {}, Ref<Node> parent = nullptr);

    /// Takes effect, with the whole subtree, at the end of the frame.
    void Destroy();
    void DestroyAfter(double seconds);
    void DestroyChildren();
    bool IsDestroyPending() const { return _isDestroyPending; }

    /// Moves the node to the top of the scene that is never unloaded.
    void KeepAcrossScenes();

    std::string Name;

    int Layer() const { return _layer; }
    void SetLayer(int layer);

    const std::string& Tag() const { return _tag; }
    void SetTag(std::string tag);
    void SetLayerRecursively(int layer);

    /// The names from the scene down to this node, joined by slashes.
    std::string Path() const;

    bool IsActiveSelf() const { return _isActiveSelf; }
    bool IsActiveInHierarchy() const { return _isActiveInHierarchy; }
    void SetActive(bool isActive);

    /// Part of a loaded template: in no scene and never active, there only to be cloned.
    bool IsTemplate() const { return _isTemplate; }

    /// A scene is the root of its nodes, so only a scene or a template has no parent.
    Ref<Node> Parent() const { return _parent; }
    Ref<Node> Scene() const;

    /// Set on a scene that will be unloaded soon: nobody is left to see the outcome of what its objects still do.
    bool IsBeingLeft = false;

    /// Without a parent it goes to the top of its scene.
    void SetParent(Ref<Node> parent, Keep keep = Keep::WorldPose);

    /// True for the node itself too.
    bool IsInside(const Node& ancestor) const;

    /// Copy the list before changing the tree while walking it.
    const std::vector<Node*>& Children() const { return _children; }
    int ChildCount() const { return static_cast<int>(_children.size()); }
    Ref<Node> Child(int index) const { return _children.at(index); }

    /// By a path of child names such as "Body/Head", active or not.
    Ref<Node> FindChild(std::string_view path) const;

    /// The shallowest of that name, active or not.
    Ref<Node> FindDescendant(std::string_view name) const;

    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    void SetAsFirstSibling() { SetSiblingIndex(0); }
    void SetAsLastSibling();

    const Vector3& LocalPosition() const { return _local.Position; }
    const Quaternion& LocalRotation() const { return _local.Rotation; }
    const Vector3& LocalScale() const { return _local.Scale; }
    void SetLocalPosition(Vector3 position);
    void SetLocalRotation(Quaternion rotation);
    void SetLocalScale(Vector3 scale);

    Vector3 Position() const { return World().Position; }
    Quaternion Rotation() const { return World().Rotation; }
    /// The product of the scales from the scene down, axis by axis.
    Vector3 WorldScale() const { return World().Scale; }
    void SetPosition(Vector3 position);
    void SetRotation(Quaternion rotation);

    Vector3 Forward() const { return Rotation() * Vector3::Forward; }
    Vector3 Right() const { return Rotation() * Vector3::Right; }
    Vector3 Up() const { return Rotation() * Vector3::Up; }
    void LookAt(Vector3 point);

    Vector3 TransformPoint(Vector3 local) const;
    Vector3 InverseTransformPoint(Vector3 world) const;

    /// Its create hook runs inside this call.
    template <class T>
    Ref<T> AddComponent() {
        return static_cast<T*>(AddComponent(ComponentType::Of<T>()));
    }
    Component* AddComponent(const ComponentType& type);

    const std::vector<Component*>& Components() const { return _components; }

    /// `T` is a component class, one of its bases or an interface. Empty when there is none.
    template <class T>
    Ref<T> GetComponent() const {
        return Cast<T>(FindOwn(IsA<T>));
    }

    template <class T>
    Ref<T> GetOrAddComponent() {
        const Ref<T> found = GetComponent<T>();
        return found ? found : AddComponent<T>();
    }

    /// These three look at the node itself first.
    template <class T>
    Ref<T> GetComponentInChildren(Inactive inactive = Inactive::Skip) const {
        return Cast<T>(FindBelow(IsA<T>, inactive, nullptr));
    }

    template <class T>
    Ref<T> GetComponentInParent() const {
        return Cast<T>(FindAbove(IsA<T>));
    }

    template <class T>
    std::vector<Ref<T>> GetComponentsInChildren(Inactive inactive = Inactive::Skip) const {
        std::vector<Component*> found;
        FindBelow(IsA<T>, inactive, &found);
        return CastAll<T>(found);
    }

    template <class T>
    std::vector<Ref<T>> GetComponents() const {
        return CastAll<T>(_components);
    }

    Component* FindOwn(TypeTest test) const;

private:
    friend class SceneGraph;

    struct Pose {
        Vector3 Position;
        Quaternion Rotation;
        Vector3 Scale = Vector3::One;
    };

    Node();

    const Pose& World() const {
        if (_isWorldStale) {
            UpdateWorld();
        }
        return _world;
    }
    void UpdateWorld() const;
    void InvalidateWorld();

    /// Collects every match into `all` if that is given, and otherwise returns the first.
    Component* FindBelow(TypeTest test, Inactive inactive, std::vector<Component*>* all) const;
    Component* FindAbove(TypeTest test) const;

    Pose _local;
    mutable Pose _world;
    mutable bool _isWorldStale = true;
    /// Whether a child has taken its world pose from this one since that was last out of date.
    mutable bool _isWorldUsedBelow = false;
    bool _isPoseWatched = false;
    bool _isActiveSelf = true;
    bool _isActiveInHierarchy = false;
    bool _isTemplate = false;
    bool _isDestroyPending = false;
    bool _isDoomed = false;
    int _layer = 0;
    Node* _parent = nullptr;
    std::vector<Node*> _children;
    std::vector<Component*> _components;
    std::string _tag;
};

/// Copies a template or a live subtree: listed fields are copied, references into it are remapped, and everything
/// else is fresh. Without a parent the copy goes to the top of the active scene. It keeps the local pose.
Ref<Node> Clone(Ref<Node> original, Ref<Node> parent = nullptr);

/// The copy has this world pose before any of its hooks run.
Ref<Node> Clone(Ref<Node> original, Vector3 position, Quaternion rotation, Ref<Node> parent = nullptr);

/// The 32 layers that cameras and collision tell apart. Layer 0 is "Default".
namespace Layers {

/// A name gets the lowest free layer when it is first used.
int Index(std::string_view name);
unsigned Mask(std::initializer_list<std::string_view> names);

} // namespace Layers
} // namespace Quor
