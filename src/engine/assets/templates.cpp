/*
 * Builds node trees from expanded templates, keeps one tree for each file and clones it for Spawn.
 * Load returns the kept root or has Markup::Expand produce the elements, from which a Builder
 * first makes the nodes and components and then reads their fields through an ElementReader. The
 * root is listed before its fields are read and taken off the list if that fails. ForgetDownloaded
 * and Reset queue the roots for destruction and clear the markup caches behind them.
 */
#include "engine/assets/templates.h"

#include "base/scope_guard.h"
#include "base/text.h"
#include "engine/assets/element_reader.h"
#include "engine/scene/scene_graph.h"

#include <algorithm>
#include <fmt/core.h>
#include <map>

namespace Quor::Templates {
namespace {

using Markup::Element;

// By the path that Markup::FileOf gives, so each lookup must go through it.
std::map<std::string, Ref<Node>> loaded;

/// A position, which on an interface node may leave out z.
struct WrittenPosition {
    Vector3 Value;

    friend bool ParseField(std::string_view text, WrittenPosition& position) {
        // "10 20" fails as three numbers and is then read as "10 20 0".
        return Quor::ParseField(text, position.Value) || Quor::ParseField(std::string(text) + " 0", position.Value);
    }
};

/// Makes a template's tree in two passes, so that a field can refer to a node that is written after it.
class Builder {
public:
    void Build(Node& root, const Element& element) {
        AddNode(root, element);
        for (const Built& built : _built) {
            ReadFields(built);
        }
    }

private:
    struct NamedComponent {
        std::string Name;
        Component* Instance;
    };

    struct Built {
        Node* Target;
        // Points into the tree given to Build, which must outlive the Builder's second pass.
        const Element* Source;
        std::vector<NamedComponent> Named; ///< In the order they get bare attributes.
    };

    void AddNode(Node& node, const Element& element) {
        if (const Markup::Attribute* name = element.Find("name")) {
            node.Name = name->Value;
        }
        // Comes before the written components, so that AddMostDerived finds an inherited one and
        // returns it instead of adding another.
        AddInheritedComponents(node);
        _built.push_back({&node, &element, AddWrittenComponents(node, element)});
        for (const Element& child : element.Children) {
            // Other children are values of fields, which the ElementReader takes in the second
            // pass.
            if (child.IsNode()) {
                AddNode(SceneGraph::NewNode(child.Tag, &node), child);
            }
        }
    }

    // The parent has all its components by now, because AddNode finishes them before it goes on to
    // the children.
    static void AddInheritedComponents(Node& node) {
        if (const Ref<Node> parent = node.Parent()) {
            for (const Component* component : parent->Components()) {
                if (component->GetType().IsPassedToChildren) {
                    node.AddComponent(component->GetType());
                }
            }
        }
    }

    static std::vector<NamedComponent> AddWrittenComponents(Node& node, const Element& element) {
        std::vector<std::string> names = Split(element.ValueOf("component"), ' ', EmptyPieces::Remove);
        // The tag is itself the name of a component and comes first, so it is the first to get
        // bare attributes. Node and Scene add none.
        if (element.Tag != "Node" && element.Tag != "Scene") {
            names.insert(names.begin(), element.Tag);
        }
        std::vector<NamedComponent> named;
        // All names are checked before the first component is added, because AddMostDerived looks
        // each of them up and uses the result without a test.
        for (const std::string& name : names) {
            const ComponentType* type = ComponentType::Find(name);
            if (!type) {
                element.Where.Fail(fmt::format("unknown component \"{}\"", name));
            }
            named.push_back({name, nullptr});
        }
        for (NamedComponent& entry : named) {
            entry.Instance = &AddMostDerived(node, *ComponentType::Find(entry.Name), names);
        }
        return named;
    }

    /// A class that is named together with one derived from it gives way, so a kit's component can be specialised.
    static Component& AddMostDerived(Node& node, const ComponentType& type, const std::vector<std::string>& names) {
        // Several names can end at one instance, for example when an earlier name has already
        // added the derived class.
        if (Component* present = node.FindOwn(type.Test)) {
            return *present;
        }
        // The choice moves on with each match. If Middle derives from Base and Last from Middle,
        // the names "Base Middle Last" make a Last for Base.
        const ComponentType* chosen = &type;
        for (const std::string& name : names) {
            if (const ComponentType& other = *ComponentType::Find(name); other.DerivesFrom(*chosen)) {
                chosen = &other;
            }
        }
        return *node.AddComponent(*chosen);
    }

    static void ReadFields(const Built& built) {
        Node& node = *built.Target;
        ElementReader reader(*built.Source, &node);
        ReadNodeAttributes(node, reader);

        // The written names come first, then every component under its type's name, which brings
        // in those that were inherited. `done` lets each be read once, under the first name it has
        // here.
        std::vector<NamedComponent> components = built.Named;
        for (Component* component : node.Components()) {
            components.push_back({ReadableTypeName(typeid(*component).name()), component});
        }
        std::set<Component*> done;
        for (const auto& [name, component] : components) {
            if (!done.insert(component).second) {
                continue;
            }
            bool isEnabled = true;
            // A bare `enabled` goes to the first component in this order; the others stay enabled
            // unless theirs is written.
            ReadAttribute(reader.Claim("enabled", name), isEnabled);
            component->SetEnabled(isEnabled);
            reader.Read(component->Fields(), name, component);
        }
        // Only after the last component is it certain that nobody wants an attribute.
        reader.CheckAllUsed();
    }

