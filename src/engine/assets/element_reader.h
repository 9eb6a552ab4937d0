#pragma once

#include "engine/assets/markup.h"
#include "engine/scene/fields.h"

#include <set>

namespace Quor {

class Node;

/// Gives the fields of one node's components, or of one record, what an element says about them.
class ElementReader final : private FieldSource {
public:
    /// References are bound from `node`, which a record in a file of its own does not have.
    ElementReader(const Markup::Element& element, Node* node)
        : _reading(element.Where), _element(element), _node(node) {}

    /// The attribute, which then counts as used. "Image.color" is for the owner "Image" alone; a bare name goes to
    /// the first that asks.
    const Markup::Attribute* Claim(std::string_view name, std::string_view owner = {});

    void Read(const FieldList& fields, std::string_view owner, const Object* self);

    /// Fails on an attribute or a value element that no field took.
    void CheckAllUsed() const;

private:
    std::optional<std::string_view> Text() override;
    std::vector<std::string_view> Items(bool splitAtSpaces) override;
    int ElementCount() override { return static_cast<int>(_values.size()); }
    void ReadElement(int index, const FieldList& fields) override;
    Object* Bind(TypeTest test, bool isRequired) override;
    std::vector<Object*> BindAll(TypeTest test) override;
    [[noreturn]] void Fail(std::string_view cause) override;

    Markup::Place PlaceOfField() const;
    Object* Match(Node& node, TypeTest test) const;
    Object* Search(std::string_view name, TypeTest test, bool mayLookOutside) const;
    Object* Resolve(std::string_view path, TypeTest test);

    const Markup::Reading _reading; ///< A field may name another template, which names a third.
    const Markup::Element& _element;
    Node* _node;
    std::set<const void*> _used;

    // The field being read.
    std::string_view _name;
    std::string_view _owner;
    const Object* _self = nullptr;
    const Markup::Attribute* _attribute = nullptr;
    std::vector<const Markup::Element*> _values;
};

} // namespace Quor
