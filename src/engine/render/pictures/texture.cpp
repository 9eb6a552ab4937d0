#include "engine/render/pictures/texture.h"

#include <algorithm>
#include <cmath>
#include <future>
#include <utility>

#include "base/log.h"
#include "engine/render/pictures/atlas.h"

namespace Quor {
namespace {

/// A picture is halved while it has this many pixels for each one on screen. Plain bilinear filtering is then enough,
/// which costs a software rasteriser far less than mipmaps do.
constexpr float HalvingRatio = 1.9F;
constexpr int SmallestHalvedSide = 8;
/// From this many pixels on, decoding would hold a frame up.
constexpr int SlowToDecode = 512 * 512;
/// A render target's resolution changes in steps, so that a picture that grows does not need a new one every frame.
constexpr float ResolutionSteps = 8;

} // namespace

Texture::Texture(Bitmap pixels) : _size(pixels.Size()), _pixels(std::move(pixels)) {}

Texture::Texture(Vector2Int size, Bitmap topRows) : _size(size), _pixels(std::move(topRows)) {}

Texture::Texture(Vector2Int size, std::string encoded, std::string name) : _size(size), _name(std::move(name)) {
    const auto when = size.x * size.y >= SlowToDecode ? std::launch::async : std::launch::deferred;
    auto decoding = std::async(when, [encoded = std::move(encoded)] { return Bitmap::Decode(encoded); });
    _decode = [result = std::make_shared<decltype(decoding)>(std::move(decoding))] { return result->get(); };
}

Texture::Texture(Vector2Int size) : _size(size), _isRenderTarget(true) {}

const Bitmap& Texture::Pixels() {
    if (_decode) {
        Decode();
    }
    return _pixels;
}

void Texture::Decode() {
    std::optional<Bitmap> decoded = std::exchange(_decode, nullptr)();
    if (!decoded) {
        Log::Error("The picture " + _name + " is damaged");
    }
    _pixels = decoded ? std::move(*decoded) : Bitmap(_size);
}

Bitmap& Texture::Change(RowRange rows) {
    _pixels.GrowTo(rows.first + rows.count, _size.y);
    if (_changedRows.count == 0) {
        _changedRows = rows;
        return _pixels;
    }
    const int first = std::min(_changedRows.first, rows.first);
    const int end = std::max(_changedRows.first + _changedRows.count, rows.first + rows.count);
    _changedRows = {first, end - first};
    return _pixels;
}

RowRange Texture::TakeChangedRows() {
    return std::exchange(_changedRows, {});
}

Texture& Texture::Half() {
    if (!_half) {
        _half = std::make_shared<Texture>(Pixels().Halved());
    }
    return *_half;
}

Vector2Int Texture::TakeNeededSize() {
    const float needed = std::exchange(_neededShare, 0);
    if (needed <= 0 || needed >= 1) {
        return _size;
    }
    const Vector2 size = ToVector2(_size) * (std::ceil(needed * ResolutionSteps) / ResolutionSteps);
    return {CeilToInt(size.x), CeilToInt(size.y)};
}

AtlasRegion Texture::RegionFor(Vector2 drawnPixels) {
    const Vector2 size = ToVector2(_size);
    if (_isRenderTarget) {
        _neededShare = std::max({_neededShare, drawnPixels.x / size.x, drawnPixels.y / size.y});
        return {shared_from_this(), {0, 0}, {1, 1}};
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
