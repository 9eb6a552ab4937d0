/*
 * Draws element icons with an optional effectiveness mark, and a row of them for a stage. The row
 * clones its template on demand and keeps the clones for later calls, each drawn through Refresh.
 */
#include "widgets/icons/element_icon_view.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(ElementIconView);
REGISTER_COMPONENT(ElementEffectivenessView);

void ElementIconView::Refresh(LocalAppConst::AttributeType attribute, bool isWeak, bool isEffectiveness) {
    SetSprite(attribute);
    _effectivenessImage->GetNode()->SetActive(isEffectiveness);
    _effectivenessImage->SetSprite(isWeak ? _effectivenessUpSprite : _effectivenessDownSprite);
}

void ElementIconView::SetSprite(LocalAppConst::AttributeType attribute) {
    const auto found = std::ranges::find(_attributeSprites, attribute, &AttributeSpriteData::Attribute);
    // The first entry is the fallback, so the list must not be empty: at(0) throws on an empty
    // one.
    _iconImage->SetSprite((found != _attributeSprites.end() ? *found : _attributeSprites.at(0)).AttributeSprite);
}

void ElementEffectivenessView::SetStageElementIcon(
    const std::vector<std::pair<LocalAppConst::AttributeType, bool>>& stageAttributes) {
    _originElementIconView->GetNode()->SetActive(false);
    // Clones are only added, never removed. After three elements, a call with one keeps all three
    // and hides the last two.
    while (_elementIconViews.size() < stageAttributes.size()) {
        _elementIconViews.push_back(Clone(_originElementIconView, _elementParent));
    }
    for (std::size_t i = 0; i < _elementIconViews.size(); ++i) {
        const bool isShown = i < stageAttributes.size();
        _elementIconViews[i]->GetNode()->SetActive(isShown);
        if (isShown) {
            const auto& [attribute, isWeak] = stageAttributes[i];
            _elementIconViews[i]->Refresh(attribute, isWeak);
        }
    }
}

} // namespace Quor
