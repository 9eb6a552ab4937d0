/*
 * Runs the part of a gacha play that follows the draw: it opens the results, offers further plays
 * until the player closes or a step refuses, then refreshes the shop and closes the dialog. An
 * offer keeps the values of the moment it was made, so after each draw a fresh one is taken from
 * the model, and the next button counts are worked out from that.
 */
#include "outgame/gacha/treasure_box_content_presenter.h"

#include "app/dialogs/custom_dialog.h"
#include "app/game_manager.h"
#include "engine/scene/lookup.h"
#include "framework/utility/utility.h"
#include "masterdata/queries/constants.h"
#include "network/api.h"
#include "outgame/gacha/box_stock.h"
#include "outgame/gacha/draw/treasure_box_view.h"
#include "outgame/gacha/treasure_box_content_model.h"
#include "outgame/gacha/treasure_box_data.h"
#include "outgame/shop/gold/gold_shop_content.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/local_app_const.h"
#include "rules/text/language_utility.h"
#include "rules/text/text_manager.h"
#include "settings/web_view_dialog.h"

namespace Quor {
namespace {

/// The plays of the multiple button: as many as the items pay for, the limit allows and a box still holds.
int CountMultiplePlays(const TreasureBoxData& offer, bool isUseAd) {
    int plays = 1;
    if (offer.GetConsumType(isUseAd) == TreasureBoxConsumType::Item && offer.PayItemNum > 0) {
        // Whole plays only: 35 items at 10 each give 3, and a limit of 2 would cut that to 2. With
        // 5 items the division gives 0, which is raised to 1. The test for a positive price keeps
        // a zero out of the division.
        const int affordable = Utility::GetItemCount(offer.PayItemId) / offer.PayItemNum;
        plays = std::min(std::max(affordable, 1), MasterUtility::GetConstInt("multi_gacha_continue_limit"));
    }
    if (offer.Category() == LocalAppConst::GachaCategory::BoxEventGacha) {
        const BoxStock stock(*offer.Data);
        // Three affordable plays with two left in the box become two.
        plays = std::min(plays, stock.Left(stock.CurrentBox()));
    }
    return plays;
}

/// The time makes every address new, so that no cached page is shown.
std::string MakeProbabilityURL(const std::string& provideURL) {
    return Format("{0}/webview/gacha/{1}/{2}?rand={3}", Kestrel::Network::Api::ResourcesHostName,
                  LanguageUtility::GetLanguageCode(), provideURL, DateTime::UtcNow().ToUnixSeconds());
}

} // namespace

Task<> TreasureBoxContentPresenter::ShowTreasureBoxResultDialog(Offer played, Play play, bool isFirst) {
    const Offer offer = Renewed(played, play);
    const auto dialog = co_await CustomDialog<TreasureBoxView>::Open(
        Share(TreasureBoxParameter{.GachaCategory = offer->Category(), .IsFirst = isFirst, .BoxData = offer}));
    co_await OfferReplays(dialog.View(), offer, play);
    SetUIGachaData();
    co_await dialog->Close();
    if (const auto goldShop = FindComponent<GoldShopContentView>()) {
        goldShop->ResouceTextUpdate();
    }
}

Task<> TreasureBoxContentPresenter::OfferReplays(Ref<TreasureBoxView> view, Offer offer, Play play) {
    using Choice = TreasureBoxView::Choice;
    while (true) {
        const int maxCount = CountMultiplePlays(*offer, play.IsUseAd);
        view->GachaGroupId = offer->Data->ItemSetsGroupId;
        view->AppearanceChangeGachaButton(offer, maxCount, play.Count, play.IsUseAd);
        // The stack limit is checked once the draw effect has ended, and before the next choice is
        // taken.
        co_await WaitUntil([view] { return view->IsEndEffect; });
        co_await GameManager::CheckItemStackLimitOverDialog();

        const Choice choice = co_await view->OnChoice();
        // `play.Count` never changes here, so the plain replay repeats the first count even after
        // a multiple play.
        const int count = choice == Choice::PlayMultiple ? maxCount : play.Count;
        // The order matters: closing asks nothing more, the crystal check precedes the
        // confirmation, and one refusal ends the replays.
        if (choice == Choice::Close || !co_await CheckCrystal(offer, play) ||
            !co_await RePlayTreasureBox(offer, count, play.IsUseAd)) {
            co_return;
        }
        view->StartTreasureBox();
        // Without this the next pass would count with the stock and price from before the draw.
        offer = Renewed(offer, play);
    }
}

Task<bool> TreasureBoxContentPresenter::RePlayTreasureBox(Offer offer, int count, bool isUseAd) {
    // An advertisement may be asked for when no free play is left. The play then counts as a paid
    // one and always goes through the confirmation.
    const bool isFree = offer->GetConsumType(isUseAd) == TreasureBoxConsumType::AD;
    const bool isSkipAd = isFree && GetDataStore<UserDataStore>()->IsSkipAd();
    if (!isSkipAd && !co_await CheckPlayTreasureBox(offer, isFree, count)) {
        co_return false;
    }
    if (isFree && !co_await ShowADView(isSkipAd)) {
        co_return false;
    }
    co_return co_await RequestTreasureBox(offer, count, isFree, isSkipAd);
}

TreasureBoxContentPresenter::Offer TreasureBoxContentPresenter::Renewed(Offer played, const Play& play) const {
    const Offer current = _model->CurrentData(play.Gacha);
    return current && current->Data ? current : played;
}

Task<> TreasureBoxContentPresenter::ShowProbabilityWebView(std::string provideURL) {
    return CustomDialog<SettingWebViewDialogView>::Show(Share(SettingWebViewDialogParameter{
        .Title = TextManager::Get("probability_title_text"),
        .Url = MakeProbabilityURL(provideURL),
    }));
}

} // namespace Quor
