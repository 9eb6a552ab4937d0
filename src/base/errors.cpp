/*
 * Words the error for an unusable handle, with a readable type name and the call site.
 */
#include "base/errors.h"

#include "base/call_site.h"

#include <cstdlib>
#include <cxxabi.h>
#include <memory>
#include <string>

namespace Quor {

void ThrowNullError(const char* mangledType) {
    throw NullError("use of an empty or dead " + ReadableTypeName(mangledType) + " in " + CallSite());
}

std::string ReadableTypeName(const char* mangledType) {
    // __cxa_demangle allocates with malloc, hence free, and returns null for a name it cannot
    // read, which is then used as it is.
    const std::unique_ptr<char, decltype(&std::free)> demangled(
        abi::__cxa_demangle(mangledType, nullptr, nullptr, nullptr), &std::free);
    std::string name = demangled ? demangled.get() : mangledType;
    constexpr std::string_view Prefix = "Quor::";
    for (auto at = name.find(Prefix); at != std::string::npos; at = name.find(Prefix, at)) {
        name.erase(at, Prefix.size());
    }
    return name;
}

} // namespace Quor
