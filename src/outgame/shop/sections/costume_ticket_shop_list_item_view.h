#pragma once

#include "engine/engine.h"
#include "protocol/models/fwd.h"

namespace Quor {

class Button;
class Image;
class Text;

/// The tile of a pack of costume tickets. The shop tab keeps these hidden.
class CostumeTicketShopListItemView final : public Component {
public:
    void Initialize(const Models::ShopPack& shopPack);
    Stream<> OnClickBuyButton() const;
    void RemoveButtonListener();

private:
    Ref<Text> _ticketValueText;
    Ref<Image> _ticketIcon;
    Ref<Image> _priceItemIcon;
    Ref<Text> _priceText;
    Ref<Button> _buyButton;
    FIELDS(_ticketValueText, _ticketIcon, _priceItemIcon, _priceText, _buyButton)
};

} // namespace Quor
