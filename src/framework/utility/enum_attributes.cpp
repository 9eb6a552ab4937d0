/*
 * Raises the error for a missing enumeration attribute, kept out of the header so that its
 * templates share one function.
 */
#include "framework/utility/enum_attributes.h"

#include "base/errors.h"
#include "base/format.h"

namespace Quor {

void ThrowUndefinedAttribute(std::string_view attribute, const std::type_info& type, std::string_view member) {
    throw std::invalid_argument(Format("attribute is not defined. attribute=[{0}] enumType=[{1}] enumValue=[{2}]",
                                       attribute, ReadableTypeName(type.name()), member));
}

} // namespace Quor
