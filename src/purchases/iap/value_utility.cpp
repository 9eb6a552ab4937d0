/*
 * Cuts a readable type name down to its last part.
 */
#include "purchases/iap/value_utility.h"

#include "base/errors.h"

namespace Quor::QuorIAP {

std::string Utility::ShortTypeName(const std::type_info& type) {
    const std::string full = ReadableTypeName(type.name());
    // Template arguments go first, as they may hold colons themselves: A::B with the argument C::D
    // gives B.
    const std::string name = full.substr(0, full.find('<'));
    return name.substr(name.rfind(':') + 1);
}

} // namespace Quor::QuorIAP
