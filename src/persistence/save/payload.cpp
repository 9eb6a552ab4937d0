#include "persistence/save/payload.h"

#include "base/text.h"

namespace Quor::Payload {
namespace {

constexpr int KindShift = 62;
constexpr std::uint64_t TicksMask = (std::uint64_t{1} << KindShift) - 1;
constexpr const char* BoxedMember = "value";

} // namespace

std::string StoredName(const char* mangledType) {
    return Replace(Replace(ReadableTypeName(mangledType), "Quor::", ""), "::", "+");
}

Value PackDate(DateTime date) {
    const auto kind = static_cast<std::uint64_t>(date.Kind());
    return {ObjectGraph::PackedDate{static_cast<std::uint64_t>(date.Ticks()) | kind << KindShift}};
}

DateTime UnpackDate(const Value& value) {
    const std::uint64_t bits = Expect<ObjectGraph::PackedDate>(value).Bits;
    const auto ticks = static_cast<std::int64_t>(bits & TicksMask);
    const auto kind = static_cast<DateTimeKind>(bits >> KindShift);
    if (ticks > DateTime::MaxValue().Ticks() || kind > DateTimeKind::Local) {
        throw PayloadError("a stored date lies outside the calendar");
    }
    return DateTime(ticks, kind);
}

Value Box(const std::string& className, Value value) {
    return {Instance{className, {BoxedMember}, {std::move(value)}}};
}

const Value& Unbox(const std::string& className, const Value& boxed) {
    const Value* value = FindMember(InstanceOf(className, boxed), BoxedMember);
    if (!value) {
        throw PayloadError("a stored " + className + " has no value");
    }
    return *value;
}

bool IsInstanceOf(const std::string& className, const Value& value) {
    const auto* instance = std::get_if<Instance>(&value.Data);
    return instance && instance->ClassName == className;
}

const Instance& InstanceOf(const std::string& className, const Value& value) {
    if (!IsInstanceOf(className, value)) {
        throw PayloadError("a stored value is not a " + className);
    }
    return std::get<Instance>(value.Data);
}

const Value* FindMember(const Instance& instance, std::string_view name) {
    for (std::size_t index = 0; index < instance.Names.size(); ++index) {
        if (instance.Names[index] == name) {
            return &instance.Members.at(index);
        }
    }
    return nullptr;
}

} // namespace Quor::Payload
