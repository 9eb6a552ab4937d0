#pragma once

#include "base/shared.h"
#include "engine/math/vector.h"

#include <memory>
#include <string>
#include <string_view>

namespace Quor {

class Bitmap;
class Texture;

/// The widths of a sprite's edges that keep their size when it is drawn sliced,
/// in interface units.
struct SliceBorder {
    float left = 0;
    float bottom = 0;
    float right = 0;
    float top = 0;
};

/// A picture that can be drawn, shared by everyone who shows it. Nothing here
/// needs a graphics context, and a file's pixels are not decoded until it is
/// first drawn.
class Sprite {
public:
    Sprite(std::shared_ptr<Texture> texture, Vector2 naturalSize);

    /// The picture `content/pictures/<name>.svg`, such as "icons/coin". Everyone
    /// who asks for a name gets the same sprite. A missing or damaged one is a
    /// logged error and gives an empty pointer.
    static Shared<Sprite> Load(std::string_view name);
    /// A sprite from the bytes of a PNG or JPEG file. Damaged bytes are a logged
    /// error and give an empty pointer.
    static Shared<Sprite> Decode(std::string bytes, std::string_view name, float pixelsPerUnit = 1);
    static Shared<Sprite> FromBitmap(Bitmap bitmap);
    /// A render texture: a camera draws into it, and it is shown like any other
    /// sprite.
    static Shared<Sprite> CreateRenderTarget(Vector2Int pixels);

    const std::shared_ptr<Texture>& GetTexture() const { return _texture; }

    std::string name;
    /// In interface units: the size of the SVG source.
    Vector2 size;
    SliceBorder border;

private:
    std::shared_ptr<Texture> _texture;
};

} // namespace Quor
