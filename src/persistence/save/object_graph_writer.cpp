#include "persistence/save/object_graph.h"
#include "persistence/save/object_graph_format.h"

#include <deque>
#include <optional>

namespace Quor::ObjectGraph {
namespace {

using namespace Format;

constexpr std::int32_t RootId = 1;
constexpr std::int32_t LibraryId = 2;
constexpr std::string_view LibraryName = "Quor";

std::optional<Primitive> PrimitiveOf(const Value& value) {
    if (std::holds_alternative<bool>(value.Data)) {
        return Primitive::Boolean;
    }
    if (std::holds_alternative<std::int32_t>(value.Data)) {
        return Primitive::Int32;
    }
    if (std::holds_alternative<float>(value.Data)) {
        return Primitive::Single;
    }
    if (std::holds_alternative<PackedDate>(value.Data)) {
        return Primitive::DateTime;
    }
    return std::nullopt;
}

MemberKind KindOf(const Value& value) {
    if (PrimitiveOf(value)) {
        return MemberKind::Primitive;
    }
    return std::holds_alternative<std::string>(value.Data) ? MemberKind::String : MemberKind::Object;
}

/// Writes one tree. The format has no nested arrays: each is written as a reference and follows at the top level.
class Writer {
public:
    std::vector<std::uint8_t> Run(const Value& root) {
        PutHeader();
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

    template <class T>
    void Put(T number) {
        const auto* first = reinterpret_cast<const std::uint8_t*>(&number);
        _bytes.insert(_bytes.end(), first, first + sizeof(T));
    }

    void PutCount(std::size_t count) { Put(static_cast<std::int32_t>(count)); }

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
        Put(Tag::Library);
        Put(LibraryId);
        PutText(LibraryName);
    }

    void PutPrimitive(Primitive type, const Value& value) {
        switch (type) {
        case Primitive::Boolean:
            return Put(std::get<bool>(value.Data));
        case Primitive::Int32:
            return Put(std::get<std::int32_t>(value.Data));
        case Primitive::Single:
            return Put(std::get<float>(value.Data));
        case Primitive::DateTime:
            return Put(std::get<PackedDate>(value.Data).Bits);
        }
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
            PutInstance(id, std::get<Instance>(value.Data));
        }
    }

    void PutNested(const Value& value) {
        if (std::holds_alternative<std::monostate>(value.Data)) {
            Put(Tag::Null);
        } else if (const auto type = PrimitiveOf(value)) {
            Put(Tag::TypedPrimitive);
            Put(*type);
            PutPrimitive(*type, value);
        } else if (std::holds_alternative<IntArray>(value.Data) || std::holds_alternative<Array>(value.Data)) {
            _deferred.push_back({++_lastId, &value});
            Put(Tag::Reference);
            Put(_lastId);
        } else {
            PutObject(++_lastId, value);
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

    void PutArray(std::int32_t id, const Array& elements) {
        Put(Tag::ObjectArray);
        Put(id);
        PutCount(elements.size());
        for (const Value& element : elements) {
            PutNested(element);
        }
    }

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
            if (const auto type = PrimitiveOf(member)) {
                Put(*type);
            }
        }
        Put(LibraryId);
    }

    void PutInstance(std::int32_t id, const Instance& instance) {
        Put(Tag::ClassWithMembersAndTypes);
        Put(id);
        PutClassDescription(instance);
        for (const Value& member : instance.Members) {
            if (const auto type = PrimitiveOf(member)) {
                PutPrimitive(*type, member);
            } else {
                PutNested(member);
            }
        }
    }

    std::vector<std::uint8_t> _bytes;
    std::deque<Deferred> _deferred;
    std::int32_t _lastId = LibraryId;
};

} // namespace

std::vector<std::uint8_t> Write(const Value& root) {
    return Writer().Run(root);
}

} // namespace Quor::ObjectGraph
