#pragma once

#include <bit>
#include <cstdint>

/// The tags that the payload's reader and writer share.
namespace Quor::ObjectGraph::Format {

static_assert(std::endian::native == std::endian::little, "numbers are copied to and from the file as they are");

enum class Tag : std::uint8_t {
    StreamHeader = 0,
    /// An instance of the same class as an earlier one.
    ClassWithId = 1,
    SystemClassWithMembersAndTypes = 4,
    ClassWithMembersAndTypes = 5,
    String = 6,
    TypedArray = 7,
    TypedPrimitive = 8,
    Reference = 9,
    Null = 10,
    MessageEnd = 11,
    Library = 12,
    ShortNullRun = 13,
    NullRun = 14,
    PrimitiveArray = 15,
    ObjectArray = 16,
};

/// A primitive member is stored bare; any other member is a record with a tag of its own.
enum class MemberKind : std::uint8_t {
    Primitive,
    String,
    Object,
    SystemClass,
    Class,
    ObjectArray,
    StringArray,
    PrimitiveArray,
};

enum class Primitive : std::uint8_t { Boolean = 1, Int32 = 8, Int64 = 9, Single = 11, DateTime = 13, UInt64 = 16 };

/// The only shape of a typed array that saves have: one dimension, counted from 0.
constexpr std::uint8_t PlainArray = 0;
constexpr std::int32_t PlainRank = 1;

constexpr std::int32_t NoHeader = -1;
constexpr std::int32_t MajorVersion = 1;
constexpr std::int32_t MinorVersion = 0;

/// The length of a text is stored seven bits to a byte, lowest first; the top bit says that more follow.
constexpr int LengthBitsPerByte = 7;
constexpr std::uint8_t LengthContinues = 0x80;
constexpr int MaxLengthBytes = 5;

} // namespace Quor::ObjectGraph::Format
