#pragma once

#include "base/enum_names.h"

#include <typeinfo>

// An enumeration gives its members texts and numbers by declaring one function next to itself:
//
//     constexpr EnumAttributes AttributesOf(Layer layer) {
//         return layer == Layer::Ui ? EnumAttributes{.Name = "UI", .Number = 10} : EnumAttributes{};
//     }
//
// The readers below throw `std::invalid_argument` for a member that lacks the attribute.
namespace Quor {

/// What may be attached to a member of an enumeration.
struct EnumAttributes {
    std::optional<std::string_view> String;
    std::optional<std::string_view> Name;
    std::optional<std::string_view> Label;
    std::optional<std::string_view> ResourcesPath;
    std::optional<int> Int;
    std::optional<int> Number;
    std::optional<int> Count;
};

[[noreturn]] void ThrowUndefinedAttribute(std::string_view attribute, const std::type_info& type,
                                          std::string_view member);

template <class Enum, class Value>
Value RequireAttribute(Enum member, std::optional<Value> EnumAttributes::* attribute, std::string_view name) {
    const std::optional<Value> value = AttributesOf(member).*attribute;
    if (!value) {
        ThrowUndefinedAttribute(name, typeid(Enum), EnumName(member));
    }
    return *value;
}

namespace StringAttributeExtensions {

template <class Enum>
std::string_view GetStringValue(Enum member) {
    return RequireAttribute(member, &EnumAttributes::String, "StringAttribute");
}

template <class Enum>
std::string_view GetName(Enum member) {
    return RequireAttribute(member, &EnumAttributes::Name, "NameAttribute");
}

template <class Enum>
std::string_view GetLabel(Enum member) {
    return RequireAttribute(member, &EnumAttributes::Label, "LabelAttribute");
}

template <class Enum>
std::string_view GetResourcesPath(Enum member) {
    return RequireAttribute(member, &EnumAttributes::ResourcesPath, "ResourcesPathAttribute");
}

} // namespace StringAttributeExtensions

namespace IntAttributeExtensions {

template <class Enum>
int GetIntValue(Enum member) {
    return RequireAttribute(member, &EnumAttributes::Int, "IntAttribute");
}

template <class Enum>
int GetNumber(Enum member) {
    return RequireAttribute(member, &EnumAttributes::Number, "NumberAttribute");
}

template <class Enum>
int GetCount(Enum member) {
    return RequireAttribute(member, &EnumAttributes::Count, "CountAttribute");
}

} // namespace IntAttributeExtensions

} // namespace Quor
