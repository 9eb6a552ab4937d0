#pragma once

#include <cstdint>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

/// The payload of a save file: a tree of plain values, stored in a subset of the published MS-NRBF format.
/// Class names are only text here, so a file can never make the game construct a type.
namespace Quor::ObjectGraph {

struct Value;

/// Ticks in the low 62 bits and the kind of clock in the top two.
struct PackedDate {
    static constexpr int KindShift = 62;

    std::int64_t Ticks() const { return static_cast<std::int64_t>(Bits & ((std::uint64_t{1} << KindShift) - 1)); }

    std::uint64_t Bits = 0;
};

/// Where the format says that a class comes from. A reader goes by the class's name alone.
enum class Library { Game, System, SystemCore };

/// An instance of a named class. `Names` and `Members` run in parallel, in declaration order.
struct Instance {
    std::string ClassName;
    std::vector<std::string> Names;
    std::vector<Value> Members;
    Library Origin = Library::Game;
    /// Written in its holder, as an enumeration is, and not referred to.
    bool IsValueType = false;
};

using IntArray = std::vector<std::int32_t>;

/// Instances of one class, and nulls.
struct Array {
    std::string ElementClass;
    std::vector<Value> Elements;
    Library Origin = Library::Game;
};

/// One node of the tree; `std::monostate` is null.
struct Value {
    std::variant<std::monostate, bool, std::int32_t, std::int64_t, std::uint64_t, float, PackedDate, std::string,
                 IntArray, Array, Instance>
        Data;
};

/// The full name, as it also stands in the names of generic classes.
std::string_view NameOf(Library library);

/// The bytes are not a payload, or not of the shape that the reader expects.
class PayloadError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// The root is a text, an array or an instance.
std::vector<std::uint8_t> Write(const Value& root);

/// Throws `PayloadError`. An object that is referred to twice is copied. Memory and nesting have fixed bounds.
Value Read(std::span<const std::uint8_t> bytes);

} // namespace Quor::ObjectGraph
