/*
 * Gives the player more tries at an event quest, paid for by an advertisement or an item.
 * EventCountRecovery asks which, and each way checks its own condition before both meet in
 * EventRecoverEventChallengeCount, the one place that calls the server. That method gives a result
 * code, which the others turn into true for 0.
 */
#include "outgame/home/home_model.h"

#include "app/dialogs/common_dialog.h"
#include "engine/scene/lookup.h"
#include "framework/utility/utility.h"
#include "network/endpoints/event.h"
#include "outgame/events/event_content.h"
#include "outgame/events/event_count_recovery_dialog.h"
#include "outgame/events/event_presenter.h"
#include "outgame/shell/shell_links.h"
#include "purchases/ads_manager.h"
#include "rules/text/text_manager.h"
#include "sound/sound_manager.h"

namespace Quor {

Task<bool> HomeModel::EventCountRecovery(Shared<EventContent> eventContent) {
    using View = EventCountRecoveryDialogView;
    switch (co_await CustomDialog<View>::Show(Share(View::Parameter{.EventContent = eventContent}), &View::OnChoice)) {
    case View::Choice::Advertisement:
        co_return co_await ADShowRecoverEventChallengeCount(eventContent->EventQuest->Id);
    case View::Choice::Item:
        co_return co_await ItemRecoverEventChallengeCount(eventContent);
    // Leaving the dialog without choosing a way counts as no recovery.
    default:
        co_return false;
    }
}

Task<bool> HomeModel::ADShowRecoverEventChallengeCount(int eventId) {
    const auto [isEarned, isSkipAd] = co_await AdsManager::Instance()->SkipOrShowAD(AdsPlace::Event);
    // The && stops before the server call when the advertisement was not earned. Whether it was
    // skipped is passed along with the request.
    co_return (isEarned && co_await EventRecoverEventChallengeCount(eventId, /*useAd=*/true, isSkipAd) == 0);
}

Task<bool> HomeModel::ItemRecoverEventChallengeCount(Shared<EventContent> eventContent) {
    const int itemId = eventContent->EventQuest->PaymentTimeLimitItemId;
    // Checked locally first, so a player who cannot pay gets an offer or a message without a
    // server call.
    if (Utility::CanItemBuy(itemId, eventContent->PaymentItemQuantity())) {
        co_return co_await EventRecoverEventChallengeCount(eventContent->EventQuest->Id, false, false) == 0;
    }
    // Missing crystals can be bought, so the shop is offered; for other items there is only a
    // notice. Either way the result is false, and the player has to start the recovery again.
    if (Utility::IsCurrencyCrystal(itemId)) {
        co_await ShellLinks::OfferCrystalShop();
    } else {
        co_await CommonDialog::ShowCommonDialog(TextManager::Get("event_quest_error_header_402"),
                                                TextManager::Get("event_quest_error_text_402"), Size::Small);
    }
    co_return false;
}

Task<int> HomeModel::EventRecoverEventChallengeCount(int eventId, bool useAd, bool isSkipAd) {
    const auto [response, ok] = co_await CallApi(Server::Event::EventRecoverEventChallengeCountPost,
                                                 {.EventQuestId = eventId, .IsUseAd = useAd, .IsSkipAd = isSkipAd});
    if (ok) {
        // The reply is stored before the presenter is told to update its content.
        EventContent::StoreRecovery(*response.Data);
        SoundManager::Instance()->SE()->Play(SoundDefine::SEType::QuorSeEnhancement);
        FindComponent<EventPresenter>()->UpdateContent();
    }
    co_return response.ResultCode;
}

} // namespace Quor
