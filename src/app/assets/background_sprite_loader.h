#pragma once

#include "app/assets/icon_loader.h"

namespace Quor {

/// Loads banners and backgrounds, mostly by rows of the resource images. Get it from `GameManager::BgLoader`.
class BackgroundSpriteLoader {
public:
    explicit BackgroundSpriteLoader(Ref<ImageLoader> loader) : _icons(std::move(loader)) {}

    Subscription LoadSprite(const IconTarget& target, const std::string& assetPath);
    /// A story background.
    Subscription GetBackground(const IconTarget& target, const std::string& fileName);
    /// For these two, an image without such a row shows its template's own picture.
    Subscription GetBackground(const IconTarget& target, int id);
    Subscription GetBackgroundByResourceImages(const IconTarget& target, const std::string& keyName);

    /// The key name of a row, or the empty text.
    static std::string GetBgString(int id);

private:
    IconLoader _icons;
};

} // namespace Quor
