/*
 * Builds the addresses of icons and routes each loaded sprite into an image, a sprite renderer or
 * a callback. The named loaders only work out the address, then meet in LoadIcon, which asks the
 * image loader for the picture. For targets with a node, a component on that node holds the latest
 * request, and LoadIcon and ShowOwn share it. Callback targets have no node, so a new request does
 * not end an earlier one.
 */
#include "app/assets/icon_loader.h"

#include "app/assets/image_loader.h"
#include "base/format.h"
#include "engine/render/world/sprite_renderer.h"
#include "engine/ui/graphics/image.h"
#include "masterdata/queries/items.h"
#include "protocol/schema/items.h"

namespace Quor {

namespace {

/// Remembers the latest request of a node's picture, so that a slow earlier one cannot overwrite it.
class LatestIconRequest final : public Component {
public:
    Subscription Request;
    /// What an image showed before the first one.
    Shared<Sprite> Own;
    FIELDS(Own)
};

} // namespace

IconTarget::IconTarget(Ref<Image> image, std::function<void()> onLoad)
    : _owner(image), _node(image->GetNode()), _image(image) {
    // The image is enabled even when a failed load delivers an empty sprite. The callback runs
    // then too, and also when ShowOwn puts the template's picture back.
    _show = [image, onLoad = std::move(onLoad)](Shared<Sprite> sprite) {
        image->SetSprite(std::move(sprite));
        image->SetEnabled(true);
        if (onLoad) {
            onLoad();
        }
    };
}

IconTarget::IconTarget(Ref<SpriteRenderer> renderer) : _owner(renderer), _node(renderer->GetNode()) {
    _show = [renderer](Shared<Sprite> sprite) { renderer->Picture = std::move(sprite); };
}

IconTarget::IconTarget(Owner owner, std::function<void(Shared<Sprite>)> onLoad)
    : _owner(std::move(owner)), _show(std::move(onLoad)) {}

Subscription IconLoader::LoadIcon(const IconTarget& target, const std::string& assetPath) {
    if (!target._node) {
        return _loader->LoadImage(target._owner, assetPath, target._show);
    }
    Ref<LatestIconRequest> latest = target._node->GetComponent<LatestIconRequest>();
    if (!latest) {
        latest = target._node->AddComponent<LatestIconRequest>();
        // Read once, before the first load touches the image, so that a loaded picture is never
        // remembered as the template's.
        latest->Own = target._image ? target._image->GetSprite() : nullptr;
    }
    // This must come before LoadImage, which delivers a cached picture inside the call and so
    // enables the image. Hiding it afterwards would leave that picture invisible.
    if (target._image) {
        target._image->SetEnabled(false);
    }
    // The old request is cut before the new one starts, so only the newest can still reach the
    // node.
    latest->Request.Dispose();
    latest->Request = _loader->LoadImage(target._owner, assetPath, target._show);
    return latest->Request;
}

void IconLoader::ShowOwn(const IconTarget& target) {
    // Without an earlier LoadIcon nothing was remembered, so the image stays as it is. Renderers
    // and callbacks are left alone.
    const auto latest = target._image ? target._node->GetComponent<LatestIconRequest>() : nullptr;
    if (latest) {
        latest->Request.Dispose();
        target._show(latest->Own);
    }
}

Subscription IconLoader::LoadCharaIcon(const IconTarget& target, const std::string& veyraName, int id) {
    // The id is padded to four digits: name "ab" with id 7 gives
    // "CharaIcon/icon_chara_pcab0007.png".
    return LoadIcon(target, Format("CharaIcon/icon_chara_pc{0}{1,0:D4}.png", veyraName, id));
}

Subscription IconLoader::LoadItemIcon(const IconTarget& target, int itemId) {
    return LoadItemIcon(target, MasterUtility::GetItem(itemId).Icon());
}

Subscription IconLoader::LoadItemIcon(const IconTarget& target, const std::string& itemIcon) {
    // No folder is added, so the icon name has to carry its own.
    return LoadIcon(target, itemIcon + ".png");
}

Subscription IconLoader::LoadWeaponCategoryIcon(const IconTarget& target, const std::string& iconName) {
    return LoadIcon(target, "WeaponCategoryIcon/" + iconName + ".png");
}

Subscription IconLoader::LoadAbilityIcon(const IconTarget& target, const std::string& iconName) {
    return LoadIcon(target, "AbilityIcon/" + iconName + ".png");
}

Subscription IconLoader::LoadSkillIcon(const IconTarget& target, const std::string& iconName) {
    return LoadIcon(target, "SkillIcon/" + iconName + ".png");
}

Subscription IconLoader::LoadSpecialSkillIcon(const IconTarget& target, const std::string& iconName) {
    return LoadIcon(target, "SpecialSkillIcon/" + iconName + ".png");
}

Subscription IconLoader::LoadSpecialSkillIcon(const IconTarget& target, int specialSkillId) {
    return LoadSpecialSkillIcon(target, Format("icon_sp_{0,0:D4}", specialSkillId));
}

Subscription IconLoader::LoadChapterIcon(const IconTarget& target, const std::string& iconName) {
    return LoadIcon(target, "ChapterSelect/" + iconName + ".png");
}

Subscription IconLoader::LoadBackgroundChapterImage(const IconTarget& target, const std::string& imageName) {
    return LoadIcon(target, "ChapterBackground/" + imageName + ".png");
}

Subscription IconLoader::LoadTriggerTipsImage(const IconTarget& target, const std::string& resourceName) {
    return LoadIcon(target, "Tips/" + resourceName + ".png");
}

Subscription IconLoader::LoadTimeBounusIcon(const IconTarget& target, const std::string& iconName) {
    return LoadIcon(target, "Timebonus_Icon/" + iconName + ".png");
}

Subscription IconLoader::LoadDebuffIcon(const IconTarget& target, const std::string& iconName) {
    return LoadIcon(target, "DebuffIcon/" + iconName + ".png");
}

} // namespace Quor
