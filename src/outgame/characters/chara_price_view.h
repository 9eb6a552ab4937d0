#pragma once

#include "engine/engine.h"
#include "protocol/schema/fwd.h"

namespace Quor {

class Image;
class Text;

/// An agent's price, in an item or in yen. Its template is "ui/characters/price".
class CharaPriceView final : public Component {
public:
    void SetPriceText(const MasterData::Veyra& veyra);
    /// Words in place of a price.
    void SetNote(std::string text);

private:
    Ref<Node> _gameCurrencyBuy;
    Ref<Node> _realCurrencyBuy;
    Ref<Image> _unlockRequireIcon;
    Ref<Text> _unlockRequireText;
    Ref<Text> _unlockRealCurrencyText;
    FIELDS(_gameCurrencyBuy, _realCurrencyBuy, _unlockRequireIcon, _unlockRequireText, _unlockRealCurrencyText)
};

} // namespace Quor
