#pragma once

#include "widgets/icons/icon_parts.h"

namespace Quor {

class Button;
class Text;

/// The frame of an ability's icon.
class AbilityIconFrameView final : public RarityFrameView {
public:
    void SetRarity(int rarity) { ShowSprite(FrameOrCommon(rarity)); }
};

/// An ability with its level, or a question mark until it is gained. Its template is "ui/abilities/ability_icon".
class AbilityIconView final : public Kestrel::ViewBase<> {
public:
    void RefreshIcon(int abilityId, int level);
    void HideName();
    void LightOn(bool isRoulette);
    void LightOff() { _lightImage->SetActive(false); }
    Stream<> OnClickAbilityIconButton() const;

private:
    Ref<AbilityIconFrameView> _frameView;
    Ref<Node> _questionObject;
    Ref<Image> _abilityIcon;
    Ref<Text> _abilityNameText;
    Ref<Node> _lockedText;
    Ref<Text> _levelText;
    Ref<Node> _lightImage;
    Ref<Button> _abilityIconButton;
    Ref<Node> _lockIcon;
    Ref<Node> _comingSoonText;
    FIELDS(_frameView, _questionObject, _abilityIcon, _abilityNameText, _lockedText, _levelText, _lightImage,
           _abilityIconButton, _lockIcon, _comingSoonText)
};

} // namespace Quor
