#pragma once

#include "app/dialogs/quor_dialog_view.h"

namespace Quor {

class Button;
class Image;
class ItemIconView;
class Slider;
class Text;

struct TurnInConfirmDialogParameter : DialogParameterBase {
    int PayItemID = 0;
    int ShopItemId = 0;
    /// The price of one.
    int PaymentItemQuantity = 1;
    /// The agent that is voted for; 0 in an exchange.
    int VoteCharaId = 0;
    int LimitExchangeCount = 0;
    bool IsPurchaseLimit = false;
};

/// Asks how many of an offer to exchange, or how many votes to cast.
class TurnInConfirmDialogView final : public QuorDialogViewBase<TurnInConfirmDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/events/turn_in_confirm_dialog";

    Stream<bool> OnAnswer() const;
    int ExchangeCount() const;
    /// The label of the player's stock.
    std::string PayItemName() const;
    std::string ExchangeItemName() const;

private:
    void Initialize() override;
    void SetParameters(Shared<Parameter> param) override;
    int LargestCount() const;
    void SetCountText();

    Ref<Text> _titleText;
    Ref<Text> _itemConfirmText;
    Ref<Text> _buyConfirmMessageText;
    Ref<ItemIconView> _itemIcon;
    Ref<Button> _negativeCountButton;
    Ref<Button> _positiveCountButton;
    Ref<Slider> _slider;
    Ref<Text> _requestItemName;
    Ref<Text> _requestItemCount;
    Ref<Text> _possessionItemName;
    Ref<Text> _possessionItemCount;
    std::vector<Ref<Image>> _payItemImages;
    Ref<Button> _footerPositiveButton;
    Ref<Text> _footerPositiveText;
    FIELDS(_titleText, _itemConfirmText, _buyConfirmMessageText, _itemIcon, _negativeCountButton, _positiveCountButton,
           _slider, _requestItemName, _requestItemCount, _possessionItemName, _possessionItemCount, _payItemImages,
           _footerPositiveButton, _footerPositiveText)
};

} // namespace Quor
