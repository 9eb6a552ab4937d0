/*
 * Leads from an event's panel to the feature that belongs to its type: synthesis, exchange, vote
 * or box gacha. SetEventType chooses the event row and keeps it in _eventManagement. The caption,
 * the notice, the token count and the click all take their case from that row, so it has to be set
 * before any of them is right. An event that is unavailable, or that another quest of the same
 * event outranks, is looked up as id 0 in place of its own id.
 */
#include "outgame/events/event_content_view.h"

#include "app/assets/icon_loader.h"
#include "app/controls/item_rows.h"
#include "app/dialogs/custom_dialog.h"
#include "app/game_manager.h"
#include "engine/scene/lookup.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "framework/utility/utility.h"
#include "masterdata/queries/events.h"
#include "masterdata/queries/items.h"
#include "masterdata/queries/tables.h"
#include "outgame/equipment/equip_model.h"
#include "outgame/events/event_content.h"
#include "outgame/events/turn_in_dialog.h"
#include "outgame/gacha/box_gacha_dialog.h"
#include "outgame/shell/footer/footer_model.h"
#include "persistence/stores/progress_stores.h"
#include "persistence/stores/reply_stores.h"
#include "protocol/local_app_const.h"
#include "protocol/schema/items.h"
#include "protocol/schema/recipes.h"
#include "rules/box_gacha.h"
#include "rules/text/text_manager.h"

#include <algorithm>

