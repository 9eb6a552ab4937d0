#pragma once

#include <stdexcept>

namespace Quor {

/// An empty or dead handle was used.
class NullError : public std::logic_error {
public:
    using std::logic_error::logic_error;
};

/// Out of line, so that checked access stays small. `mangledType` is a `typeid` name.
[[noreturn]] void ThrowNullError(const char* mangledType);

/// A `typeid` name as a person would write it.
std::string ReadableTypeName(const char* mangledType);

} // namespace Quor
