#include "engine/render/pictures/sprite.h"

#include "base/log.h"
#include "engine/assets/content.h"
#include "engine/render/pictures/texture.h"
#include "engine/render/screen.h"

#include <atomic>
#include <map>

namespace Quor {
namespace {

constexpr float PackedPixelsPerUnit = 2;
/// In pixels: about one to an interface unit.
constexpr int WidestScreenForHalves = 780;
constexpr std::string_view Extension = ".png";

/// A name is looked for among the pictures first, and then taken as a path in the content. Either way, what came with
/// the game goes before what a bundle brings.
std::string PathOf(std::string_view name) {
    const std::string file = std::string(name) + std::string(name.ends_with(Extension) ? "" : Extension);
    const std::string picture = "pictures/" + file;
    return Content::IsShipped(picture) || (!Content::IsShipped(file) && Content::Exists(picture)) ? picture : file;
}

/// The packer's smaller copy of a wide picture, if it has made one and the screen is too small to need more.
std::shared_ptr<Texture> LoadHalf(const std::string& path) {
    const std::string halfPath = "halves/" + path;
    if (Screen::Size().x > WidestScreenForHalves || !Content::IsShipped(halfPath)) {
        return nullptr;
    }
    const Shared<Sprite> half = Sprite::Decode(Content::Read(halfPath), halfPath);
    return half ? half->GetTexture() : nullptr;
}

/// Of all picture files in use, once they are decoded. Bundles come from a server that may want to fill the memory.
constexpr std::int64_t LargestSizeOfAll = std::int64_t{1} << 30;
std::atomic<std::int64_t> sizeOfAll = 0;

/// Null when it is too much.
std::shared_ptr<Texture> MakeTexture(Vector2Int pixels, std::string bytes, std::string_view name,
                                     std::shared_ptr<Texture> half) {
    const std::int64_t size = std::int64_t{sizeof(Pixel)} * pixels.x * pixels.y;
    const auto release = [size](Texture* texture) {
        delete texture;
        sizeOfAll -= size;
    };
    if ((sizeOfAll += size) > LargestSizeOfAll) {
        sizeOfAll -= size;
        return nullptr;
    }
    return {new Texture(pixels, std::move(bytes), std::string(name), std::move(half)), release};
}

Shared<Sprite> MakeSprite(std::string bytes, std::string_view name, float pixelsPerUnit,
                          std::shared_ptr<Texture> half) {
    const std::optional<Vector2Int> pixels = Bitmap::DecodeSize(bytes);
    if (!pixels) {
        Log::Error("The picture " + std::string(name) + " is damaged");
        return nullptr;
    }
    auto texture = MakeTexture(*pixels, std::move(bytes), name, std::move(half));
    if (!texture) {
        Log::Error("There is no memory for the picture " + std::string(name));
        return nullptr;
    }
    const Shared<Sprite> sprite = MakeShared<Sprite>(std::move(texture), ToVector2(*pixels) / pixelsPerUnit);
    sprite->name = name;
    return sprite;
}

} // namespace

Sprite::Sprite(std::shared_ptr<Texture> texture, Vector2 naturalSize)
    : size(naturalSize), _texture(std::move(texture)) {}

Shared<Sprite> Sprite::Load(std::string_view name) {
    static std::map<std::string, std::weak_ptr<Sprite>> loaded;
    const std::string path = PathOf(name);
    if (!Content::Exists(path)) {
        Log::Error("There is no picture " + std::string(name));
        return nullptr;
    }
    std::weak_ptr<Sprite>& entry = loaded[path];
    if (std::shared_ptr<Sprite> sprite = entry.lock()) {
        return Shared<Sprite>(std::move(sprite));
    }
    const Shared<Sprite> sprite = MakeSprite(Content::Read(path), name, PackedPixelsPerUnit, LoadHalf(path));
    entry = sprite.Pointer();
    return sprite;
}

Shared<Sprite> Sprite::Decode(std::string bytes, std::string_view name, float pixelsPerUnit) {
    return MakeSprite(std::move(bytes), name, pixelsPerUnit, nullptr);
}

Shared<Sprite> Sprite::FromBitmap(Bitmap bitmap) {
    const Vector2 pixels = ToVector2(bitmap.Size());
    return MakeShared<Sprite>(std::make_shared<Texture>(std::move(bitmap)), pixels);
}

Shared<Sprite> Sprite::CreateRenderTarget(Vector2Int pixels) {
    pixels = {std::max(pixels.x, 1), std::max(pixels.y, 1)};
    return MakeShared<Sprite>(std::make_shared<Texture>(pixels), ToVector2(pixels));
}

} // namespace Quor
