/*
 * Turns a tree of values into the byte stream of .NET's binary object format. Write hands the tree
 * to a fresh Writer, which puts the header, a record for each library other than the system's own,
 * the root, the objects referred to from there, and an end mark. Libraries go first because class
 * descriptions quote their ids. Objects wait in a queue as pointers into the tree, so the tree
 * must stay alive and unchanged until Run returns. Libraries and objects draw their ids from one
 * counter.
 */
#include "persistence/save/object_graph.h"
#include "persistence/save/object_graph_format.h"

#include <deque>
#include <map>
#include <optional>
#include <utility>

namespace Quor::ObjectGraph {
namespace {

using namespace Format;

constexpr std::int32_t RootId = 1;

// Stays empty for a type without a specialization, and that emptiness is how the rest of the
// writer tells objects, texts and nulls from primitives.
template <class T>
constexpr std::optional<Primitive> PrimitiveFor;
template <>
constexpr std::optional<Primitive> PrimitiveFor<bool> = Primitive::Boolean;
template <>
constexpr std::optional<Primitive> PrimitiveFor<std::int32_t> = Primitive::Int32;
template <>
constexpr std::optional<Primitive> PrimitiveFor<std::int64_t> = Primitive::Int64;
template <>
constexpr std::optional<Primitive> PrimitiveFor<std::uint64_t> = Primitive::UInt64;
template <>
constexpr std::optional<Primitive> PrimitiveFor<float> = Primitive::Single;
template <>
constexpr std::optional<Primitive> PrimitiveFor<PackedDate> = Primitive::DateTime;

std::optional<Primitive> PrimitiveOf(const Value& value) {
    return std::visit([]<class T>(const T&) { return PrimitiveFor<T>; }, value.Data);
}

MemberKind KindOf(Library origin) {
    return origin == Library::System ? MemberKind::SystemClass : MemberKind::Class;
}

MemberKind KindOf(const Value& value) {
    if (const auto* instance = std::get_if<Instance>(&value.Data)) {
        return KindOf(instance->Origin);
    }
    if (const auto* array = std::get_if<Array>(&value.Data)) {
        return KindOf(array->Origin);
    }
    if (std::holds_alternative<IntArray>(value.Data)) {
        return MemberKind::PrimitiveArray;
    }
    if (std::holds_alternative<std::string>(value.Data)) {
        return MemberKind::String;
    }
    return PrimitiveOf(value) ? MemberKind::Primitive : MemberKind::Object;
}

/// Writes one tree. Texts and value types stand in their holder; other objects are referred to, and follow at the top
/// level.
class Writer {
public:
    // Works once per Writer: the bytes are moved out while the known libraries stay behind, so a
    // second run would leave out library records it needs.
    std::vector<std::uint8_t> Run(const Value& root) {
        PutHeader();
        PutLibrariesOf(root);
        _deferred.push_back({RootId, &root});
        while (!_deferred.empty()) {
            const Deferred next = _deferred.front();
            _deferred.pop_front();
            PutObject(next.Id, *next.Object);
        }
        Put(Tag::MessageEnd);
        return std::move(_bytes);
    }

private:
    /// An object whose id has been handed out and whose record is still to come.
    struct Deferred {
        std::int32_t Id;
        const Value* Object;
    };

    // Copies the number's bytes as they lie in memory, so the byte order is the machine's and the
    // width is that of the exact type passed. Changing the type of a constant or argument changes
    // the stream.
    template <class T>
    void Put(T number) {
        const auto* first = reinterpret_cast<const std::uint8_t*>(&number);
        _bytes.insert(_bytes.end(), first, first + sizeof(T));
    }

    void PutCount(std::size_t count) { Put(static_cast<std::int32_t>(count)); }

