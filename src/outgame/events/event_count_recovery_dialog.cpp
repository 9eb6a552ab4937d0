/*
 * Fills the dialog that offers another try and turns its three ways out into one stream of
 * choices. It spends and recovers nothing itself. The counts are read once, when the parameters
 * are set, so texts and buttons do not follow later changes while it is open.
 */
#include "outgame/events/event_count_recovery_dialog.h"

#include "app/assets/icon_loader.h"
#include "app/game_manager.h"
#include "engine/reactive/streams.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/text.h"
#include "framework/utility/utility.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/items.h"
#include "outgame/events/event_content.h"
#include "outgame/shop/pack_display.h"
#include "protocol/schema/items.h"
#include "rules/text/text_manager.h"

namespace Quor {

REGISTER_COMPONENT(EventCountRecoveryDialogView);

Stream<> EventCountRecoveryDialogView::OnPositiveClickButton() const {
    return _adRecoveryButton->OnClick();
}

Stream<> EventCountRecoveryDialogView::OnClickRecoveryButton() const {
    return _eventCountRecoveryButton->OnClick();
}

Stream<EventCountRecoveryDialogView::Choice> EventCountRecoveryDialogView::OnChoice() const {
    // Closing is a choice too, so an opener that listens to this stream alone also learns that the
    // user declined.
    return Streams::Merge<Choice>({OnClickClose().MapTo(Choice::Close),
                                   OnPositiveClickButton().MapTo(Choice::Advertisement),
                                   OnClickRecoveryButton().MapTo(Choice::Item)});
}

void EventCountRecoveryDialogView::SetParameters(Shared<Parameter> param) {
    // The event must have its EventQuest, since the title and the item's side both read from it.
    const EventContent& event = *param->EventContent;
    // An event can have a title of its own: for event id 12 the key is
    // event_recovery_title_eventid_12. Without such a text the common title is used.
    const std::string ownTitle = Format("event_recovery_title_eventid_{0}", event.EventQuest->EventManagementId);
    _titleText->SetText(TextManager::Has(ownTitle) ? TextManager::Get(ownTitle)
                                                   : TextManager::GetUiText("EventCoutRecoveryTitleText"));
    ShowAdvertisement(event);
    SetCountRecovery(event);
}

void EventCountRecoveryDialogView::ShowAdvertisement(const EventContent& event) {
    const std::int64_t left = event.Challenges().AdRecoveriesLeft();
    _adCounttext->SetText(TextManager::Format("limit_times_count", left));
    // At zero the button stays in view with its count but cannot be pressed.
    _adRecoveryButton->Interactable = left > 0;

    ShowAdCaption(_adIcon, _adText, TextManager::GetUiText("RecoveryActionPointDialog"));
}

void EventCountRecoveryDialogView::SetCountRecovery(const EventContent& event) {
    const int itemId = event.EventQuest->PaymentTimeLimitItemId;
    GameManager::IconLoader().LoadItemIcon(_itemImage, itemId);
    _countRecoveryText->SetText(Utility::GetItemText(itemId, event.PaymentItemQuantity()));
    _messageText->GetNode()->SetActive(Utility::IsCurrencyCrystal(itemId));

    // With next to no limit on recoveries, it is the stock of the item that runs out.
    const std::int64_t left = event.Challenges().PaidRecoveriesLeft();
    // If the constant were 100, a TimeLimitMax of 3 would show the recoveries left, while one of
    // 100 or more would show the item's name and the number held.
    const bool isScarce = event.EventQuest->TimeLimitMax < MasterUtility::GetConstInt("event_recovery_limit_value");
    _crystalCounttext->SetText(isScarce ? TextManager::Format("limit_times_count", left)
                                        : TextManager::Format("event_quest_recovery_haveitem_format",
                                                              TextManager::Get(MasterUtility::GetItem(itemId).Name()),
                                                              Utility::GetItemCount(itemId)));
    // The recoveries left decide this in both cases, even when the text shows the stock. The
    // opener can therefore receive Choice::Item from a user who holds too few.
    _eventCountRecoveryButton->Interactable = left > 0;
}

} // namespace Quor
