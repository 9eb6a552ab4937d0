#pragma once

#include "engine/math/color.h"
#include "engine/math/vector.h"
#include "engine/render/pictures/large_pages.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Quor {

/// One pixel, its colour premultiplied by its alpha.
struct Pixel {
    std::uint8_t r = 0;
    std::uint8_t g = 0;
    std::uint8_t b = 0;
    std::uint8_t a = 0;

    static Pixel From(Color color);
    static Pixel White(std::uint8_t coverage) { return {coverage, coverage, coverage, coverage}; }
    bool operator==(const Pixel&) const = default;
};

/// Pixels in memory, top row first.
class Bitmap {
public:
    Bitmap() = default;
    explicit Bitmap(Vector2Int size, Pixel fill = {});

    /// Reads a PNG or JPEG file's bytes; nothing when they are damaged or the
    /// picture is absurdly large.
    static std::optional<Bitmap> Decode(std::string_view bytes);
    /// The size that `Decode` would give, from the file's header alone.
    static std::optional<Vector2Int> DecodeSize(std::string_view bytes);
    std::string EncodePng() const;

    Vector2Int Size() const { return _size; }
    Pixel& At(int x, int y) { return _pixels[Index(x, y)]; }
    const Pixel& At(int x, int y) const { return _pixels[Index(x, y)]; }
    /// All rows, or null when there are none.
    const Pixel* Data() const { return _pixels.empty() ? nullptr : _pixels.data(); }

    /// Half as wide and high, rounded up.
    Bitmap Halved() const;

private:
    std::size_t Index(int x, int y) const { return static_cast<std::size_t>(y * _size.x + x); }

    Vector2Int _size;
    std::vector<Pixel, LargePages<Pixel>> _pixels;
};

} // namespace Quor
