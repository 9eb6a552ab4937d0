#include "scenario/comics/comic_transform_settings.h"

#include "engine/ui/graphics/text.h"
#include "engine/ui/layout/rect_transform.h"
#include "masterdata/queries/constants.h"
#include "rules/text/language_utility.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(ComicTransformSettings);

namespace {

/// A vertical box lies on its side, and its letters are turned back upright.
constexpr float VerticalRotation = 270;

bool WritesVertically(const std::string& language) {
    return language == MasterUtility::GetLocalConstString("language_japanese");
}

} // namespace

ComitTransformParameter& ComicTransformSettings::GetComitTransformParameter(const std::string& language) {
    const auto found = std::ranges::find(_parameters, language, &ComitTransformParameter::Language);
    if (found != _parameters.end()) {
        return *found;
    }
    ComicPlacement placement = PresentPlacement();
    ComitTransformParameter added{.Language = language,
                                  .IsVertical = WritesVertically(language) && placement.RotationZ != 0};
    placement.RotationZ = added.IsVertical ? VerticalRotation : 0;
    added.Placement() = placement;
    return _parameters.emplace_back(added);
}

ComitTransformParameter& ComicTransformSettings::GetCurrentComitTransformParameter() {
    return GetComitTransformParameter(LanguageUtility::GetLanguageCode());
}

bool ComicTransformSettings::IsExitComitTransformParameter(const std::string& language) const {
    return std::ranges::count(_parameters, language, &ComitTransformParameter::Language) > 0;
}

void ComicTransformSettings::ChangeAxis() {
    const ComicPlacement& placement = GetCurrentComitTransformParameter().Placement();
    GetComponent<RectTransform>()->SetSize(placement.Size);
    GetComponent<RectTransform>()->SetAnchoredPosition(placement.Position);
    GetNode()->SetLocalRotation(Quaternion::Euler(0, 0, placement.RotationZ));
    GetComponent<Text>()->SetFontSize(placement.FontSize);
}

void ComicTransformSettings::UpdateComitTransformParameterList() {
    GetCurrentComitTransformParameter().Placement() = PresentPlacement();
}

ComicPlacement ComicTransformSettings::PresentPlacement() const {
    const Ref<RectTransform> rect = GetComponent<RectTransform>();
    return {.Position = rect->AnchoredPosition(),
            .RotationZ = GetNode()->LocalRotation().EulerAngles().z,
            .Size = rect->Size(),
            .FontSize = GetComponent<Text>()->FontSize()};
}

} // namespace Quor
