#pragma once

#include "widgets/icons/marked_icon_view.h"

namespace Quor {

class Button;
class Image;
class ItemIconFrameView;

/// An item with its quantity. Its template is "ui/widgets/item_icon".
class ItemIconView final : public MarkedIconView {
public:
    /// Every full refresh does this first.
    void Initialize();
    /// An unknown item changes nothing. With a `requireCount` the count reads "2/3". `iconName` replaces the picture.
    void RefreshIcon(int itemId, int itemCount, int requireCount = 0, const std::string& iconName = {},
                     bool numDisp = true, bool isRandromCount = false, Attribute attribute = {});
    /// Only a picture, without a count.
    void RefreshIcon(const std::string& iconName);
    /// Replaces every listener of the button, which is interactable exactly when there is a balloon action.
    void RefreshIconWithAction(int itemId, int itemCount, int requireCount = 0, int index = 0,
                               TailPosition tailPosition = TailPosition::Center, bool isBottom = false,
                               BalloonAction onClickIconBalloon = {}, ClickAction onClickIcon = {});

    void InteractableIconButton(bool enable);
    void RefreshLockIcon(bool isActive);
    void SetIconFrameImageActive(bool isActive);
    void SetIconImageActive(bool isActive);
    bool GetIconImageEnabled() const;

    Stream<> OnClickItemIconButton() const;
    /// The item that is shown at the moment of the click.
    Stream<int> OnClickItemIconButtonId() const;
    Ref<Button> ItemIconButton() const { return _itemIconButton; }
    Ref<Text> CountText() const { return _countText; }
    int ItemId() const { return _itemId; }
    int ItemCount() const { return _itemCount; }

private:
    Ref<ItemIconFrameView> _frameView;
    Ref<Image> _itemIcon;
    Ref<Text> _countText;
    Ref<Button> _itemIconButton;
    OptionalRef<Node> _voiceIcon;
    FIELDS(_frameView, _itemIcon, _countText, _itemIconButton, _voiceIcon)

    int _itemId = 0;
    int _itemCount = 0;
};

} // namespace Quor
