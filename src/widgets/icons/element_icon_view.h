#pragma once

#include "engine/ui/graphics/image.h"
#include "framework/core/view_base.h"
#include "protocol/local_app_const.h"

#include <utility>
#include <vector>

namespace Quor {

/// An element's icon, with or without a mark. Its template is "ui/widgets/element_icon".
class ElementIconView final : public Kestrel::ViewBase<> {
public:
    struct AttributeSpriteData {
        LocalAppConst::AttributeType Attribute{};
        Shared<Sprite> AttributeSprite;
        RECORD(Attribute, AttributeSprite)
    };

    /// The mark points up for a weakness and down for a resistance.
    void Refresh(LocalAppConst::AttributeType attribute, bool isWeak, bool isEffectiveness = true);
    void Refresh(LocalAppConst::AttributeType attribute) { Refresh(attribute, false, false); }
    /// An element without a picture of its own gets the first.
    void SetSprite(LocalAppConst::AttributeType attribute);

private:
    Ref<Image> _iconImage;
    Ref<Image> _effectivenessImage;
    Shared<Sprite> _effectivenessUpSprite;
    Shared<Sprite> _effectivenessDownSprite;
    std::vector<AttributeSpriteData> _attributeSprites;
    FIELDS(_iconImage, _effectivenessImage, _effectivenessUpSprite, _effectivenessDownSprite, _attributeSprites)
};

/// The elements that a chapter is weak to or resists. Its template is "ui/widgets/element_effectiveness".
class ElementEffectivenessView final : public Kestrel::ViewBase<> {
public:
    /// True is a weakness.
    void SetStageElementIcon(const std::vector<std::pair<LocalAppConst::AttributeType, bool>>& stageAttributes);

private:
    Ref<Node> _elementParent;
    Ref<ElementIconView> _originElementIconView;
    FIELDS(_elementParent, _originElementIconView)

    std::vector<Ref<ElementIconView>> _elementIconViews;
};

} // namespace Quor
