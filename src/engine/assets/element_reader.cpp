/*
 * Fills the fields of objects and records from one markup element. Read goes through the fields,
 * finds the attribute and child elements meant for each, and keeps them as the current field's
 * state while the field's own reader calls back for text, items, nested records or bindings.
 * Whatever has been claimed goes into one set shared by all calls of Read, so CheckAllUsed may
 * come only after the last owner has been read, and then reports what nobody wanted.
 */
#include "engine/assets/element_reader.h"

#include "engine/assets/templates.h"

#include <fmt/core.h>

namespace Quor {
namespace {

/// Shallowest first, and in document order among those of one depth.
std::vector<Node*> Descendants(const Node& root) {
    std::vector<Node*> nodes = root.Children();
    // The list grows while it is walked, which gives the order by depth. It goes by index because
    // an insertion may move the vector's contents.
    for (std::size_t i = 0; i < nodes.size(); ++i) {
        const auto& children = nodes[i]->Children();
        nodes.insert(nodes.end(), children.begin(), children.end());
    }
    return nodes;
}

void CollectInDocumentOrder(const Node& root, std::vector<Node*>& nodes) {
    for (Node* child : root.Children()) {
        nodes.push_back(child);
        CollectInDocumentOrder(*child, nodes);
    }
}

// For a field "items", a candidate "item" will do, and for "itemList" as well.
bool IsNameOrItsSingular(std::string_view candidate, std::string_view name) {
    return IsSameName(candidate, name) || IsSameName(std::string(candidate) + "s", name) ||
           IsSameName(std::string(candidate) + "List", name);
}

} // namespace

// An attribute written for this owner beats a bare one: for the field "speed" of "Door",
// "Door.speed" is taken before "speed", which then stays free for another owner. "Mover.speed" is
// left for its own. A bare attribute goes to the first owner that asks.
const Markup::Attribute* ElementReader::Claim(std::string_view name, std::string_view owner) {
    const Markup::Attribute* bare = nullptr;
    for (const Markup::Attribute& attribute : _element.Attributes) {
        const std::string_view written = attribute.Name;
        const auto dot = written.find('.');
        // Without a dot, npos + 1 wraps round to 0 and the whole name is compared.
        if (_used.contains(&attribute) || !IsSameName(written.substr(dot + 1), name)) {
            continue;
        }
        if (dot == std::string_view::npos) {
            bare = &attribute;
        } else if (written.substr(0, dot) == owner) {
            _used.insert(&attribute);
            return &attribute;
        }
    }
    // This may be null, which marks no attribute as used.
    _used.insert(bare);
    return bare;
}

void ElementReader::Read(const FieldList& fields, std::string_view owner, const Object* self) {
    _owner = owner;
    _self = self;
    for (const Field& field : fields) {
        _name = field.Name;
        _attribute = Claim(_name, owner);
        _values.clear();
        for (const Markup::Element& child : _element.Children) {
            // The insertion comes last, so only a matching child is marked, and a child already
            // taken by one field is not given to another.
            if (!child.IsNode() && IsNameOrItsSingular(child.Tag, _name) && _used.insert(&child).second) {
                _values.push_back(&child);
            }
        }
        try {
            field.Read(field.Address, *this);
        } catch (const Markup::LocatedError&) {
            // It already says where the fault lies; other errors get the field's name and place
            // below.
            throw;
        } catch (const std::exception& error) {
            PlaceOfField().Fail(fmt::format("{} of {}: {}", _name, owner, error.what()));
        }
    }
}

/// A record that the field names, and that was read but does not fit together, is to blame itself.
Markup::Place ElementReader::PlaceOfField() const {
    if (!_attribute) {
        return _element.Where;
    }
    const std::string& file = _attribute->Value;
    return file.ends_with(".xml") && Content::Exists(file) ? Markup::Place{file, 1} : _attribute->Where;
}

void ElementReader::CheckAllUsed() const {
    for (const Markup::Attribute& attribute : _element.Attributes) {
        if (!_used.contains(&attribute)) {
            attribute.Where.Fail(fmt::format("unknown attribute \"{}\" on {}", attribute.Name, _element.Tag));
        }
    }
    for (const Markup::Element& child : _element.Children) {
        // Child nodes are not values of fields, so they are left out of the check.
        if (!child.IsNode() && !_used.contains(&child)) {
            child.Where.Fail(fmt::format("unknown element \"{}\" in {}", child.Tag, _element.Tag));
        }
    }
}

std::optional<std::string_view> ElementReader::Text() {
    return _attribute ? std::optional<std::string_view>(_attribute->Value) : std::nullopt;
}

// "a b, c" gives "a", "b" and "c" when split at spaces, and otherwise "a b" and "c". Empty items
// are dropped. The views point into the attribute's text and live no longer than it does.
std::vector<std::string_view> ElementReader::Items(bool splitAtSpaces) {
    const std::string_view text = Text().value_or("");
    std::vector<std::string_view> items;
    for (auto start = text.find_first_not_of(" ,;"); start != std::string_view::npos;) {
        // For the last item this is npos: substr then stops at the end of the text, and the search
        // for a next start finds nothing.
        const auto end = text.find_first_of(splitAtSpaces ? " ,;" : ",;", start);
        const std::string_view item = text.substr(start, end - start);
        items.push_back(item.substr(0, item.find_last_not_of(' ') + 1));
        start = text.find_first_not_of(" ,;", end);
    }
    return items;
}

void ElementReader::ReadElement(int index, const FieldList& fields) {
    const Markup::Element& value = *_values.at(index);
    // The nested element has a reader and a used set of its own, so it must be checked here. It
    // keeps the node, from which its bindings are looked up.
    ElementReader reader(value, _node);
    reader.Read(fields, value.Tag, nullptr);
    reader.CheckAllUsed();
}

// A written attribute decides alone, and an empty one leaves even a required field unbound.
// Otherwise the field's name is searched for in and below the node, then the node's own components
// are tried whatever its name, and last, for required fields only, the surroundings.
Object* ElementReader::Bind(TypeTest test, bool isRequired) {
    if (_attribute) {
        return _attribute->Value.empty() ? nullptr : Resolve(_attribute->Value, test);
    }
    Object* found = Search(_name, test, false);
    // Where the node itself would pass the test, this step is left out, or any unmatched field for
    // a node would be bound to its own.
    if (!found && _node && !test(_node)) {
        found = Match(*_node, test);
    }
    if (!found && isRequired && !(found = Search(_name, test, true))) {
        Fail("is not bound: no node of that name has the component");
    }
    return found;
}

// Written paths keep their order, and one that names nothing throws. Without an attribute, the
// nodes below are gathered in document order, so "rows" takes each "row" that matches; finding
// none gives an empty list.
std::vector<Object*> ElementReader::BindAll(TypeTest test) {
    std::vector<Object*> found;
    if (_attribute) {
        for (const std::string_view path : Items(true)) {
            found.push_back(Resolve(path, test));
        }
    } else if (_node) {
        std::vector<Node*> nodes;
        CollectInDocumentOrder(*_node, nodes);
        for (Node* node : nodes) {
            if (Object* match = IsNameOrItsSingular(node->Name, _name) ? Match(*node, test) : nullptr) {
                found.push_back(match);
            }
        }
    }
    return found;
}

void ElementReader::Fail(std::string_view cause) {
    throw ContentError(std::string(cause));
}

Object* ElementReader::Match(Node& node, TypeTest test) const {
    if (test(&node)) {
        return &node;
    }
    for (Component* component : node.Components()) {
        // A component that looks for its own type must not find itself.
        if (component != _self && test(component)) {
            return component;
        }
    }
    return nullptr;
}

/// Looks below the node, and then, if allowed, below each of its ancestors in turn.
Object* ElementReader::Search(std::string_view name, TypeTest test, bool mayLookOutside) const {
    for (Node* scope = _node; scope; scope = mayLookOutside ? scope->Parent().Get() : nullptr) {
        std::vector<Node*> candidates = Descendants(*scope);
        // The scope comes last, so a node of the same name below it is preferred. A nearer scope
        // is searched in full before its parent's.
        candidates.push_back(scope);
        for (Node* node : candidates) {
            if (Object* match = IsSameName(node->Name, name) ? Match(*node, test) : nullptr) {
                return match;
            }
        }
    }
    return nullptr;
}

/// "/ui/row" is another template, "." the node itself, ".." its parent, and "list/title" a name below a name.
Object* ElementReader::Resolve(std::string_view path, TypeTest test) {
    const Markup::Reading reading(_element.Where);
    const auto slash = path.rfind('/');
    Object* found = nullptr;
    // Tested first, because a template's path contains slashes that would otherwise be taken for
    // names below names.
    if (path.starts_with('/')) {
        found = Match(*Templates::Load(path), test);
    } else if (_node && (path == "." || path == "..")) {
        Node* node = path == "." ? _node : _node->Parent().Get();
        found = node ? Match(*node, test) : nullptr;
    } else if (slash != std::string_view::npos) {
        // "list/title" first resolves "list", which may lie outside the node, and then looks for
        // "title" only in and below it. Longer paths recurse from the right, so "../list/title"
        // begins with "..". A part that is not found throws, so the scope is not null.
        auto* scope = static_cast<Node*>(Resolve(path.substr(0, slash), IsA<Node>));
        found = ElementReader(_element, scope).Search(path.substr(slash + 1), test, false);
    } else {
        found = Search(path, test, true);
    }
    if (!found) {
        Fail(fmt::format("\"{}\" names no node with the component", path));
    }
    return found;
}

// There is no node to search from, so a binding in such a file can only name a template by a path
// that starts with a slash.
void ReadRecordFile(std::string_view path, const FieldList& fields) {
    const Markup::Element root = Markup::Expand(Markup::FileOf(path));
    ElementReader reader(root, nullptr);
    reader.Read(fields, root.Tag, nullptr);
    reader.CheckAllUsed();
}

} // namespace Quor
