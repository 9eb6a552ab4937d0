#include "engine/render/pictures/bitmap.h"

#include <png.h>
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

Pixel Premultiplied(Pixel pixel) {
    const auto scale = [alpha = int{pixel.a}](int channel) {
        return static_cast<std::uint8_t>((channel * alpha + Opaque / 2) / Opaque);
    };
    return {scale(pixel.r), scale(pixel.g), scale(pixel.b), pixel.a};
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

bool IsPng(std::string_view bytes) {
    return bytes.starts_with("\x89PNG");
}

bool IsJpeg(std::string_view bytes) {
    return bytes.starts_with("\xFF\xD8");
}

/// Straight into the pixels, which have the given size; false when the bytes are damaged.
bool ReadPng(std::string_view bytes, Vector2Int size, Pixel* pixels) {
    png_image picture{};
    picture.version = PNG_IMAGE_VERSION;
    if (png_image_begin_read_from_memory(&picture, bytes.data(), bytes.size()) == 0) {
        return false;
    }
    picture.format = PNG_FORMAT_RGBA;
    const bool fits = static_cast<int>(picture.width) == size.x && static_cast<int>(picture.height) == size.y;
    if (!fits) {
        png_image_free(&picture);
        return false;
    }
    return png_image_finish_read(&picture, nullptr, pixels, 0, nullptr) != 0;
}

bool ReadJpeg(std::string_view bytes, Pixel* pixels) {
    Vector2Int size;
    const std::unique_ptr<stbi_uc, decltype(&stbi_image_free)> decoded(
        stbi_load_from_memory(FileData(bytes), static_cast<int>(bytes.size()), &size.x, &size.y, nullptr, Channels),
        stbi_image_free);
    if (!decoded) {
        return false;
    }
    std::copy_n(reinterpret_cast<const Pixel*>(decoded.get()), size.x * size.y, pixels);
    return true;
}

} // namespace

Pixel Pixel::From(Color color) {
    const float alpha = Clamp01(color.a);
    return {ToByte(color.r * alpha), ToByte(color.g * alpha), ToByte(color.b * alpha), ToByte(alpha)};
}

Bitmap::Bitmap(Vector2Int size, Pixel fill) : _size(size), _pixels(static_cast<std::size_t>(size.x * size.y), fill) {}

std::optional<Vector2Int> Bitmap::DecodeSize(std::string_view bytes) {
    if (bytes.size() > INT_MAX || !(IsPng(bytes) || IsJpeg(bytes))) {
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
    const std::optional<Vector2Int> size = DecodeSize(bytes);
    if (!size) {
        return std::nullopt;
    }
    Bitmap bitmap(*size);
    Pixel* pixels = bitmap._pixels.data();
    if (!(IsPng(bytes) ? ReadPng(bytes, *size, pixels) : ReadJpeg(bytes, pixels))) {
        return std::nullopt;
    }
    std::ranges::transform(bitmap._pixels, pixels, Premultiplied);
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

} // namespace Quor