    static void ReadNodeAttributes(Node& node, ElementReader& reader) {
        // AddNode has already applied these two. They are claimed so that CheckAllUsed accepts
        // them.
        reader.Claim("name");
        reader.Claim("component");

        WrittenPosition position;
        Quaternion rotation;
        Vector3 scale = Vector3::One;
        bool isActive = true;
        std::string tag;
        ReadAttribute(reader.Claim("position"), position);
        ReadAttribute(reader.Claim("rotation"), rotation);
        ReadAttribute(reader.Claim("scale"), scale);
        ReadAttribute(reader.Claim("active"), isActive);
        ReadAttribute(reader.Claim("tag"), tag);
        node.SetLocalPosition(position.Value);
        node.SetLocalRotation(rotation);
        node.SetLocalScale(scale);
        node.SetActive(isActive);
        node.SetTag(tag);

        if (const Markup::Attribute* layer = reader.Claim("layer")) {
            int index = 0;
            // A layer is given by number or by name; text that does not read as a number is looked
            // up as a name.
            node.SetLayer(ParseField(layer->Value, index) ? index : Layers::Index(layer->Value));
        } else if (node.Parent()) {
            // Nodes are read in the order they were added, parents first, so the parent's layer is
            // already final.
            node.SetLayer(node.Parent()->Layer());
        }
    }

    template <class T>
    static void ReadAttribute(const Markup::Attribute* attribute, T& value) {
        // A missing attribute leaves `value` at the default that the caller set.
        if (attribute && !ParseField(attribute->Value, value)) {
            attribute->Where.Fail(fmt::format("{}: cannot read \"{}\"", attribute->Name, attribute->Value));
        }
    }

    std::vector<Built> _built;
};

// Without a slash, rfind gives npos, and npos + 1 is 0. So "ui/shop.xml" and "shop.xml" both give
// "shop".
std::string StemOf(const std::string& file) {
    const auto start = file.rfind('/') + 1;
    return file.substr(start, file.rfind('.') - start);
}

/// The mistake may lie in a file that the template is made of.
std::string WithUser(std::string_view cause, const std::string& file) {
    return Contains(cause, file) ? std::string(cause) : fmt::format("{} (as part of {})", cause, file);
}

Ref<Node> Read(const std::string& file) {
    const Element element = Markup::Expand(file);

    // Listed before its fields are read, so that templates may refer to one another in a circle.
    Node& root = SceneGraph::NewTemplateRoot();
    root.Name = StemOf(file);
    loaded[file] = &root;
    // Without this, a failed Build would leave a half-built root in the list, and the next Load
    // would return it.
    ScopeGuard discard([&] {
        loaded.erase(file);
        SceneGraph::QueueDestroy(root);
    });
    Builder().Build(root, element);
    discard.Dismiss();
    return &root;
}

} // namespace

bool IsShipped(std::string_view path) {
    return Content::IsShipped(Markup::FileOf(path));
}

Ref<Node> Load(std::string_view path) {
    const std::string file = Markup::FileOf(path);
    if (const auto found = loaded.find(file); found != loaded.end()) {
        return found->second;
    }
    // LocatedError derives from ContentError, so it is caught first and thrown again as its own
    // type.
    try {
        return Read(file);
    } catch (const Markup::LocatedError& error) {
        throw Markup::LocatedError(WithUser(error.what(), file));
    } catch (const ContentError& error) {
        throw ContentError(WithUser(error.what(), file));
    }
}

void ThrowMissingComponent(std::string_view path, const std::type_info& type) {
    throw ContentError(fmt::format("{}: the root has no {}", Markup::FileOf(path), ReadableTypeName(type.name())));
}

Ref<Node> Spawn(std::string_view path, Ref<Node> parent) {
    return Clone(Load(path), parent);
}

std::string ThemeText(std::string_view name) {
    const std::string* value = Markup::FindThemeValue(name);
    if (!value) {
        throw ContentError(fmt::format("the theme has no value \"{}\"", name));
    }
    return *value;
}

void ForgetDownloaded() {
    std::erase_if(loaded, [](const auto& entry) {
        const auto& [file, root] = entry;
        const bool isDownloaded = !Content::IsShipped(file);
        if (isDownloaded) {
            SceneGraph::QueueDestroy(*root);
        }
        return isDownloaded;
    });
    // The parsed text goes too, or the next Load would build from the old one.
    Markup::ForgetDownloaded();
}

void Reset() {
    // The list is emptied first, so no root queued for destruction can be found in it.
    for (const auto& [file, root] : std::exchange(loaded, {})) {
        SceneGraph::QueueDestroy(*root);
    }
    Markup::Reset();
}

} // namespace Quor::Templates
