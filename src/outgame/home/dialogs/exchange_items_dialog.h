/*
 * Declares the exchange dialog and the parameter that a caller fills to describe it. The parameter
 * carries two item lists, three messages and two button texts, and the view copies them to its
 * controls in a single pass.
 */
#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "base/shared_list.h"
#include "protocol/models/inventory.h"

namespace Quor {

class PackItemContent;
class QuorButton;
class Text;

/// An empty text hides its place, and an empty negative text that button.
struct ExchangeItemsDialogParameter : DialogParameterBase {
    using Items = SharedList<Shared<Server::Models::ItemObject>>;

    // Shown under `_deleteItemRoot`, beneath the middle message; the other list goes under
    // `_exchangeItemRoot` with the bottom message.
    Items ExchangeFromItemList;
    Items ExchangeToItemList;
    std::string TitleText;
    std::string TopMessageText;
    std::string MiddleMessageText;
    std::string BottomMessageText;
    std::string PositiveButtonText;
    std::string NegativeButtonText;
};

/// Lists items that are taken away, and what is given for them.
class ExchangeItemsDialogView final : public QuorDialogViewBase<ExchangeItemsDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/home/exchange_items_dialog";

private:
    void SetParameters(Shared<Parameter> param) override;
    // Serves both lists, so a change to the rows affects both sides.
    void AddRows(const Parameter::Items& items, Ref<Node> root);

    Ref<Text> _titleText;
    Ref<Text> _messageText;
    Ref<Text> _deleteTitleText;
    Ref<Node> _deleteItemRoot;
    Ref<Text> _exchangeTitleText;
    Ref<Node> _exchangeItemRoot;
    // The template for the rows of both roots.
    Ref<PackItemContent> _itemOrigin;
    Ref<QuorButton> _positiveButton;
    Ref<QuorButton> _negativeButton;
    FIELDS(_titleText, _messageText, _deleteTitleText, _deleteItemRoot, _exchangeTitleText, _exchangeItemRoot,
           _itemOrigin, _positiveButton, _negativeButton)
};

} // namespace Quor
