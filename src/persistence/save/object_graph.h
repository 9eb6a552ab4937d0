#pragma once

#include <cstdint>
#include <span>
#include <stdexcept>
#include <string>
#include <variant>
#include <vector>

/// The payload of a save file: a tree of plain values, stored in a subset of the published MS-NRBF format.
/// Class names are only text here, so a file can never make the game construct a type.
namespace Quor::ObjectGraph {

struct Value;

/// Ticks in the low 62 bits and the kind of clock in the top two.
struct PackedDate {
    std::uint64_t Bits = 0;
};

/// An instance of a named class. `Names` and `Members` run in parallel, in declaration order.
struct Instance {
    std::string ClassName;
    std::vector<std::string> Names;
    std::vector<Value> Members;
};

using IntArray = std::vector<std::int32_t>;
using Array = std::vector<Value>;

/// One node of the tree; `std::monostate` is null.
struct Value {
    std::variant<std::monostate, bool, std::int32_t, float, PackedDate, std::string, IntArray, Array, Instance> Data;
};

/// The bytes are not a payload, or not of the shape that the reader expects.
class PayloadError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// The root is a text, an array or an instance.
std::vector<std::uint8_t> Write(const Value& root);

/// Throws `PayloadError`. Memory is bounded by the size of the input, and nesting by a fixed depth.
Value Read(std::span<const std::uint8_t> bytes);

} // namespace Quor::ObjectGraph
