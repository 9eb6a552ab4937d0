#include "engine/render/pictures/texture.h"

#include "base/log.h"
#include "engine/render/pictures/atlas.h"

#include <algorithm>
#include <cmath>
#include <future>
#include <utility>

namespace Quor {
namespace {

/// A picture is halved while it has this many pixels for each one on screen. Plain bilinear filtering is then enough,
/// which costs a software rasteriser far less than mipmaps do.
constexpr float HalvingRatio = 1.9F;
constexpr int SmallestHalvedSide = 8;
/// From this many pixels on, decoding would hold a frame up.
constexpr int SlowToDecode = 256 * 512;
/// A render target's resolution changes in steps, so that a picture that grows does not need a new one every frame.
constexpr float ResolutionSteps = 8;

auto BeginDecoding(std::shared_ptr<const std::string> encoded, std::launch when) {
    auto decoding = std::async(when, [encoded = std::move(encoded)] { return Bitmap::Decode(*encoded); });
    return [result = std::make_shared<decltype(decoding)>(std::move(decoding))] { return result->get(); };
}

/// The opaque run through the middle of the picture, grown up and down as far as it stays opaque. It keeps a pixel away
/// from what is not, because filtering reaches that far.
Rect FindOpaqueCore(const Bitmap& picture) {
    const Vector2Int size = picture.Size();
    const auto isOpaque = [](Pixel pixel) { return pixel.a == UINT8_MAX; };
    const auto lastWhere = [](int from, int step, int count, const auto& holds) {
        while (from + step >= 0 && from + step < count && holds(from + step)) {
            from += step;
        }
        return from == 0 || from == count - 1 ? from : from - step;
    };
    const Vector2Int middle{size.x / 2, size.y / 2};
    const auto isOpaqueColumn = [&](int x) { return isOpaque(picture.At(x, middle.y)); };
    const int left = lastWhere(middle.x, -1, size.x, isOpaqueColumn);
    const int right = lastWhere(middle.x, 1, size.x, isOpaqueColumn);
    if (!isOpaqueColumn(middle.x) || left >= right) {
        return {};
    }
    const auto isOpaqueRow = [&](int y) {
        return std::all_of(&picture.At(std::max(left - 1, 0), y), &picture.At(std::min(right + 1, size.x - 1), y) + 1,
                           isOpaque);
    };
    const auto inFractions = [&](int x, int y) { return Scale(ToVector2({x, y}), {1.0F / size.x, 1.0F / size.y}); };
    return Rect::FromMinMax(inFractions(left, lastWhere(middle.y, -1, size.y, isOpaqueRow)),
                            inFractions(right + 1, lastWhere(middle.y, 1, size.y, isOpaqueRow) + 1));
}

} // namespace

Texture::Texture(Bitmap pixels) : _size(pixels.Size()), _pixels(std::move(pixels)) {}

Texture::Texture(Vector2Int size, std::vector<Patch> patches)
    : _size(size), _patches(std::move(patches)), _opaqueCore(Rect()) {}

Texture::Texture(Vector2Int size, std::string encoded, std::string name, std::shared_ptr<Texture> half)
    : _size(size), _name(std::move(name)), _half(std::move(half)) {
    _encoded = std::make_shared<const std::string>(std::move(encoded));
    _decode =
        BeginDecoding(_encoded, size.x * size.y >= SlowToDecode && !_half ? std::launch::async : std::launch::deferred);
}

Texture::Texture(Vector2Int size) : _size(size), _isRenderTarget(true), _neededSize(size), _opaqueCore(Rect()) {}

const Bitmap& Texture::Pixels() {
    if (_decode) {
        Decode();
    }
    return _pixels;
}

void Texture::ReleasePixels() {
    if (_encoded && !_decode) {
        OpaqueCore(); // Found now, while there are pixels to look at.
        _pixels = {};
        _decode = BeginDecoding(_encoded, std::launch::deferred);
    }
}

void Texture::Decode() {
    std::optional<Bitmap> decoded = std::exchange(_decode, nullptr)();
    if (!decoded) {
        Log::Error("The picture " + _name + " is damaged");
        _encoded = nullptr;
    }
    _pixels = decoded ? std::move(*decoded) : Bitmap(_size);
}

Rect Texture::OpaqueCore() {
    if (!_opaqueCore) {
        _opaqueCore = FindOpaqueCore(Pixels());
    }
    return *_opaqueCore;
}

Texture& Texture::Half() {
    if (!_half) {
        _half = std::make_shared<Texture>(Pixels().Halved());
        ReleasePixels();
    }
    return *_half;
}

Vector2Int Texture::TakeNeededSize() {
    if (const float needed = std::exchange(_neededShare, 0); needed > 0) {
        const Vector2 size = ToVector2(_size) * std::min(std::ceil(needed * ResolutionSteps) / ResolutionSteps, 1.0F);
        _neededSize = {CeilToInt(size.x), CeilToInt(size.y)};
    }
    return _neededSize;
}

AtlasRegion Texture::RegionFor(Vector2 drawnPixels) {
    const Vector2 size = ToVector2(_size);
    if (_isRenderTarget) {
        _neededShare = std::max({_neededShare, drawnPixels.x / size.x, drawnPixels.y / size.y});
        return {shared_from_this(), {0, 1}, {1, 0}};
    }
    const bool isTooFine = size.x >= drawnPixels.x * HalvingRatio && size.y >= drawnPixels.y * HalvingRatio;
    if (isTooFine && std::min(_size.x, _size.y) > SmallestHalvedSide) {
        return Half().RegionFor(drawnPixels);
    }
    if (std::max(_size.x, _size.y) > Atlas::LargestSprite) {
        return {shared_from_this(), {0, 1}, {1, 0}};
    }
    if (_atlasGeneration != Atlas::Instance().Generation()) {
        const AtlasRegion region = Atlas::Instance().Add(Pixels());
        _atlasGeneration = Atlas::Instance().Generation();
        _atlasPage = region.texture;
        _atlasBottomLeft = region.bottomLeft;
        _atlasTopRight = region.topRight;
    }
    return {_atlasPage.lock(), _atlasBottomLeft, _atlasTopRight};
}

} // namespace Quor
