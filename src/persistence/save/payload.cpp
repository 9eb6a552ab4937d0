/*
 * Handles the parts of the conversion that need no templates: class names, dates, and the check
 * that a stored instance has the class a reader expects.
 */
#include "persistence/save/payload.h"

#include "base/text.h"

namespace Quor::Payload {

using ObjectGraph::PackedDate;

std::string NestedName(const char* mangledType) {
    // The namespace has to go first; once the colons have become plus signs, it would no longer
    // match.
    return Replace(Replace(ReadableTypeName(mangledType), "Quor::", ""), "::", "+");
}

Value PackDate(DateTime date) {
    const auto kind = static_cast<std::uint64_t>(date.Kind());
    return {PackedDate{static_cast<std::uint64_t>(date.Ticks()) | kind << PackedDate::KindShift}};
}

DateTime UnpackDate(const Value& value) {
    const PackedDate date = Expect<PackedDate>(value);
    const std::int64_t ticks = date.Ticks();
    const auto kind = static_cast<DateTimeKind>(date.Bits >> PackedDate::KindShift);
    // The stored bits can spell numbers that no date or kind has, so both upper bounds are tested
    // before the DateTime is built.
    if (ticks > DateTime::MaxValue().Ticks() || kind > DateTimeKind::Local) {
        throw PayloadError("a stored date lies outside the calendar");
    }
    return DateTime(ticks, kind);
}

bool IsInstanceOf(const ClassNames& names, const Value& value) {
    const auto* instance = std::get_if<Instance>(&value.Data);
    return instance && (instance->ClassName == names.Stored || instance->ClassName == names.Former);
}

const Instance& InstanceOf(const ClassNames& names, const Value& value) {
    if (!IsInstanceOf(names, value)) {
        throw PayloadError("a stored value is not a " + names.Stored);
    }
    return std::get<Instance>(value.Data);
}

} // namespace Quor::Payload
