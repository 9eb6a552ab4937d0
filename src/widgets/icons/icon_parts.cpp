/*
 * Chooses and shows the pictures that icons are layered from: rarity frames, category marks,
 * legend marks and stars. A layer draws through an interface image when it has one and otherwise
 * through a world sprite renderer, so one of the two has to be assigned. Layers start hidden, and
 * the setters that choose a picture also switch it on, so Initialize belongs before the first of
 * them.
 */
#include "widgets/icons/icon_parts.h"

#include "engine/render/world/sprite_renderer.h"
#include "engine/ui/graphics/image.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(EquipIconFrameView);
REGISTER_COMPONENT(ItemIconFrameView);
REGISTER_COMPONENT(EquipIconCategoryView);
REGISTER_COMPONENT(EquipIconMarkView);
REGISTER_COMPONENT(EquipIconStarView);

namespace {

// An index outside the list, negative ones included, gives an empty sprite, which the frame
// fallbacks below rely on.
Shared<Sprite> SpriteAt(const std::vector<Shared<Sprite>>& sprites, int index) {
    return index >= 0 && index < std::ssize(sprites) ? sprites[index] : nullptr;
}

} // namespace

IconLayerView::IconLayerView() = default;

void IconLayerView::Initialize() {
    // The exchange returns the old flag, so a repeated call does not hide a picture that has been
    // chosen since.
    if (!std::exchange(IsInitialized, true)) {
        SetTargetEnable(false);
    }
}

void IconLayerView::SetTargetSprite(Shared<Sprite> sprite) {
    if (_targetImage) {
        _targetImage->SetSprite(std::move(sprite));
    } else {
        _targetSpriteRenderer->Picture = std::move(sprite);
    }
}

void IconLayerView::SetTargetEnable(bool isEnabled) {
    if (_targetImage) {
        _targetImage->SetEnabled(isEnabled);
    } else {
        _targetSpriteRenderer->SetEnabled(isEnabled);
    }
}

void IconLayerView::SetRaycastTarget(bool isTarget) {
    _targetImage->RaycastTarget = isTarget;
}

void IconLayerView::ShowSprite(Shared<Sprite> sprite) {
    SetTargetSprite(std::move(sprite));
    SetTargetEnable(true);
}

void IconLayerView::SetTargetColor(Color color) {
    if (_targetImage) {
        _targetImage->SetColor(color);
    } else {
        _targetSpriteRenderer->Color = color;
    }
}

Ref<Node> IconLayerView::TargetNode() const {
    return _targetImage ? _targetImage->GetNode() : _targetSpriteRenderer->GetNode();
}

Shared<Sprite> RarityFrameView::FrameOf(int rarity) const {
    // The list starts at Common, so Common is index 0 and the rarity after it index 1.
    return SpriteAt(_frames, rarity - LocalAppConst::Rarity::Common);
}

Shared<Sprite> RarityFrameView::FrameOrCommon(int rarity) const {
    const Shared<Sprite> frame = FrameOf(rarity);
    return frame ? frame : FrameOf(LocalAppConst::Rarity::Common);
}

void EquipIconFrameView::SetRarity(int rarity, bool isItem) {
    ShowSprite(isItem ? _frameItem : FrameOrCommon(rarity));
}

void ItemIconFrameView::SetRarity(int rarity) {
    const bool isAgent = rarity == LocalAppConst::Rarity::Veyra;
    const Shared<Sprite> frame = FrameOf(isAgent ? LocalAppConst::Rarity::Legend : rarity);
    // A rarity without a frame falls back to _frameNone here, while equipment falls back to the
    // common frame.
    ShowSprite(frame ? frame : _frameNone);
}

void EquipIconCategoryView::SetEquipmentType(LocalAppConst::EquipmentType type) {
    ShowSprite(SpriteAt(_categories, static_cast<int>(type)));
}

void EquipIconCategoryView::SetTargetActive() {
    TargetNode()->SetActive(true);
    SetTargetEnable(true);
    SetTargetColor(_color);
}

void EquipIconMarkView::SetRarity(int rarity) {
    ShowSprite(rarity == LocalAppConst::Rarity::Legend ? _legendSprite : _commonSprite);
    // Undoes Hide, which switches off the whole node and not just the picture.
    GetNode()->SetActive(true);
}

void EquipIconStarView::Initialize() {
    if (!std::exchange(IsInitialized, true)) {
        HideStar();
    }
}

void EquipIconStarView::SetRarity(int rarity) {
    for (const Ref<SpriteRenderer>& star : _starSpriteRenderer) {
        star->Color = _color;
    }
    // Bounded by the list as well, so a template with fewer stars than MaxRarity is not overrun.
    const int starCount = std::min(LocalAppConst::MaxRarity, static_cast<int>(_starObjects.size()));
    for (int i = 0; i < starCount; ++i) {
        _starObjects[i]->SetActive(i < rarity);
    }
    if (_starPitch > 0) {
        Vector3 position = _starContentArea->LocalPosition();
        // Half a pitch for each unlit star keeps the lit ones centred: 5 stars, rarity 3 and a
        // pitch of 2 give 2 * 2 / 2 = 2. A rarity above the star count gives 0.
        position.x = static_cast<float>(std::max(0, starCount - rarity)) * _starPitch / 2;
        _starContentArea->SetLocalPosition(position);
    }
    ShowStar();
}

} // namespace Quor
