/*
 * Fills the exchange dialog from its parameter: texts and buttons first, then one row per item
 * under the root for its side. Empty parts are switched off, so the same layout also serves an
 * exchange with only one side or without a message.
 */
#include "outgame/home/dialogs/exchange_items_dialog.h"

#include "app/controls/item_rows.h"
#include "app/controls/quor_button.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/items.h"
#include "protocol/schema/items.h"
#include "rules/text/text_manager.h"

namespace Quor {
namespace {

void ShowUnlessEmpty(const Ref<Text>& label, const std::string& text) {
    label->SetText(text);
    label->GetNode()->SetActive(!text.empty());
}

} // namespace

REGISTER_COMPONENT(ExchangeItemsDialogView);

void ExchangeItemsDialogView::SetParameters(Shared<Parameter> param) {
    _titleText->SetText(param->TitleText);
    ShowUnlessEmpty(_messageText, param->TopMessageText);
    ShowUnlessEmpty(_deleteTitleText, param->MiddleMessageText);
    ShowUnlessEmpty(_exchangeTitleText, param->BottomMessageText);
    _positiveButton->SetText(param->PositiveButtonText);
    _negativeButton->SetText(param->NegativeButtonText);
    // Only this button can be hidden; the positive one stays even if its text is empty.
    _negativeButton->GetNode()->SetActive(!param->NegativeButtonText.empty());
    AddRows(param->ExchangeFromItemList, _deleteItemRoot);
    AddRows(param->ExchangeToItemList, _exchangeItemRoot);
}

void ExchangeItemsDialogView::AddRows(const Parameter::Items& items, Ref<Node> root) {
    // An empty list hides its root and adds no rows. The heading goes by its own text, so it can
    // still show.
    root->SetActive(!items.empty());
    for (const auto& entry : items) {
        const MasterData::Item item = MasterUtility::GetItem(entry->ItemId);
        CloneWhileOpen(_itemOrigin, root)
            ->Initialize(item.Icon(), TextManager::Get(item.Name()),
                         TextManager::Format("item_count_format", entry->ItemCount));
    }
}

} // namespace Quor
