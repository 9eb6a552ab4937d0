#pragma once

#include "base/shared.h"
#include "engine/reactive/subscription.h"
#include "engine/scene/object.h"

#include <functional>
#include <string>

namespace Quor {

class Image;
class ImageLoader;
class Node;
class Sprite;
class SpriteRenderer;

/// Where a loaded icon goes: into an image, which is hidden meanwhile; into a sprite renderer; or to a callback.
class IconTarget {
public:
    IconTarget(Ref<Image> image, std::function<void()> onLoad = {});
    IconTarget(Ref<SpriteRenderer> renderer);
    IconTarget(Owner owner, std::function<void(Shared<Sprite>)> onLoad);

    template <class T>
        requires std::is_convertible_v<T*, Image*>
    IconTarget(const Ref<T>& image) : IconTarget(Ref<Image>(image), nullptr) {}

private:
    friend class IconLoader;

    Owner _owner;
    std::function<void(Shared<Sprite>)> _show;
    /// The image or renderer, whose earlier request a new one replaces.
    Ref<Node> _node;
    Ref<Image> _image;
};

/// Loads icons by name or id. Get it from `GameManager::IconLoader`:
///
///     LoadItemIcon(_image, itemId);
///     LoadSkillIcon({this, [this](Shared<Sprite> icon) { ... }}, name);
///
/// A request ends with its target, so the result may be dropped.
class IconLoader {
public:
    explicit IconLoader(Ref<ImageLoader> loader) : _loader(std::move(loader)) {}

    Subscription LoadIcon(const IconTarget& target, const std::string& assetPath);
    /// Gives an image back what its template shows.
    void ShowOwn(const IconTarget& target);

    Subscription LoadCharaIcon(const IconTarget& target, const std::string& veyraName, int id = 0);
    Subscription LoadItemIcon(const IconTarget& target, int itemId);
    Subscription LoadItemIcon(const IconTarget& target, const std::string& itemIcon);
    Subscription LoadEquipIcon(const IconTarget& target, int equipmentId) { return LoadItemIcon(target, equipmentId); }
    Subscription LoadWeaponCategoryIcon(const IconTarget& target, const std::string& iconName);
    Subscription LoadAbilityIcon(const IconTarget& target, const std::string& iconName);
    Subscription LoadSkillIcon(const IconTarget& target, const std::string& iconName);
    Subscription LoadSpecialSkillIcon(const IconTarget& target, const std::string& iconName);
    Subscription LoadSpecialSkillIcon(const IconTarget& target, int specialSkillId);
    Subscription LoadChapterIcon(const IconTarget& target, const std::string& iconName);
    Subscription LoadBackgroundChapterImage(const IconTarget& target, const std::string& imageName);
    Subscription LoadTriggerTipsImage(const IconTarget& target, const std::string& resourceName);
    Subscription LoadTimeBounusIcon(const IconTarget& target, const std::string& iconName);
    Subscription LoadDebuffIcon(const IconTarget& target, const std::string& iconName);

private:
    Ref<ImageLoader> _loader;
};

} // namespace Quor
