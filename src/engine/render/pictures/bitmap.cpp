#include "engine/render/pictures/bitmap.h"

#include <png.h>
#include <turbojpeg.h>

#include <algorithm>
#include <memory>

namespace Quor {
namespace {

constexpr int LargestSide = 8192;
/// Of one bit each, at deflate's best. A file that claims more is cut off, and no memory is taken for it.
constexpr std::size_t MostPixelsPerByte = 8 * 1032;
/// Of a JPEG. Few have more than ten, and some bytes are enough to send each over the whole picture.
constexpr int MostScans = 30;
constexpr int Opaque = UINT8_MAX;

/// What is not a number becomes 0.
std::uint8_t ToByte(float channel) {
    return static_cast<std::uint8_t>((channel > 0 ? std::min(channel, 1.0F) : 0) * Opaque + 0.5F);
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

bool IsPng(std::string_view bytes) {
    return bytes.starts_with("\x89PNG");
}

bool IsJpeg(std::string_view bytes) {
    return bytes.starts_with("\xFF\xD8");
}

std::uint32_t ReadPngNumber(std::string_view bytes, std::size_t at) {
    return png_get_uint_32(reinterpret_cast<png_const_bytep>(bytes.substr(at, sizeof(std::uint32_t)).data()));
}

/// Zero when there is none.
Vector2Int ReadPngSize(std::string_view bytes) {
    constexpr std::size_t WidthAt = 16;
    constexpr std::size_t HeightAt = 20;
    if (bytes.size() < HeightAt + sizeof(std::uint32_t)) {
        return {};
    }
    return {static_cast<int>(ReadPngNumber(bytes, WidthAt)), static_cast<int>(ReadPngNumber(bytes, HeightAt))};
}

/// The file without its texts and the like, which libpng would unpack: three megabytes can hold as many gigabytes.
std::string BarePng(std::string_view file) {
    constexpr std::size_t SignatureSize = 8;
    constexpr std::size_t FrameSize = 12; // Of each chunk: its size, its type and its checksum.
    constexpr std::size_t TypeAt = 4;
    std::string bare(file.substr(0, SignatureSize));
    for (file.remove_prefix(bare.size()); file.size() >= FrameSize;) {
        const std::string_view chunk = file.substr(0, FrameSize + ReadPngNumber(file, 0));
        const std::string_view type = chunk.substr(TypeAt, 4);
        const bool isCritical = type.front() >= 'A' && type.front() <= 'Z';
        if (isCritical || type == "tRNS" || type == "gAMA" || type == "sRGB") {
            bare += chunk;
        }
        file.remove_prefix(chunk.size());
    }
    return bare;
}

/// Straight into the pixels, which have the given size; false when the bytes are damaged.
bool ReadPng(std::string_view bytes, Vector2Int size, Pixel* pixels) {
    const std::string bare = BarePng(bytes);
    png_image picture{.version = PNG_IMAGE_VERSION};
    if (png_image_begin_read_from_memory(&picture, bare.data(), bare.size()) == 0) {
        return false;
    }
    if (Vector2Int(static_cast<int>(picture.width), static_cast<int>(picture.height)) != size) {
        png_image_free(&picture);
        return false;
    }
    picture.format = PNG_FORMAT_RGBA;
    picture.flags |= PNG_IMAGE_FLAG_16BIT_sRGB;
    return png_image_finish_read(&picture, nullptr, pixels, 0, nullptr) != 0;
}

class JpegReader {
public:
    explicit JpegReader(std::string_view bytes) : _bytes(bytes) {
        // An unusual sampling counts as an error here, but can be read. The size stays zero when the header cannot.
        int sampling = 0;
        tjDecompressHeader3(_reader.get(), Data(), bytes.size(), &_size.x, &_size.y, &sampling, &_colors);
        if (CountScans() > MostScans) {
            _size = {};
        }
    }

    Vector2Int Size() const { return _size; }

    /// As `ReadPng`, but small faults are passed over, since many cameras and programs make them.
    bool Read(Pixel* pixels) {
        const bool isForPrint = _colors == TJCS_CMYK || _colors == TJCS_YCCK;
        const int result = tjDecompress2(_reader.get(), Data(), _bytes.size(), reinterpret_cast<std::uint8_t*>(pixels),
                                         _size.x, 0, _size.y, isForPrint ? TJPF_CMYK : TJPF_RGBA, 0);
        if (isForPrint) {
            std::for_each_n(pixels, _size.x * _size.y, [](Pixel& inks) { inks = FromInks(inks); });
        }
        return result == 0 || tjGetErrorCode(_reader.get()) == TJERR_WARNING;
    }

private:
    /// Each channel says how much light its ink lets through, and the fourth, black, dims the others.
    static Pixel FromInks(Pixel inks) {
        const Pixel dimmed = Premultiplied(inks);
        return {dimmed.r, dimmed.g, dimmed.b, Opaque};
    }

    /// The picture's own: thumbnails inside it and files behind it, as phones add them, have theirs.
    int CountScans() const {
        constexpr int FirstSegment = 0xC0;
        constexpr int FirstRestart = 0xD0;
        constexpr int End = 0xD9;
        constexpr int Scan = 0xDA;
        constexpr std::size_t HeaderSize = 4;
        int count = 0;
        std::size_t at = 0;
        while ((at = _bytes.find('\xFF', at)) != std::string_view::npos && at + HeaderSize <= _bytes.size()) {
            const std::uint8_t* header = Data() + at;
            const int marker = header[1];
            if (marker == End) {
                break;
            }
            count += marker == Scan ? 1 : 0;
            // The others stand alone, or are pixels.
            const bool isSegment =
                marker >= FirstSegment && marker < UINT8_MAX && (marker < FirstRestart || marker > End);
            at += isSegment ? 2 + (header[2] << 8 | header[3]) : 1;
        }
        return count;
    }

    const std::uint8_t* Data() const { return reinterpret_cast<const std::uint8_t*>(_bytes.data()); }

    std::string_view _bytes;
    std::unique_ptr<void, decltype(&tjDestroy)> _reader{tjInitDecompress(), tjDestroy};
    Vector2Int _size;
    int _colors = 0;
};

} // namespace

Pixel Pixel::From(Color color) {
    const float alpha = Clamp01(color.a);
    return {ToByte(color.r * alpha), ToByte(color.g * alpha), ToByte(color.b * alpha), ToByte(alpha)};
}

Bitmap::Bitmap(Vector2Int size, Pixel fill) : _size(size), _pixels(static_cast<std::size_t>(size.x * size.y), fill) {}

std::optional<Vector2Int> Bitmap::DecodeSize(std::string_view bytes) {
    const Vector2Int size = IsPng(bytes) ? ReadPngSize(bytes) : IsJpeg(bytes) ? JpegReader(bytes).Size() : Vector2Int();
    const bool isUsable = std::min(size.x, size.y) >= 1 && std::max(size.x, size.y) <= LargestSide &&
                          static_cast<std::size_t>(size.x * size.y) / MostPixelsPerByte <= bytes.size();
    return isUsable ? std::optional(size) : std::nullopt;
}

std::optional<Bitmap> Bitmap::Decode(std::string_view bytes) {
    const std::optional<Vector2Int> size = DecodeSize(bytes);
    if (!size) {
        return std::nullopt;
    }
    Bitmap bitmap(*size);
    Pixel* pixels = bitmap._pixels.data();
    if (!(IsPng(bytes) ? ReadPng(bytes, *size, pixels) : JpegReader(bytes).Read(pixels))) {
        return std::nullopt;
    }
    std::ranges::transform(bitmap._pixels, pixels, Premultiplied);
    return bitmap;
}

std::string Bitmap::EncodePng() const {
    std::vector<Pixel> straight(_pixels.size());
    std::transform(_pixels.begin(), _pixels.end(), straight.begin(), Straight);
    png_image picture{.version = PNG_IMAGE_VERSION,
                      .width = static_cast<png_uint_32>(_size.x),
                      .height = static_cast<png_uint_32>(_size.y),
                      .format = PNG_FORMAT_RGBA,
                      .flags = PNG_IMAGE_FLAG_FAST};
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(picture);
    std::string png(size, '\0');
    png_image_write_to_memory(&picture, png.data(), &size, 0, straight.data(), 0, nullptr);
    png.resize(size);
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
