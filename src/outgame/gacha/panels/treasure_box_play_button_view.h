#pragma once

#include "engine/engine.h"
#include "framework/core/view_base.h"

namespace Quor {

class Button;
class Image;
class Text;
class TreasureBoxData;

/// A play button with its price, or with the free plays that are left. Its template is "ui/gacha/kit/PlayButton".
class TreasureBoxPlayButtonView final : public Kestrel::ViewBase<> {
public:
    void AppearanceChangeGachaButton(const TreasureBoxData& boxData, int count, bool isUseAd);
    void SetActiveButton(bool active);
    void SetInteractable(bool active);

    Stream<> OnClickPlayTreasureBoxButton() const;
    Ref<Button> PlayButton() const { return _playButton; }

private:
    void ShowFreePlays(int adCount);
    void SetIconImage(int itemId);

    Ref<Button> _playButton;
    Ref<Node> _consumeItemIconRoot;
    Ref<Image> _consumeItemImage;
    Ref<Text> _consumeItemText;
    /// How many prizes it draws.
    OptionalRef<Text> _drawCountText;
    Ref<Node> _freeOpenRoot;
    Ref<Node> _adImage;
    Ref<Text> _adText;
    Ref<Text> _adCountText;
    FIELDS(_playButton, _consumeItemIconRoot, _consumeItemImage, _consumeItemText, _drawCountText, _freeOpenRoot,
           _adImage, _adText, _adCountText)
};

} // namespace Quor