    // The length counts bytes, not characters, and goes out lowest bits first, with a mark on each
    // byte that has another behind it. A length below LengthContinues, zero included, takes a
    // single byte.
    void PutText(std::string_view text) {
        std::size_t length = text.size();
        for (; length >= LengthContinues; length >>= LengthBitsPerByte) {
            Put(static_cast<std::uint8_t>(length | LengthContinues));
        }
        Put(static_cast<std::uint8_t>(length));
        _bytes.insert(_bytes.end(), text.begin(), text.end());
    }

    void PutHeader() {
        Put(Tag::StreamHeader);
        Put(RootId);
        Put(NoHeader);
        Put(MajorVersion);
        Put(MinorVersion);
    }

    void PutLibrariesOf(const Value& value) {
        if (const auto* instance = std::get_if<Instance>(&value.Data)) {
            PutLibraries(instance->Origin, instance->Members);
        } else if (const auto* array = std::get_if<Array>(&value.Data)) {
            PutLibraries(array->Origin, array->Elements);
        }
    }

    /// The system's own library goes without saying.
    void PutLibraries(Library origin, const std::vector<Value>& children) {
        // However many classes come from a library, it gets one record. With RootId at 1, the
        // first library gets id 2 and the next one 3.
        if (origin != Library::System && !_libraryIds.contains(origin)) {
            Put(Tag::Library);
            Put(_libraryIds[origin] = ++_lastId);
            PutText(NameOf(origin));
        }
        for (const Value& child : children) {
            PutLibrariesOf(child);
        }
    }

    void PutLibraryId(Library origin) {
        if (origin != Library::System) {
            // Throws std::out_of_range for a library that PutLibrariesOf has not met, so that walk
            // must reach each class and array that is described later.
            Put(_libraryIds.at(origin));
        }
    }

    void PutPrimitive(const Value& value) {
        const auto put = [this]<class T>(const T& held) {
            if constexpr (PrimitiveFor<T>.has_value()) {
                Put(held);
            }
        };
        std::visit(put, value.Data);
    }

    void PutObject(std::int32_t id, const Value& value) {
        if (const auto* text = std::get_if<std::string>(&value.Data)) {
            Put(Tag::String);
            Put(id);
            PutText(*text);
        } else if (const auto* numbers = std::get_if<IntArray>(&value.Data)) {
            PutIntArray(id, *numbers);
        } else if (const auto* elements = std::get_if<Array>(&value.Data)) {
            PutArray(id, *elements);
        } else {
            // A null or a bare primitive has no record of its own and makes std::get throw
            // std::bad_variant_access. Encode therefore passes primitive roots through Boxed
            // first.
            PutInstance(id, std::get<Instance>(value.Data));
        }
    }

    void PutNested(const Value& value) {
        const auto* instance = std::get_if<Instance>(&value.Data);
        if (std::holds_alternative<std::monostate>(value.Data)) {
            Put(Tag::Null);
        } else if (const auto type = PrimitiveOf(value)) {
            // An array does not declare a primitive type for its elements, so the type goes in
            // front of the number. PutInstance handles primitive members itself, because the class
            // description already names their types.
            Put(Tag::TypedPrimitive);
            Put(*type);
            PutPrimitive(value);
        } else if (std::holds_alternative<std::string>(value.Data)) {
            PutObject(++_lastId, value);
        } else if (instance && instance->IsValueType) {
            // A negative id says that nothing refers to it.
            PutObject(-++_lastId, value);
        } else {
            // The queued object and the reference must carry the same id: with _lastId at 6, the
            // object is queued as 7 and the reference says 7.
            _deferred.push_back({++_lastId, &value});
            Put(Tag::Reference);
            Put(_lastId);
        }
    }

    void PutIntArray(std::int32_t id, const IntArray& numbers) {
        Put(Tag::PrimitiveArray);
        Put(id);
        PutCount(numbers.size());
        Put(Primitive::Int32);
        for (const std::int32_t number : numbers) {
            Put(number);
        }
    }

