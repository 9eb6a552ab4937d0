/*
 * Decodes a payload in two passes. The first walks the records in file order and puts each object
 * into a table under its id, leaving references as bare ids because their targets may come later.
 * The second starts at the root id, follows the ids and builds a tree that owns copies of
 * everything. Both passes draw on one memory budget and have the same depth limit, and any broken
 * rule ends the reading with PayloadError.
 */
#include "persistence/save/object_graph.h"
#include "persistence/save/object_graph_format.h"

#include <cstring>
#include <map>
#include <optional>

namespace Quor::ObjectGraph {
namespace {

using namespace Format;

// Bounds the recursion of both passes, and with it the use of the stack.
constexpr int MaxDepth = 32;
/// References, shared class descriptions and runs of nulls let a small file stand for a huge tree.
constexpr std::size_t MaxTreeBytes = 16 << 20;

void Require(bool condition, const char* complaint) {
    if (!condition) {
        throw PayloadError(complaint);
    }
}

using Id = std::int32_t;

// Kept under the id of the instance that brought it; later instances of the class name that id
// instead of repeating the description.
struct ClassDescription {
    std::string Name;
    std::vector<std::string> MemberNames;
    /// Nothing for a member that is a record of its own.
    std::vector<std::optional<Primitive>> MemberTypes;
    /// Of all the names.
    std::size_t TextSize = 0;
};

/// A member or element: a primitive, a null, or an object that may come anywhere in the file.
using Link = std::variant<Value, Id>;

/// An object as the file has it. `Shell` lacks its members or elements.
struct StoredObject {
    // Already complete for a text or a number array, null for an instance and an empty Array for
    // other arrays.
    Value Shell;
    // Points into the reader's class map, whose nodes stay in place as more are added. Null for
    // anything but an instance.
    const ClassDescription* Class = nullptr;
    std::vector<Link> Children;
};

/// Reads the records into a table, and then copies the tree out of it from the root down.
class Reader {
public:
    explicit Reader(std::span<const std::uint8_t> bytes) : _rest(bytes) {}

    // Expansion has to wait for the end tag, since any object may refer to a later one. Bytes
    // after that tag are not looked at.
    Value Run() {
        const Id root = TakeHeader();
        for (Tag tag = TakeTag(); tag != Tag::MessageEnd; tag = TakeTag()) {
            TakeObject(tag, 0);
        }
        return Expand(root, 0);
    }

private:
    std::span<const std::uint8_t> TakeBytes(std::size_t count) {
        // Has to come before the split: taking more than a span holds is undefined. All reading
        // passes through here, so this one check guards every record.
        Require(count <= _rest.size(), "the payload is cut short");
        const auto taken = _rest.first(count);
        _rest = _rest.subspan(count);
        return taken;
    }

    template <class T>
    T Take() {
        T number;
        // Copied because a number may start at any byte, where a direct read could be misaligned.
        std::memcpy(&number, TakeBytes(sizeof(T)).data(), sizeof(T));
        return number;
    }

    /// Every element takes at least a byte, so a larger claim is refused before anything is allocated for it.
    std::size_t TakeCount() {
        const auto count = Take<std::uint32_t>();
        Require(count <= _rest.size(), "the payload claims more elements than it has bytes");
        return count;
    }

    std::string TakeText() {
        std::uint64_t length = 0;
        for (int index = 0; index < MaxLengthBytes; ++index) {
            const auto byte = Take<std::uint8_t>();
            // The bytes AC 02 give 44 + (2 << 7) = 300. Five bytes can carry 35 bits, hence the
            // 64-bit length; TakeBytes refuses one beyond the end.
            length |= static_cast<std::uint64_t>(byte & ~LengthContinues) << (index * LengthBitsPerByte);
            if ((byte & LengthContinues) == 0) {
                const auto text = TakeBytes(length);
                return {text.begin(), text.end()};
            }
        }
        throw PayloadError("a text's length does not end");
    }

    /// Returns the id of the root object.
    Id TakeHeader() {
        Require(Take<Tag>() == Tag::StreamHeader, "the bytes are not a save payload");
        const auto rootId = Take<std::int32_t>();
        Take<std::int32_t>(); // the id of a header array, which saves do not have
        Require(Take<std::int32_t>() == MajorVersion, "the payload has an unknown version");
        Require(Take<std::int32_t>() == MinorVersion, "the payload has an unknown version");
        return rootId;
    }

