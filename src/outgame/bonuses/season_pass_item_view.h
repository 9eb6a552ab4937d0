#pragma once

#include "engine/engine.h"
#include "protocol/models/fwd.h"
#include "protocol/schema/fwd.h"

namespace Quor {

class Button;
class Text;

/// The price of a pass, with its buy button.
class SeasonPassItemView final : public Component {
public:
    void SetSeason(const MasterData::Season& season);
    void SetShopPack(const Models::ShopPack& shopPack);
    Stream<> OnClickBuyButton() const;

private:
    Ref<Text> _priceText;
    Ref<Button> _buyButton;
    FIELDS(_priceText, _buyButton)
};

} // namespace Quor
