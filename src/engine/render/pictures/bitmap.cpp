#include "engine/render/pictures/bitmap.h"

#include <stb/stb_image.h>
#include <stb/stb_image_write.h>

#include <algorithm>
#include <climits>
#include <memory>

namespace Quor {
namespace {

constexpr int Channels = 4;
constexpr int LargestSide = 8192;
constexpr int Opaque = UINT8_MAX;

std::uint8_t ToByte(float channel) {
    return static_cast<std::uint8_t>(Clamp01(channel) * Opaque + 0.5F);
}

Pixel Premultiplied(const stbi_uc* source) {
    const int alpha = source[3];
    const auto scale = [alpha](int channel) {
        return static_cast<std::uint8_t>((channel * alpha + Opaque / 2) / Opaque);
    };
    return {scale(source[0]), scale(source[1]), scale(source[2]), source[3]};
}

Pixel Straight(Pixel pixel) {
    if (pixel.a == 0) {
        return {};
    }
    const auto scale = [pixel](int channel) {
        return static_cast<std::uint8_t>(std::min(channel * Opaque / pixel.a, Opaque));
    };
    return {scale(pixel.r), scale(pixel.g), scale(pixel.b), pixel.a};
}

Pixel Average(Pixel a, Pixel b, Pixel c, Pixel d) {
    const auto mean = [&](std::uint8_t Pixel::* channel) {
        return static_cast<std::uint8_t>((a.*channel + b.*channel + c.*channel + d.*channel + 2) / 4);
    };
    return {mean(&Pixel::r), mean(&Pixel::g), mean(&Pixel::b), mean(&Pixel::a)};
}

const stbi_uc* FileData(std::string_view bytes) {
    return reinterpret_cast<const stbi_uc*>(bytes.data());
}

/// The decoder knows more formats, but these are the only ones the game uses.
bool IsPngOrJpeg(std::string_view bytes) {
    return bytes.starts_with("\x89PNG") || bytes.starts_with("\xFF\xD8");
}

} // namespace

Pixel Pixel::From(Color color) {
    const float alpha = Clamp01(color.a);
    return {ToByte(color.r * alpha), ToByte(color.g * alpha), ToByte(color.b * alpha), ToByte(alpha)};
}

Bitmap::Bitmap(Vector2Int size, Pixel fill) : _size(size), _pixels(static_cast<std::size_t>(size.x * size.y), fill) {}

std::optional<Vector2Int> Bitmap::DecodeSize(std::string_view bytes) {
    if (bytes.size() > INT_MAX || !IsPngOrJpeg(bytes)) {
        return std::nullopt;
    }
    Vector2Int size;
    const bool read =
        stbi_info_from_memory(FileData(bytes), static_cast<int>(bytes.size()), &size.x, &size.y, nullptr) != 0;
    if (!read || std::min(size.x, size.y) < 1 || std::max(size.x, size.y) > LargestSide) {
        return std::nullopt;
    }
    return size;
}

std::optional<Bitmap> Bitmap::Decode(std::string_view bytes) {
    if (!DecodeSize(bytes)) {
        return std::nullopt;
    }
    Vector2Int size;
    const std::unique_ptr<stbi_uc, decltype(&stbi_image_free)> decoded(
        stbi_load_from_memory(FileData(bytes), static_cast<int>(bytes.size()), &size.x, &size.y, nullptr, Channels),
        stbi_image_free);
    if (!decoded) {
        return std::nullopt;
    }
    Bitmap bitmap(size);
    const stbi_uc* source = decoded.get();
    for (Pixel& pixel : bitmap._pixels) {
        pixel = Premultiplied(source);
        source += Channels;
    }
    return bitmap;
}

std::string Bitmap::EncodePng() const {
    std::vector<Pixel> straight(_pixels.size());
    std::transform(_pixels.begin(), _pixels.end(), straight.begin(), Straight);
    std::string png;
    const auto append = [](void* output, void* data, int length) {
        static_cast<std::string*>(output)->append(static_cast<const char*>(data), static_cast<std::size_t>(length));
    };
    stbi_write_png_to_func(append, &png, _size.x, _size.y, Channels, straight.data(), _size.x * Channels);
    return png;
}

Bitmap Bitmap::Halved() const {
    Bitmap half({(_size.x + 1) / 2, (_size.y + 1) / 2});
    for (int y = 0; y < half._size.y; ++y) {
        const Pixel* upper = &At(0, 2 * y);
        const Pixel* lower = &At(0, std::min(2 * y + 1, _size.y - 1));
        Pixel* row = &half.At(0, y);
        for (int x = 0; x < half._size.x; ++x) {
            const int right = std::min(2 * x + 1, _size.x - 1);
            row[x] = Average(upper[2 * x], upper[right], lower[2 * x], lower[right]);
        }
    }
    return half;
}

void Bitmap::FlipVertically() {
    for (int y = 0; y < _size.y / 2; ++y) {
        std::swap_ranges(&At(0, y), &At(0, y) + _size.x, &At(0, _size.y - 1 - y));
    }
}

} // namespace Quor
