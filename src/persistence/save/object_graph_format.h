#pragma once

#include <bit>
#include <cstdint>

/// The tags that the payload's reader and writer share.
namespace Quor::ObjectGraph::Format {

static_assert(std::endian::native == std::endian::little, "numbers are copied to and from the file as they are");

enum class Tag : std::uint8_t {
    StreamHeader = 0,
    ClassWithMembersAndTypes = 5,
    String = 6,
    TypedPrimitive = 8,
    Reference = 9,
    Null = 10,
    MessageEnd = 11,
    Library = 12,
    PrimitiveArray = 15,
    ObjectArray = 16,
};

/// A primitive member is stored bare; any other member is a record with a tag of its own.
enum class MemberKind : std::uint8_t { Primitive = 0, String = 1, Object = 2 };

enum class Primitive : std::uint8_t { Boolean = 1, Int32 = 8, Single = 11, DateTime = 13 };

constexpr std::int32_t NoHeader = -1;
constexpr std::int32_t MajorVersion = 1;
constexpr std::int32_t MinorVersion = 0;

/// The length of a text is stored seven bits to a byte, lowest first; the top bit says that more follow.
constexpr int LengthBitsPerByte = 7;
constexpr std::uint8_t LengthContinues = 0x80;
constexpr int MaxLengthBytes = 5;

} // namespace Quor::ObjectGraph::Format
