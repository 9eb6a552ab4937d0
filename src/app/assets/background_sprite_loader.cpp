/*
 * Turns a file name, row id or key name into a .png address and hands it to the icon loader. When
 * a lookup in the resource images yields nothing to load, ShowOwn runs and an empty subscription
 * is returned. That also ends an image's earlier request, so a slow old picture cannot arrive
 * afterwards.
 */
#include "app/assets/background_sprite_loader.h"

#include "masterdata/queries/tables.h"
#include "protocol/schema/resource_images.h"

namespace Quor {

namespace {

MasterData::ResourceImages Images() {
    return MasterUtility::GetTable<MasterData::ResourceImages>();
}

} // namespace

Subscription BackgroundSpriteLoader::LoadSprite(const IconTarget& target, const std::string& assetPath) {
    return _icons.LoadIcon(target, assetPath);
}

Subscription BackgroundSpriteLoader::GetBackground(const IconTarget& target, const std::string& fileName) {
    return LoadSprite(target, "AdvBg/" + fileName + ".png");
}

Subscription BackgroundSpriteLoader::GetBackground(const IconTarget& target, int id) {
    const MasterData::ResourceImage image = Images().Find(id);
    if (!image.IsValid()) {
        _icons.ShowOwn(target);
        return {};
    }
    return LoadSprite(target, "Assets/Application/AssetBundles/Images/" + image.AssetName() + ".png");
}

Subscription BackgroundSpriteLoader::GetBackgroundByResourceImages(const IconTarget& target,
                                                                   const std::string& keyName) {
    // Unlike in the lookup by id, the asset name here is the whole address but for its ending, so
    // no folder is put before it.
    const std::string assetName = Images().First(&MasterData::ResourceImage::Keyname, keyName).AssetName();
    if (assetName.empty()) {
        _icons.ShowOwn(target);
        return {};
    }
    return LoadSprite(target, assetName + ".png");
}

std::string BackgroundSpriteLoader::GetBgString(int id) {
    // Zero and negative ids give the empty text without a lookup.
    return id < 1 ? std::string() : Images().Find(id).Keyname();
}

} // namespace Quor