    /// Skips library records: their names decide nothing here.
    Tag TakeTag() {
        auto tag = Take<Tag>();
        for (; tag == Tag::Library; tag = Take<Tag>()) {
            Take<std::int32_t>();
            TakeText();
        }
        return tag;
    }

    Value TakePrimitive(Primitive type) {
        switch (type) {
        case Primitive::Boolean:
            return {Take<std::uint8_t>() != 0};
        case Primitive::Int32:
            return {Take<std::int32_t>()};
        case Primitive::Int64:
            return {Take<std::int64_t>()};
        case Primitive::UInt64:
            return {Take<std::uint64_t>()};
        case Primitive::Single:
            return {Take<float>()};
        case Primitive::DateTime:
            return {PackedDate{Take<std::uint64_t>()}};
        }
        // Reached for any other byte, because Take copies the type from the file without checking
        // it.
        throw PayloadError("the payload holds an unsupported primitive");
    }

    Id TakeObject(Tag tag, int depth) {
        Require(depth < MaxDepth, "the payload is nested too deeply");
        const Id id = Take<Id>();
        // The body is read before the insertion, so nested objects enter the table ahead of their
        // holder.
        Require(_objects.emplace(id, TakeBody(tag, id, depth)).second, "two objects of the payload have one id");
        return id;
    }

    StoredObject TakeBody(Tag tag, Id id, int depth) {
        switch (tag) {
        case Tag::String:
            return {{TakeText()}};
        case Tag::PrimitiveArray:
            return {{TakeIntArray()}};
        case Tag::ObjectArray:
            // Not TakeCount: a run of nulls covers many elements in a few bytes, so the count may
            // rightly exceed the bytes left. TakeElements charges it to the budget instead.
            return TakeElements(Take<std::uint32_t>(), depth);
        case Tag::TypedArray:
            return TakeTypedArray(depth);
        case Tag::ClassWithMembersAndTypes:
        case Tag::SystemClassWithMembersAndTypes:
            return TakeMembers(TakeClass(tag, id), depth);
        case Tag::ClassWithId:
            return TakeMembers(TakeEarlierClass(), depth);
        default:
            throw PayloadError("the payload holds an unsupported record");
        }
    }

    // Primitives and nulls are kept in place. A nested object goes into the table like a top-level
    // one, and its holder keeps the id.
    Link TakeLink(Tag tag, int depth) {
        switch (tag) {
        case Tag::Null:
            return Value();
        case Tag::TypedPrimitive:
            return TakePrimitive(Take<Primitive>());
        case Tag::Reference:
            return Take<Id>();
        default:
            return TakeObject(tag, depth + 1);
        }
    }

    /// What follows a kind. Only a primitive's type matters, since every other value describes itself.
    std::optional<Primitive> TakeTypeDetails(MemberKind kind) {
        // The kind is a raw byte cast to the enumeration, so it can lie outside the named values.
        Require(kind <= MemberKind::PrimitiveArray, "the payload holds an unsupported kind of member");
        if (kind == MemberKind::Primitive) {
            return Take<Primitive>();
        }
        if (kind == MemberKind::PrimitiveArray) {
            Take<Primitive>();
        } else if (kind == MemberKind::SystemClass) {
            TakeText();
        } else if (kind == MemberKind::Class) {
            TakeText();
            Take<Id>();
        }
        return std::nullopt;
    }

    IntArray TakeIntArray() {
        // The count is at most the number of bytes left, so this allocates no more than four times
        // that many bytes.
        IntArray numbers(TakeCount());
        Require(Take<Primitive>() == Primitive::Int32, "the payload holds an unsupported array");
        for (std::int32_t& number : numbers) {
            number = Take<std::int32_t>();
        }
        return numbers;
    }

    StoredObject TakeTypedArray(int depth) {
        Require(Take<std::uint8_t>() == PlainArray && Take<std::int32_t>() == PlainRank,
                "the payload holds an unsupported array");
        const auto count = Take<std::uint32_t>();
        // A returned type would mean bare primitives, while TakeElements expects each element to
        // begin with a tag.
        Require(!TakeTypeDetails(Take<MemberKind>()), "the payload holds an unsupported array");
        return TakeElements(count, depth);
    }

