/*
 * Lets the player choose a count on a slider and shows what it costs. The plus and minus buttons
 * only move the slider; its change event leads to SetCountText, which works out the texts and the
 * buttons' states. Nothing is spent here: the opener waits for OnAnswer, then reads ExchangeCount
 * and the names while the dialog is still there. The helpers read _param, which must be set before
 * SetParameters calls them.
 */
#include "outgame/events/turn_in_confirm_dialog.h"

#include "app/assets/icon_loader.h"
#include "app/game_manager.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/controls/slider.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "framework/utility/utility.h"
#include "masterdata/queries/agents.h"
#include "masterdata/queries/items.h"
#include "protocol/request_limits.h"
#include "protocol/schema/items.h"
#include "protocol/schema/veyras.h"
#include "rules/queries/texts.h"
#include "rules/text/text_manager.h"
#include "widgets/icons/item_icon_view.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(TurnInConfirmDialogView);

namespace {

std::string NameOf(int itemId) {
    return TextManager::Get(MasterUtility::GetItem(itemId).Name());
}

} // namespace

Stream<bool> TurnInConfirmDialogView::OnAnswer() const {
    return YesOrNo(_footerPositiveButton->OnClick());
}

int TurnInConfirmDialogView::ExchangeCount() const {
    return static_cast<int>(_slider->GetValue());
}

std::string TurnInConfirmDialogView::PayItemName() const {
    return _possessionItemName->GetText();
}

std::string TurnInConfirmDialogView::ExchangeItemName() const {
    return NameOf(_param->ShopItemId);
}

void TurnInConfirmDialogView::Initialize() {
    // No range check is made here: SetCountText switches this button off at 0 and the other at the
    // largest count.
    _negativeCountButton->OnClick().Subscribe(this, [this] { _slider->SetValue(_slider->GetValue() - 1); });
    _positiveCountButton->OnClick().Subscribe(this, [this] { _slider->SetValue(_slider->GetValue() + 1); });
    _slider->OnValueChanged().Subscribe(this, [this] { SetCountText(); });
}

void TurnInConfirmDialogView::SetParameters(Shared<Parameter> param) {
    const bool isVote = param->VoteCharaId > 0;
    _titleText->SetText(
        TextManager::Get(isVote ? "vote_item_confirem_title_text" : "exchange_item_confirem_title_text"));
    _footerPositiveText->SetText(TextManager::Get(isVote ? "event_type_vote_text" : "event_type_exchange_text"));
    _itemConfirmText->SetText(TextManager::Format("exchange_item_confirm_text", ExchangeItemName()));
    _itemIcon->RefreshIcon(param->ShopItemId, 1);

    const std::string payItem = NameOf(param->PayItemID);
    _requestItemName->SetText(TextManager::Format("exchange_item_request_count_format_text", payItem));
    _possessionItemName->SetText(TextManager::Format("exchange_item_have_value_format_text", payItem));
    _possessionItemCount->SetText(std::to_string(Utility::GetItemCount(param->PayItemID)));
    for (const Ref<Image>& image : _payItemImages) {
        GameManager::IconLoader().LoadItemIcon(image, param->PayItemID);
    }

    _slider->SetRange(0, static_cast<float>(LargestCount()));
    // The silent change does not reach the subscription from Initialize, so SetCountText is called
    // by hand to fill the texts for 0.
    _slider->SetValueSilently(0);
    SetCountText();
}

int TurnInConfirmDialogView::LargestCount() const {
    const int price = _param->PaymentItemQuantity;
    // A stock of 25 at a price of 10 allows 2. A price of 0 or less allows none, which also avoids
    // a division by zero.
    const int affordable = price > 0 ? std::min(Utility::GetItemCount(_param->PayItemID) / price, MostAtOnce) : 0;
    // The smaller of the remaining purchases and the affordable count wins: 5 left but 2
    // affordable gives 2. A remainder below 0 counts as 0.
    return _param->IsPurchaseLimit ? std::clamp(_param->LimitExchangeCount, 0, affordable) : affordable;
}

void TurnInConfirmDialogView::SetCountText() {
    const int count = ExchangeCount();
    // In an exchange the id is 0 and the row is not valid, which selects the exchange wording
    // below.
    const MasterData::Veyra votedFor = MasterUtility::GetVeyra(_param->VoteCharaId);
    _buyConfirmMessageText->SetText(
        votedFor.IsValid()
            ? TextManager::Format("vote_item_confirm_format_text", count, VeyraExtensions::GetName(votedFor))
            : TextManager::Format("exchange_item_confirm_format_text", count));
    // The total price: 3 at a price of 10 shows 30.
    _requestItemCount->SetText(std::to_string(count * _param->PaymentItemQuantity));
    // At 0 the confirm button is off too, so a positive answer comes with a count of at least 1.
    // If nothing is affordable, all three buttons stay off.
    _footerPositiveButton->Interactable = _negativeCountButton->Interactable = count > 0;
    _positiveCountButton->Interactable = count < LargestCount();
}

} // namespace Quor