    void PutArray(std::int32_t id, const Array& array) {
        Put(Tag::TypedArray);
        Put(id);
        Put(PlainArray);
        Put(PlainRank);
        PutCount(array.Elements.size());
        Put(KindOf(array.Origin));
        PutText(array.ElementClass);
        PutLibraryId(array.Origin);
        for (const Value& element : array.Elements) {
            PutNested(element);
        }
    }

    void PutTypeDetails(const Value& member) {
        if (const auto type = PrimitiveOf(member)) {
            Put(*type);
        } else if (std::holds_alternative<IntArray>(member.Data)) {
            Put(Primitive::Int32);
        } else if (const auto* array = std::get_if<Array>(&member.Data)) {
            PutText(array->ElementClass + "[]");
            PutLibraryId(array->Origin);
        } else if (const auto* instance = std::get_if<Instance>(&member.Data)) {
            PutText(instance->ClassName);
            PutLibraryId(instance->Origin);
        }
    }

    // Names, kinds and details are separate runs in the same member order. The count comes from
    // Members alone, so Names must be just as long.
    void PutClassDescription(const Instance& instance) {
        PutText(instance.ClassName);
        PutCount(instance.Members.size());
        for (const std::string& name : instance.Names) {
            PutText(name);
        }
        for (const Value& member : instance.Members) {
            Put(KindOf(member));
        }
        for (const Value& member : instance.Members) {
            PutTypeDetails(member);
        }
        PutLibraryId(instance.Origin);
    }

    /// Describes the class, unless an earlier instance has the very same description.
    void PutClass(std::int32_t id, const Instance& instance) {
        // The description is built in an emptied _bytes and then swapped out to serve as the map's
        // key, while the earlier output comes back. It leaves out the object's id, or no two
        // descriptions would be equal.
        std::vector<std::uint8_t> before = std::exchange(_bytes, {});
        PutClassDescription(instance);
        // Descriptions are compared byte by byte, and the kinds of the members are among the
        // bytes. If one instance has a null where another of the same class has a record, Object
        // stands against Class and both are described in full.
        const auto [known, isNew] = _classIds.emplace(std::exchange(_bytes, std::move(before)), id);
        const auto& [description, firstId] = *known;
        if (isNew) {
            Put(instance.Origin == Library::System ? Tag::SystemClassWithMembersAndTypes
                                                   : Tag::ClassWithMembersAndTypes);
            Put(id);
            _bytes.insert(_bytes.end(), description.begin(), description.end());
        } else {
            Put(Tag::ClassWithId);
            Put(id);
            // The id of the first instance with this description, which is negative if that one
            // was a value type written in place.
            Put(firstId);
        }
    }

    void PutInstance(std::int32_t id, const Instance& instance) {
        PutClass(id, instance);
        for (const Value& member : instance.Members) {
            if (PrimitiveOf(member)) {
                PutPrimitive(member);
            } else {
                PutNested(member);
            }
        }
    }

    std::vector<std::uint8_t> _bytes;
    std::deque<Deferred> _deferred;
    std::map<Library, std::int32_t> _libraryIds;
    std::map<std::vector<std::uint8_t>, std::int32_t> _classIds;
    std::int32_t _lastId = RootId;
};

} // namespace

std::string_view NameOf(Library library) {
    switch (library) {
    case Library::System:
        // Does not appear as a library record, since PutLibraries skips the system's library; it
        // serves within the names of generic classes.
        return "mscorlib, Version=4.0.0.0, Culture=neutral, PublicKeyToken=b77a5c561934e089";
    case Library::SystemCore:
        return "System.Core, Version=4.0.0.0, Culture=neutral, PublicKeyToken=b77a5c561934e089";
    default:
        return "Quor, Version=0.0.0.0, Culture=neutral, PublicKeyToken=null";
    }
}

std::vector<std::uint8_t> Write(const Value& root) {
    return Writer().Run(root);
}

} // namespace Quor::ObjectGraph
