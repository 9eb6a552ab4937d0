#pragma once

// The frames, marks and stars that the icons of items, equipment and agents are made of.

#include "engine/engine.h"
#include "engine/math/color.h"
#include "framework/core/view_base.h"
#include "protocol/local_app_const.h"

#include <vector>

namespace Quor {

class Image;
class Sprite;
class SpriteRenderer;

/// One picture of an icon: an interface image or, in the world, a sprite renderer.
class IconLayerView : public Kestrel::ViewBase<> {
public:
    IconLayerView();

    /// The first call hides the picture until it is chosen.
    void Initialize();
    void SetTargetSprite(Shared<Sprite> sprite);
    void SetTargetEnable(bool isEnabled);
    /// Whether pointers hit the image.
    void SetRaycastTarget(bool isTarget);

    bool IsInitialized = false;

protected:
    void ShowSprite(Shared<Sprite> sprite);
    void SetTargetColor(Color color);
    Ref<Node> TargetNode() const;

    OptionalRef<Image> _targetImage;
    OptionalRef<SpriteRenderer> _targetSpriteRenderer;
    FIELDS(_targetImage, _targetSpriteRenderer)
};

/// A frame whose picture tells a rarity.
class RarityFrameView : public IconLayerView {
protected:
    /// Empty outside common to legend.
    Shared<Sprite> FrameOf(int rarity) const;
    Shared<Sprite> FrameOrCommon(int rarity) const;

private:
    /// From common to legend.
    std::vector<Shared<Sprite>> _frames;
    FIELDS(_frames)
};

/// The frame of a piece of equipment.
class EquipIconFrameView final : public RarityFrameView {
public:
    void SetRarity(int rarity, bool isItem = false);
    void InitFrameColor() { SetTargetColor(Color::White); }

private:
    Shared<Sprite> _frameItem;
    FIELDS(_frameItem)
};

/// The frame of an item. An agent's is that of a legend.
class ItemIconFrameView final : public RarityFrameView {
public:
    void SetRarity(int rarity);

private:
    Shared<Sprite> _frameNone;
    FIELDS(_frameNone)
};

/// The mark that tells an equipment's type.
class EquipIconCategoryView final : public IconLayerView {
public:
    void SetEquipmentType(LocalAppConst::EquipmentType type);
    /// Brings it back after an animation has hidden or faded it.
    void SetTargetActive();

private:
    /// In the order of the types.
    std::vector<Shared<Sprite>> _categories;
    Color _color = Color::White;
    FIELDS(_categories, _color)
};

/// A mark that has a second picture for legends.
class EquipIconMarkView final : public IconLayerView {
public:
    void SetRarity(int rarity);
    void Hide() { GetNode()->SetActive(false); }

private:
    Shared<Sprite> _commonSprite;
    Shared<Sprite> _legendSprite;
    FIELDS(_commonSprite, _legendSprite)
};

/// On a weapon of the agent's favourite category.
using EquipIconSpecialIconView = EquipIconMarkView;
/// Around one of the agent's signature pieces.
using EquipIconExpertFrameView = EquipIconMarkView;

/// As many stars as the rarity.
class EquipIconStarView final : public Kestrel::ViewBase<> {
public:
    /// The first call hides the stars.
    void Initialize();
    void SetRarity(int rarity);
    void ShowStar() { _starContentArea->SetActive(true); }
    void HideStar() { _starContentArea->SetActive(false); }

    bool IsInitialized = false;

private:
    Ref<Node> _starContentArea;
    std::vector<Ref<Node>> _starObjects;
    std::vector<Ref<SpriteRenderer>> _starSpriteRenderer;
    Color _color = Color::White;
    /// From one star to the next in a scene, where no row centres them.
    float _starPitch = 0;
    FIELDS(_starContentArea, _starObjects, _starSpriteRenderer, _color, _starPitch)
};

} // namespace Quor
