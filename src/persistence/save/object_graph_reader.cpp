#include "persistence/save/object_graph.h"
#include "persistence/save/object_graph_format.h"

#include <cstring>
#include <map>
#include <optional>

namespace Quor::ObjectGraph {
namespace {

using namespace Format;

constexpr int MaxDepth = 32;

void Require(bool condition, const char* complaint) {
    if (!condition) {
        throw PayloadError(complaint);
    }
}

/// Reads one tree. A reference must point forwards and be the only one to its target, which rules out cycles and
/// the blow-up of a small file into a huge tree.
class Reader {
public:
    explicit Reader(std::span<const std::uint8_t> bytes) : _rest(bytes) {}

    Value Run() {
        Value root;
        _awaited.emplace(TakeHeader(), Slot{&root, 0});
        for (Tag tag = TakeTag(); tag != Tag::MessageEnd; tag = TakeTag()) {
            const auto awaited = _awaited.extract(Take<std::int32_t>());
            Require(!awaited.empty(), "the payload holds an object that nothing refers to");
            TakeObject(tag, awaited.mapped());
        }
        Require(_awaited.empty(), "the payload refers to a missing object");
        return root;
    }

private:
    /// A place in the tree. Containers get their final size before they are filled, so the pointer stays valid.
    struct Slot {
        Value* Target;
        int Depth;
    };

    std::span<const std::uint8_t> TakeBytes(std::size_t count) {
        Require(count <= _rest.size(), "the payload is cut short");
        const auto taken = _rest.first(count);
        _rest = _rest.subspan(count);
        return taken;
    }

    template <class T>
    T Take() {
        T number;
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
            length |= static_cast<std::uint64_t>(byte & ~LengthContinues) << (index * LengthBitsPerByte);
            if ((byte & LengthContinues) == 0) {
                const auto text = TakeBytes(length);
                return {text.begin(), text.end()};
            }
        }
        throw PayloadError("a text's length does not end");
    }

    /// Returns the id of the root object.
    std::int32_t TakeHeader() {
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
        case Primitive::Single:
            return {Take<float>()};
        case Primitive::DateTime:
            return {PackedDate{Take<std::uint64_t>()}};
        }
        throw PayloadError("the payload holds an unsupported primitive");
    }

    void TakeObject(Tag tag, Slot slot) {
        Require(slot.Depth < MaxDepth, "the payload is nested too deeply");
        switch (tag) {
        case Tag::String:
            slot.Target->Data = TakeText();
            return;
        case Tag::PrimitiveArray:
            slot.Target->Data = TakeIntArray();
            return;
        case Tag::ObjectArray:
            return TakeArray(slot);
        case Tag::ClassWithMembersAndTypes:
            return TakeInstance(slot);
        default:
            throw PayloadError("the payload holds an unsupported record");
        }
    }

    void TakeNested(Slot slot) {
        const Tag tag = TakeTag();
        if (tag == Tag::TypedPrimitive) {
            *slot.Target = TakePrimitive(Take<Primitive>());
        } else if (tag == Tag::Reference) {
            Require(_awaited.emplace(Take<std::int32_t>(), slot).second, "the payload refers to one object twice");
        } else if (tag != Tag::Null) {
            Take<std::int32_t>(); // the object's id
            TakeObject(tag, slot);
        }
    }

    IntArray TakeIntArray() {
        IntArray numbers(TakeCount());
        Require(Take<Primitive>() == Primitive::Int32, "the payload holds an unsupported array");
        for (std::int32_t& number : numbers) {
            number = Take<std::int32_t>();
        }
        return numbers;
    }

    void TakeArray(Slot slot) {
        for (Value& element : slot.Target->Data.emplace<Array>(TakeCount())) {
            TakeNested({&element, slot.Depth + 1});
        }
    }

    /// For each member its primitive type, or nothing when it is a record of its own.
    std::vector<std::optional<Primitive>> TakeMemberTypes(std::size_t count) {
        std::vector<std::optional<Primitive>> types;
        for (const std::uint8_t byte : TakeBytes(count)) {
            const auto kind = static_cast<MemberKind>(byte);
            Require(kind <= MemberKind::Object, "the payload holds an unsupported kind of member");
            types.push_back(kind == MemberKind::Primitive ? std::optional(Take<Primitive>()) : std::nullopt);
        }
        return types;
    }

    void TakeInstance(Slot slot) {
        Instance& instance = slot.Target->Data.emplace<Instance>();
        instance.ClassName = TakeText();
        const std::size_t count = TakeCount();
        for (std::size_t index = 0; index < count; ++index) {
            instance.Names.push_back(TakeText());
        }
        const auto types = TakeMemberTypes(count);
        Take<std::int32_t>(); // the library's id

        instance.Members.resize(count);
        for (std::size_t index = 0; index < count; ++index) {
            if (types[index]) {
                instance.Members[index] = TakePrimitive(*types[index]);
            } else {
                TakeNested({&instance.Members[index], slot.Depth + 1});
            }
        }
    }

    std::span<const std::uint8_t> _rest;
    std::map<std::int32_t, Slot> _awaited;
};

} // namespace

Value Read(std::span<const std::uint8_t> bytes) {
    return Reader(bytes).Run();
}

} // namespace Quor::ObjectGraph