    StoredObject TakeElements(std::size_t count, int depth) {
        // Charged for the whole array before any element is stored, so a huge count fails at once.
        Spend(count, sizeof(Link));
        std::vector<Link> elements;
        while (elements.size() < count) {
            const Tag tag = TakeTag();
            if (tag == Tag::ShortNullRun || tag == Tag::NullRun) {
                const std::size_t nulls = tag == Tag::NullRun ? Take<std::uint32_t>() : Take<std::uint8_t>();
                // With 5 elements claimed and 2 read, a run of 3 fits and a run of 4 is refused.
                // The subtraction cannot wrap, as the loop runs only while elements are missing.
                Require(nulls <= count - elements.size(), "a run of nulls is longer than its array");
                // The new links are default ones, which hold a null Value.
                elements.resize(elements.size() + nulls);
            } else {
                elements.push_back(TakeLink(tag, depth));
            }
        }
        return {.Shell = {Array()}, .Children = std::move(elements)};
    }

    const ClassDescription& TakeClass(Tag tag, Id id) {
        ClassDescription description{.Name = TakeText()};
        description.TextSize = description.Name.size();
        const std::size_t count = TakeCount();
        for (std::size_t index = 0; index < count; ++index) {
            description.TextSize += description.MemberNames.emplace_back(TakeText()).size();
        }
        // All the kinds stand together, followed by the details of each in the same order. The
        // span taken here still views the kinds while TakeTypeDetails moves on through the rest.
        for (const std::uint8_t kind : TakeBytes(count)) {
            description.MemberTypes.push_back(TakeTypeDetails(static_cast<MemberKind>(kind)));
        }
        // A system class record carries no library id; reading one there would shift everything
        // after it.
        if (tag == Tag::ClassWithMembersAndTypes) {
            Take<Id>(); // the library
        }
        // If the id is already taken, the earlier description stays, and the payload is refused
        // once the second object reaches the table.
        return _classes.emplace(id, std::move(description)).first->second;
    }

    const ClassDescription& TakeEarlierClass() {
        const auto found = _classes.find(Take<Id>());
        Require(found != _classes.end(), "the payload refers to a missing class");
        return found->second;
    }

    StoredObject TakeMembers(const ClassDescription& description, int depth) {
        Spend(description.MemberTypes.size(), sizeof(Link));
        StoredObject object{.Class = &description};
        for (const std::optional<Primitive> type : description.MemberTypes) {
            // A member with a known type has no tag, so taking one would eat part of its value.
            object.Children.push_back(type ? TakePrimitive(*type) : TakeLink(TakeTag(), depth));
        }
        return object;
    }

    /// A cycle ends at the greatest depth.
    Value Expand(const Link& link, int depth) {
        // Charged at each visit, not once per object. Twenty nested arrays that each refer twice
        // to the next would make over a million nodes, which the budget stops.
        Spend(1, sizeof(Value));
        if (const Value* plain = std::get_if<Value>(&link)) {
            return *plain;
        }
        Require(depth < MaxDepth, "the payload is nested too deeply");
        const auto found = _objects.find(std::get<Id>(link));
        Require(found != _objects.end(), "the payload refers to a missing object");
        const StoredObject& object = found->second;

        std::vector<Value> children;
        for (const Link& child : object.Children) {
            children.push_back(Expand(child, depth + 1));
        }
        return Assemble(object, std::move(children));
    }

    Value Assemble(const StoredObject& object, std::vector<Value> children) {
        // Has to be asked first: an instance's shell is null and would otherwise end up as an
        // array.
        if (object.Class) {
            // Each instance gets its own copy of the class name and member names, so a small
            // record of a class with long names can be costly.
            Spend(object.Class->TextSize, 1);
            return {Instance{object.Class->Name, object.Class->MemberNames, std::move(children)}};
        }
        if (const auto* text = std::get_if<std::string>(&object.Shell.Data)) {
            Spend(text->size(), 1);
        } else if (const auto* numbers = std::get_if<IntArray>(&object.Shell.Data)) {
            Spend(numbers->size(), sizeof(std::int32_t));
        } else {
            return {Array{.Elements = std::move(children)}};
        }
        return object.Shell;
    }

    void Spend(std::size_t count, std::size_t bytesEach) {
        // Dividing the budget avoids a product that could overflow. With all 16777216 bytes left
        // and 4 bytes each, 4194304 is the largest count accepted.
        Require(count <= _budget / bytesEach, "the payload is too large");
        _budget -= count * bytesEach;
    }

    std::span<const std::uint8_t> _rest;
    std::map<Id, ClassDescription> _classes;
    std::map<Id, StoredObject> _objects;
    std::size_t _budget = MaxTreeBytes;
};

} // namespace

// Each call has its own tables and full budget. The result holds no view of the bytes, so they may
// be released afterwards.
Value Read(std::span<const std::uint8_t> bytes) {
    return Reader(bytes).Run();
}

} // namespace Quor::ObjectGraph
