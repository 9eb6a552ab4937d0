#pragma once

#include "base/enum_names.h"
#include "base/record.h"
#include "base/shared.h"
#include "engine/assets/resources.h"
#include "engine/scene/component_type.h"

#include <optional>
#include <string>
#include <utility>

/// Lists the members of a component that a template may set and a clone copies. Those of its bases are included
/// without being named. `_yesButton` and `YesButton` are both "yesButton" in a template.
#define FIELDS(...)                                                                                                    \
    friend class ::Quor::FieldLink;                                                                                    \
    template <class List>                                                                                              \
    void ListOwnFields(List& list) {                                                                                   \
        list.Add(#__VA_ARGS__, __VA_ARGS__);                                                                           \
    }                                                                                                                  \
    ::Quor::FieldLink _fieldLink{this};

namespace Quor {

struct Color;
struct Quaternion;
struct Rect;
struct Vector2;
struct Vector2Int;
struct Vector3;

/// How a value is written in a template. Overload it beside a type to make that type usable as a field.
bool ParseField(std::string_view text, bool& value);
bool ParseField(std::string_view text, int& value);
bool ParseField(std::string_view text, long& value);
bool ParseField(std::string_view text, unsigned& value);
bool ParseField(std::string_view text, float& value);
bool ParseField(std::string_view text, double& value);
bool ParseField(std::string_view text, std::string& value);
/// "x y", or one number for every axis.
bool ParseField(std::string_view text, Vector2& value);
bool ParseField(std::string_view text, Vector2Int& value);
bool ParseField(std::string_view text, Vector3& value);
/// Three angles in degrees.
bool ParseField(std::string_view text, Quaternion& value);
bool ParseField(std::string_view text, Color& value);
bool ParseField(std::string_view text, Rect& value);

template <class E>
    requires std::is_enum_v<E>
bool ParseField(std::string_view text, E& value) {
    int number = 0;
    const std::optional<E> parsed = ParseField(text, number) ? static_cast<E>(number) : ParseEnum<E>(text);
    value = parsed.value_or(value);
    return parsed.has_value();
}

/// Numbers apart by spaces or commas. Empty when any is malformed.
std::vector<float> ParseNumbers(std::string_view text);

class FieldSource;

/// Maps the objects of a subtree to those of its copy, and any other object to itself.
class CloneMap {
public:
    virtual Object* CopyOf(Object* original) const = 0;

protected:
    ~CloneMap() = default;
};

/// One member of a component or record, with what reads and copies its type.
struct Field {
    std::string_view Name;
    void* Address;
    void (*Read)(void* address, FieldSource& source);
    void (*Copy)(void* to, const void* from, const CloneMap& map);
};

class FieldList : public std::vector<Field> {
public:
    template <class... Members>
    void Add(std::string_view names, Members&... members);

    template <Record R>
    static FieldList Of(R& record) {
        FieldList list;
        record.WithFields([&](auto&... members) { list.Add(R::RecordFieldNames, members...); });
        return list;
    }

    void CopyFrom(const FieldList& originals, const CloneMap& map) const;
};

/// What a template says about one field. Failures throw with the file and line.
class FieldSource {
public:
    /// The attribute named after the field.
    virtual std::optional<std::string_view> Text() = 0;

    /// The attribute split at commas and semicolons, and at spaces too if asked.
    virtual std::vector<std::string_view> Items(bool splitAtSpaces) = 0;

    /// The child elements named after the field, in the singular or as it stands.
    virtual int ElementCount() = 0;
    virtual void ReadElement(int index, const FieldList& fields) = 0;

    virtual Object* Bind(TypeTest test, bool isRequired) = 0;
    virtual std::vector<Object*> BindAll(TypeTest test) = 0;

    [[noreturn]] virtual void Fail(std::string_view cause) = 0;

protected:
    ~FieldSource() = default;
};

/// Fills a record's fields from the root element of an XML file of the content.
void ReadRecordFile(std::string_view path, const FieldList& fields);

/// A record read from a file, once. A record may have an `OnLoaded()` to check or prepare itself.
template <Record R>
Shared<R> LoadRecord(std::string_view path) {
    return Resources::Load<R>(path, [](const std::string& file) {
        auto record = MakeShared<R>();
        ReadRecordFile(file, FieldList::Of(*record));
        if constexpr (requires { record->OnLoaded(); }) {
            record->OnLoaded();
        }
        return record;
    });
}

namespace Detail {

template <class T, template <class...> class Template>
constexpr bool IsInstanceOf = false;
template <template <class...> class Template, class... Arguments>
constexpr bool IsInstanceOf<Template<Arguments...>, Template> = true;

template <class T>
concept RefField = IsInstanceOf<T, Ref> || IsInstanceOf<T, OptionalRef>;

template <class T>
concept TextField = requires(std::string_view text, T& value) { ParseField(text, value); };

/// A record that is written as a child element, not as an attribute.
template <class T>
concept ElementField = Record<T> && !TextField<T>;

template <class T>
void ReadText(T& value, std::string_view text, FieldSource& source) {
    if constexpr (TextField<T>) {
        if (!ParseField(text, value)) {
            source.Fail("cannot read \"" + std::string(text) + "\"");
        }
    } else if constexpr (IsInstanceOf<T, std::optional>) {
        ReadText(value.emplace(), text, source);
    } else if constexpr (IsInstanceOf<T, Shared>) {
        using Asset = std::remove_const_t<typename T::Element>;
        if (text.empty()) {
            value = nullptr;
        } else if constexpr (Record<Asset>) {
            value = LoadRecord<Asset>(text);
        } else {
            value = Resources::Load<Asset>(text);
        }
    } else {
        static_assert(ElementField<T>, "This type cannot be a field: give it a ParseField overload or a RECORD list.");
        source.Fail("is written as a child element");
    }
}

template <class T>
void ReadElement(T& value, int index, FieldSource& source) {
    if constexpr (Record<T>) {
        source.ReadElement(index, FieldList::Of(value));
        if constexpr (requires { value.OnLoaded(); }) {
            value.OnLoaded();
        }
    } else if constexpr (IsInstanceOf<T, std::optional>) {
        ReadElement(value.emplace(), index, source);
    } else if constexpr (requires { requires IsInstanceOf<T, Shared> && Record<typename T::Element>; }) {
        auto record = MakeShared<std::remove_const_t<typename T::Element>>();
        ReadElement(*record, index, source);
        value = record;
    } else {
        source.Fail("is written as an attribute");
    }
}

template <class T>
void ReadList(std::vector<T>& list, FieldSource& source) {
    if constexpr (RefField<T>) {
        for (Object* object : source.BindAll(IsA<typename T::Element>)) {
            list.push_back(Cast<typename T::Element>(object));
        }
    } else if (source.Text() || source.ElementCount() > 0) {
        list.clear();
        for (const std::string_view text : source.Items(std::is_arithmetic_v<T> || std::is_enum_v<T>)) {
            T item{};
            ReadText(item, text, source);
            list.push_back(std::move(item));
        }
        for (int i = 0; i < source.ElementCount(); ++i) {
            T item{};
            ReadElement(item, i, source);
            list.push_back(std::move(item));
        }
    }
}

template <class T>
void ReadField(void* address, FieldSource& source) {
    T& value = *static_cast<T*>(address);
    if constexpr (RefField<T>) {
        value = Cast<typename T::Element>(source.Bind(IsA<typename T::Element>, IsInstanceOf<T, Ref>));
    } else if constexpr (IsInstanceOf<T, std::vector> && !TextField<T>) {
        ReadList(value, source);
    } else if (const auto text = source.Text()) {
        ReadText(value, *text, source);
    } else if (source.ElementCount() > 0) {
        ReadElement(value, source.ElementCount() - 1, source);
    }
}

template <class T>
void RemapRefs(T& value, const CloneMap& map) {
    if constexpr (RefField<T>) {
        value = Cast<typename T::Element>(map.CopyOf(dynamic_cast<Object*>(value.Get())));
    } else if constexpr (Record<T>) {
        value.WithFields([&](auto&... members) { (RemapRefs(members, map), ...); });
    } else if constexpr (IsInstanceOf<T, std::vector> && !std::is_same_v<T, std::vector<bool>>) {
        for (auto& item : value) {
            RemapRefs(item, map);
        }
    }
}

template <class T>
void CopyField(void* to, const void* from, const CloneMap& map) {
    RemapRefs(*static_cast<T*>(to) = *static_cast<const T*>(from), map);
}

} // namespace Detail

template <class... Members>
void FieldList::Add(std::string_view names, Members&... members) {
    (push_back({TakeFieldName(names), &members, Detail::ReadField<Members>, Detail::CopyField<Members>}), ...);
}

/// The member that `FIELDS` adds. The links of a class and its bases chain up as the component is constructed.
class FieldLink {
public:
    template <class Self>
    explicit FieldLink(Self* self) : _previous(std::exchange(self->_lastFieldLink, this)), _list(ListFieldsOf<Self>) {}

    void AppendTo(FieldList& list, Component& component) const;

private:
    template <class Self>
    static void ListFieldsOf(Component& component, FieldList& list) {
        static_cast<Self&>(component).ListOwnFields(list);
    }

    const FieldLink* _previous;
    void (*_list)(Component&, FieldList&);
};

} // namespace Quor