namespace Quor {

using LocalAppConst::EventType;

namespace {

EventType TypeOf(const MasterData::EventManagement& event) {
    return event.Type();
}

/// Of the quests of one event, only the foremost leads to its feature.
bool CheckPriority(const EventContent& event) {
    // With no quest record there is no priority to compare, so such an event counts as the
    // foremost.
    if (!event.EventQuest) {
        return true;
    }
    const auto siblings = GetDataStore<EventListDataStore>()->GetEventList().Where(
        [&](const auto& quest) { return quest->EventManagementId == event.EventQuest->EventManagementId; });
    const auto priority = [](const auto& quest) { return quest->Priority; };
    // The smallest Priority number wins, and on a tie the quest that stands first in the list.
    // With priorities 2, 1 and 1, the second quest is the foremost. The empty test has to come
    // first, because the minimum of an empty range is undefined.
    return siblings.empty() || std::ranges::min(siblings.View(), {}, priority)->Id == event.EventQuest->Id;
}

/// Empty for an event without a feature.
std::string CaptionOf(EventType type) {
    // These four types are the same ones that OnClickEventType handles. A new feature needs a case
    // in both, since a type without a caption has its button hidden.
    switch (type) {
    case EventType::SynthesisEvent:
        return TextManager::GetUiText("ItemSynthesisButtonText");
    case EventType::ExchangeEvent:
        return TextManager::Get("event_type_exchange_text");
    case EventType::VoteEvent:
        return TextManager::Get("event_type_vote_text");
    case EventType::BoxGachaEvent:
        return TextManager::Get("event_type_boxgacha_text");
    default:
        return {};
    }
}

bool CanMake(const MasterData::Recipe& recipe) {
    return Utility::CanItemBuy(recipe.MaterialItem1(), recipe.RequireQuantity1()) &&
           Utility::CanItemBuy(recipe.MaterialItem2(), recipe.RequireQuantity2()) &&
           Utility::CanItemBuy(recipe.MaterialItem3(), recipe.RequireQuantity3());
}

// Fills what the exchange and the vote have in common. Each caller then adds the requests that its
// own use of the dialog needs. The shop list is read at the click, not when the panel was set up.
Shared<TurnInDialogParameter> TurnInParameterOf(const MasterData::EventManagement& event) {
    return Share(TurnInDialogParameter{.EventManagement = event,
                                       .ShopListResponse = GetDataStore<ShopListDataStore>()->GetShopListResponse(),
                                       .EventType = TypeOf(event)});
}

} // namespace

// Refreshes what depends on the user's items, without choosing the event anew.
void EventContentView::UpdateHoldings() {
    SetNotice();
    SetTokenCount();
}

void EventContentView::SetEventType(bool isAvailable) {
    // The quest record gives the event id if there is one, otherwise the master row does.
    const int eventId =
        _content->EventQuest ? _content->EventQuest->EventManagementId : _content->EventQuestMaster.EventManagementId();
    // CheckPriority searches the quest list, and it is skipped when the event is unavailable.
    _eventManagement = MasterUtility::GetEventManagement(isAvailable && CheckPriority(*_content) ? eventId : 0);

    const std::string caption = CaptionOf(TypeOf(_eventManagement));
    _eventTypeButton->GetNode()->SetActive(!caption.empty());
    _eventTypeText->SetText(caption);
    _chalengObject->SetActive(TypeOf(_eventManagement) != EventType::BoxGachaEvent);
    UpdateHoldings();
}

// The type is tested first, which spares the other events a search through the recipes. One recipe
// that passes CanMake is enough to light the notice.
void EventContentView::SetNotice() {
    _noticeObject->SetActive(TypeOf(_eventManagement) == EventType::SynthesisEvent &&
                             MasterUtility::GetTable<MasterData::Recipes>().First(CanMake).IsValid());
}

void EventContentView::SetTokenCount() {
    // Null stands for two cases, another type of event and no foremost box gacha, so the one test
    // below hides the token in both.
    const auto gacha = TypeOf(_eventManagement) == EventType::BoxGachaEvent ? BoxGacha::Foremost() : nullptr;
    _tokenObject->SetActive(gacha != nullptr);
    if (gacha) {
        const MasterData::Item token = MasterUtility::GetItem(static_cast<int>(gacha->PayItemId1));
        GameManager::IconLoader().LoadItemIcon(_tokenImage, PurchaseIconOf(token));
        _tokenText->SetText(std::to_string(Utility::GetItemCount(token.Id())));
    }
}

void EventContentView::OnClickEventType() {
    switch (TypeOf(_eventManagement)) {
    case EventType::SynthesisEvent:
        OnClickItemSynthesize();
        break;
    case EventType::ExchangeEvent:
        OnClickExchangeEvent();
        break;
    case EventType::VoteEvent:
        OnClickVoteEvent();
        break;
    case EventType::BoxGachaEvent:
        ShowBoxGachaEvent();
        break;
    default:
        break;
    }
}

void EventContentView::OnClickItemSynthesize() {
    const Ref<EventContentView> self = this;
    // The false asks for the synthesis of items rather than of equipment. The callback redoes the
    // notice alone, since the token is shown just for box gacha, which is another type.
    FindComponent<EquipModel>()->OnClickSynthesize(/*isEquipSynthesis=*/false, [self] { self->SetNotice(); });
    FindComponent<FooterModel>()->TipsDisp(LocalAppConst::TriggerHelpScene::ItemSynthesis);
}

Task<> EventContentView::OnClickExchangeEvent() const {
    const auto parameter = TurnInParameterOf(_eventManagement);
    parameter->PurchaseAPI = _apis.PurchaseApi;
    return CustomDialog<TurnInDialogView>::Show(parameter);
}

Task<> EventContentView::OnClickVoteEvent() const {
    const auto parameter = TurnInParameterOf(_eventManagement);
    parameter->PresentApi = _apis.PresentApi;
    parameter->GetHomeInfo = _apis.GetHomeInfo;
    // The home data is fetched before the vote dialog opens. A change of scene may begin during
    // this wait, and the dialog must not open over it, hence the test that follows.
    co_await _apis.GetHomeInfo();
    if (!GameManager::IsChangingScene()) {
        co_await CustomDialog<TurnInDialogView>::Show(parameter);
    }
}

Task<> EventContentView::ShowBoxGachaEvent() {
    co_await BoxGachaDialogView::Show(Share(BoxGachaDialogParameter{.EventManagement = _eventManagement,
                                                                    .PlayGachaApi = _apis.PlayGachaApi,
                                                                    .NextBoxGachaApi = _apis.NextBoxGachaApi}));
    // Draws in the dialog can use up tokens, so the count is read again once it has finished.
    SetTokenCount();
}

} // namespace Quor
