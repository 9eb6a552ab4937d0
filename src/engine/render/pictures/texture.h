#pragma once

#include "engine/math/rect.h"
#include "engine/render/pictures/bitmap.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace Quor {

class Texture;

/// Where a picture lies within a texture.
struct AtlasRegion {
    std::shared_ptr<Texture> texture;
    Vector2 bottomLeft;
    Vector2 topRight;

    /// The texture coordinate of a point given in fractions of the picture.
    Vector2 At(Vector2 fraction) const { return bottomLeft + Scale(topRight - bottomLeft, fraction); }
};

/// A picture to be copied into a texture, where its top left corner goes to a pixel.
struct Patch {
    Vector2Int corner;
    Bitmap pixels;
};

/// The pixels behind a sprite or an atlas page. The graphics device keeps a copy of its own of those it draws.
class Texture : public std::enable_shared_from_this<Texture> {
public:
    explicit Texture(Bitmap pixels);
    /// Made of patches, which only the graphics device keeps.
    Texture(Vector2Int size, std::vector<Patch> patches);
    /// Keeps a picture file, to decode it when it is first drawn. A large one is begun at once, on another thread,
    /// unless it comes with a `half` of its resolution that is expected to do.
    Texture(Vector2Int size, std::string encoded, std::string name, std::shared_ptr<Texture> half = nullptr);
    /// A render target, whose pixels exist only on the graphics device.
    explicit Texture(Vector2Int size);

    Vector2Int Size() const { return _size; }
    bool IsRenderTarget() const { return _isRenderTarget; }
    /// Empty for a texture made of patches.
    const Bitmap& Pixels();
    /// Frees the pixels of a picture file, which is decoded again if they are wanted.
    void ReleasePixels();

    void Add(Patch patch) { _patches.push_back(std::move(patch)); }
    std::vector<Patch> TakePatches() { return std::exchange(_patches, {}); }

    /// The picture at the resolution that suits a size on screen; in the atlas, if it is small.
    AtlasRegion RegionFor(Vector2 drawnPixels);
    /// For a render target: whether anything was to show it since it was last drawn.
    bool IsNeeded() const { return _neededShare > 0; }
    /// For a render target: as much of its size as the latest uses need.
    Vector2Int TakeNeededSize();

    /// Differs between textures, and changes whenever what is shown of this one may look different.
    std::uint64_t Version() const { return _version; }
    void RenewVersion() { _version = ++_latestVersion; }

    /// A large part through which nothing shows, in texture coordinates; empty if none is known.
    Rect OpaqueCore();
    /// For a render target, whose pixels cannot be looked at.
    void SetOpaque(bool isOpaque) { _opaqueCore = isOpaque ? Rect{0, 0, 1, 1} : Rect(); }

private:
    void Decode();
    Texture& Half();

    static inline std::uint64_t _latestVersion = 0;

    Vector2Int _size;
    std::uint64_t _version = ++_latestVersion;
    bool _isRenderTarget = false;
    float _neededShare = 0;
    Vector2Int _neededSize;
    std::function<std::optional<Bitmap>()> _decode;
    std::shared_ptr<const std::string> _encoded;
    std::string _name;
    Bitmap _pixels;
    std::vector<Patch> _patches;
    std::optional<Rect> _opaqueCore;
    std::shared_ptr<Texture> _half;
    /// Where the atlas has a copy, until it starts afresh.
    std::weak_ptr<Texture> _atlasPage;
    Vector2 _atlasBottomLeft;
    Vector2 _atlasTopRight;
    int _atlasGeneration = 0;
};

} // namespace Quor
