#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "protocol/models/fwd.h"

#include <string>

namespace Quor {

class Button;
class Image;
class PackItemContent;
class Text;
class UseItemCountCountentView;

/// What the confirmations of packs and of gold share: the pack's picture and contents, the crystals before and after,
/// and the button with the price. They only ask; their opener buys.
class BuyConfirmDialogBase : public QuorDialogView {
public:
    /// The next click: true for the buy button and false for the close button.
    Stream<bool> Answer() const;

protected:
    BuyConfirmDialogBase();

    /// Shows the picture, and the crystals if the pack costs any.
    void ShowPack(const Models::ShopPack& pack);
    void AddContent(const std::string& icon, const std::string& nameKey, int count, bool isVeyra = false);
    /// Without an icon the text stands alone.
    void ShowPrice(const std::string& icon, std::string text);

    Ref<Text> _titleText;

private:
    Ref<Image> _buyItemImage;
    Ref<Node> _itemRoot;
    Ref<PackItemContent> _itemOrigin;
    Ref<Node> _useCrystalRoot;
    Ref<UseItemCountCountentView> _useFreeCrystalContent;
    Ref<UseItemCountCountentView> _usePremiumCrystalContent;
    Ref<Button> _buyButton;
    Ref<Image> _consumeItemImage;
    Ref<Text> _priceText;
    FIELDS(_titleText, _buyItemImage, _itemRoot, _itemOrigin, _useCrystalRoot, _useFreeCrystalContent,
           _usePremiumCrystalContent, _buyButton, _consumeItemImage, _priceText)
};

} // namespace Quor
