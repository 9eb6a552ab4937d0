/*
 * Shows the offers of an exchange or a vote and takes a pressed offer through to its result.
 * SetParameters builds the icons, and ShowOffer ties each to ShowExchangeConfirm. From there
 * Negotiate opens the confirmation, sends the request and refreshes the dialog, after which the
 * items gained are shown. A VoteSideView travels along this path: null means an exchange, and
 * otherwise it decides the wording, the request and the closing dialog.
 */
#include "outgame/events/turn_in_dialog.h"

#include "app/assets/background_sprite_loader.h"
#include "app/dialogs/custom_dialog.h"
#include "app/game_manager.h"
#include "base/numeric.h"
#include "base/scope_guard.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/controls/scroll_view.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "framework/utility/utility.h"
#include "masterdata/queries/events.h"
#include "masterdata/queries/items.h"
#include "masterdata/queries/shops.h"
#include "outgame/events/event_banner_strip.h"
#include "outgame/events/turn_in_confirm_dialog.h"
#include "protocol/models/shop.h"
#include "rules/queries/terms.h"
#include "rules/queries/texts.h"
#include "rules/shop_catalogue.h"
#include "rules/text/text_manager.h"
#include "sound/sound_manager.h"
#include "widgets/balloon_tip_view.h"
#include "widgets/dialogs/quor_dialog_utility.h"
#include "widgets/icons/product_icon_view.h"

namespace Quor {

using LocalAppConst::ShopType;
using LocalAppConst::TriggerHelpScene;

REGISTER_COMPONENT(TurnInDialogView);

namespace {

constexpr float ItemIconTips = 150;

/// Empty for an offer without an end.
std::string TimeTextOf(const Models::ShopPack& pack) {
    const std::optional<DateTime> end = ShopCatalogue::EndOf(pack);
    return end ? ShopCatalogue::TimeLeft(*end) : "";
}

// The first item of the group stands for the whole pack in the confirmation and the explanation;
// ShowGetItemDialog lists them all.
int ShownItemOf(const Models::ShopPack& pack) {
    return MasterUtility::GetShopItemFirst(pack.ShopItemGroupKey).ItemId();
}

Shared<TurnInConfirmDialogParameter> ConfirmationOf(const Models::ShopPack& pack, int veyraId) {
    // A limit below 1 means no limit. LimitExchangeCount then has no meaning, and the confirmation
    // ignores it because IsPurchaseLimit is false.
    const bool isLimited = pack.PurchaseLimit >= 1;
    const auto record = isLimited ? ShopCatalogue::RecordOf(pack) : nullptr;
    // The remaining count is the limit less the purchases on record: a limit of 5 with 2 bought
    // leaves 3, and with no record all 5 are left.
    return Share(TurnInConfirmDialogParameter{
        .PayItemID = pack.PaymentItemId1,
        .ShopItemId = ShownItemOf(pack),
        .PaymentItemQuantity = pack.PaymentItemQuantity1,
        .VoteCharaId = veyraId,
        .LimitExchangeCount = pack.PurchaseLimit - (record ? static_cast<int>(record->ResetPurchaseCount) : 0),
        .IsPurchaseLimit = isLimited,
    });
}

} // namespace

TurnInDialogView::TurnInDialogView() = default;

void TurnInDialogView::Initialize() {
    _selectLeftButton->OnClick().Subscribe(this, [this] { ChangeBanner(true); });
    _selectRightButton->OnClick().Subscribe(this, [this] { ChangeBanner(false); });
    _tipsButton->OnClick().Subscribe(this, [this] { OnClickTipsButton(); });
}

void TurnInDialogView::SetParameters(Shared<Parameter> param) {
    // Emptied before anything is built: ShowOffer takes _payId from the first icon added, and
    // SetExchangeEvent takes _viewIndex from the size of the id list. Leftovers from earlier
    // parameters would spoil both.
    _exchangeIctemList.clear();
    _eventManagementID.clear();
    _payId = 0;
    _exchangeContent->SetActive(!IsVote());
    _voteContent->SetActive(IsVote());
    _eventBannerArea->SetActive(param->EventManagement.IsValid());
    _shopBanner->GetNode()->SetActive(!param->EventManagement.IsValid());
    if (IsVote()) {
        SetVoteEvent();
    } else {
        const bool isEvent = param->EventType == LocalAppConst::EventType::ExchangeEvent;
        SetExchangeEvent(isEvent ? ShopType::ExchangeShop : ShopType::VeyraGacha);
    }
    // Besides hiding useless arrows, this keeps ChangeBanner from running on an empty list, where
    // it would divide by zero.
    _switchingArrowArea->SetActive(_eventManagementID.size() > 1);
    // Comes last because it shows the stock of _payId, which is known only once the offers have
    // been added.
    SetSharedUI();
}

Task<> TurnInDialogView::OnOpen() {
    // The opening is awaited first, so the line is spoken only when the dialog has opened. Whether
    // this is a vote is read from the content that SetParameters switched on.
    co_await QuorDialogViewBase::OnOpen();
    if (_voteContent->IsActiveSelf()) {
        SayOpeningLine();
    }
}

Shared<Models::Shop> TurnInDialogView::FindShop(ShopType type) const {
    const MasterData::EventManagement& event = _param->EventManagement;
    return _param->ShopListResponse->Shops.Find([&](const Shared<Models::Shop>& shop) {
        // Without a valid event, the first shop of the type will do. With one, the shop must
        // belong to that event.
        return shop->Type == static_cast<int>(type) && (!event.IsValid() || shop->EventManagementId == event.Id());
    });
}

std::vector<TurnInDialogView::Pack> TurnInDialogView::OffersOf(const Shared<Models::Shop>& shop) const {
    // A null shop matches no pack, so a failed FindShop leads to an empty list and not to a crash.
    const auto isOfShop = [&](const Pack& pack) { return shop && pack->ShopId == shop->Id; };
    return _param->ShopListResponse->ShopPacks.Where(isOfShop).View();
}

void TurnInDialogView::SetExchangeEvent(ShopType shopType) {
    const Shared<Models::Shop> shown = FindShop(shopType);
    for (const Shared<Models::Shop>& shop : _param->ShopListResponse->Shops) {
        if (shop->Type == static_cast<int>(shopType)) {
            if (shop == shown) {
                // Set before the push, so the size so far is the index that this shop's event is
                // about to get: if it is the third shop of its type, the index is 2.
                _viewIndex = static_cast<int>(_eventManagementID.size());
            }
            _eventManagementID.push_back(shop->EventManagementId);
        }
    }
    // With no matching shop the dialog still opens, under the general exchange title and without
    // offers.
    _titleText->SetText(TextManager::Get(shown ? shown->Name.Text() : "event_type_exchange_text"));
    if (shown && shopType == ShopType::VeyraGacha) {
        GameManager::BgLoader().GetBackground(_shopBanner, shown->BannerId);
    }
    CreateExchangeIcon(shown);
    ResetScroll(_exchangeScrollRect);
}

void TurnInDialogView::CreateExchangeIcon(const Shared<Models::Shop>& shop) {
    for (const Pack& pack : OffersOf(shop)) {
        const Ref<ProductIconView> icon = CloneWhileOpen(_exchangeItemOrigin, _exchangeItemParent);
        icon->GetNode()->Name = Format("offer{0}", pack->Id);
        // Only offers of the VeyraGacha shop show their remaining time; the others get an empty
        // text. The shop is not null here, as a null one has no offers to loop over.
        icon->SetTimeText(shop->Type == static_cast<int>(ShopType::VeyraGacha) ? TimeTextOf(*pack) : "");
        ShowOffer(icon, pack, nullptr);
    }
}

void TurnInDialogView::ShowOffer(Ref<ProductIconView> icon, Pack pack, Ref<VoteSideView> side) {
    // The first offer's payment item stands for the whole dialog in the token display. This must
    // be tested before the icon is added below.
    if (_exchangeIctemList.empty()) {
        _payId = pack->PaymentItemId1;
    }
    _exchangeIctemList.push_back(icon);
    const auto explain = [this, pack](Vector3 position) { OnClickLongTapIcon(ShownItemOf(*pack), position); };
    icon->SetData(pack, _balloonTipView, explain, [this, pack, side] {
        // A press while the balloon is up is ignored, so that reading an item's explanation does
        // not also open the confirmation.
        if (!_balloonTipView->IsShow()) {
            ShowExchangeConfirm(pack, side);
        }
    });
}

// Runs when the dialog is filled and again after each request, since a purchase or vote changes
// the stock shown here.
void TurnInDialogView::SetSharedUI() {
    _banner->Show(_param->EventManagement);
    SetTimeText();
    // Without offers _payId is still 0, and the token display is hidden.
    _tokenParentObject->SetActive(_payId > 0);
    if (_payId > 0) {
        GameManager::IconLoader().LoadItemIcon(_tokenImage, _payId);
        _tokenCount->SetText(Format("x{0}", Utility::GetItemCount(_payId)));
    }
}

void TurnInDialogView::SetTimeText() {
    const MasterData::EventManagement& event = _param->EventManagement;
    _eventTimeArea->SetActive(event.IsValid());
    if (event.IsValid()) {
        _eventTimeText->SetText(ShopCatalogue::TimeText(MasterUtility::DataEndTime(event.EndAt())));
    }
}

void TurnInDialogView::ChangeBanner(bool isLeft) {
    const int count = static_cast<int>(_eventManagementID.size());
    // Adding count keeps the left step from going below 0, as % keeps the sign in C++. With 3
    // banners, left from 0 gives (0 + 3 - 1) % 3 = 2, and right from 2 gives (2 + 3 + 1) % 3 = 0.
    _viewIndex = (_viewIndex + count + (isLeft ? -1 : 1)) % count;
    _banner->Show(MasterUtility::GetEventManagement(_eventManagementID.at(_viewIndex)));
}

void TurnInDialogView::OnClickTipsButton() const {
    if (_param->EventManagement.IsValid()) {
        ShowEventTips(TriggerHelpScene::ExchangeEvent, _param->EventManagement.Id());
    } else {
        QuorDialogUtility::ShowTipsDialog(TriggerHelpScene::VeyraCrystal, /*isAbsolute=*/true);
    }
}

void TurnInDialogView::OnClickLongTapIcon(int itemId, Vector3 position) const {
    _balloonTipView->SetMoucePointerShow(ItemExtensions::GetDescription(itemId), position, ItemIconTips);
}

Task<> TurnInDialogView::ShowExchangeConfirm(Pack pack, Ref<VoteSideView> side) {
    const std::optional<Deal> deal = co_await Negotiate(pack, side);
    // Empty when the player declined or the request failed; neither case shows a result.
    if (!deal) {
        co_return;
    }
    // Awaited before the vote's thanks, so that the side speaks only after the result dialog's
    // task has finished.
    co_await ShowGetItemDialog(pack, *deal, side);
    if (side) {
        ShowVoteTips(side, LocalAppConst::VeyraDialogue::Thanx);
        SetUserVoteCount();
    }
}

Task<std::optional<TurnInDialogView::Deal>> TurnInDialogView::Negotiate(Pack pack, Ref<VoteSideView> side) {
    _isApi = true;
    // Clears the flag on every way out, including an exception from one of the waits below.
    const ScopeGuard endFlow([this] { _isApi = false; });
    const auto dialog =
        co_await CustomDialog<TurnInConfirmDialogView>::Open(ConfirmationOf(*pack, side ? side->Present.VeyraId() : 0));
    const bool isAgreed = co_await dialog->OnAnswer();
    // Copied out while the confirmation is open, because the count and names are still needed
    // after it has closed.
    const Deal deal{dialog->ExchangeCount(), dialog->PayItemName(), dialog->ExchangeItemName()};
    bool isSuccess = false;
    if (isAgreed) {
        // A vote sends the id of the side's present, an exchange the pack itself with an empty
        // receipt and signature.
        isSuccess = co_await (side ? _param->PresentApi(side->Present.Id(), deal.Count)
                                   : _param->PurchaseAPI(pack, deal.Count, "", ""));
        // Runs after a failed request too, and before the confirmation closes, so the dialog
        // beneath is already up to date when it comes into view.
        ShowChanges();
    }
    co_await dialog->Close();
    co_return isSuccess ? std::optional(deal) : std::nullopt;
}

// Goes over every icon and not just the pressed one, since offers can share a payment item whose
// stock has changed.
void TurnInDialogView::ShowChanges() {
    for (const Ref<ProductIconView>& icon : _exchangeIctemList) {
        icon->IconUpdate();
    }
    if (IsVote()) {
        ShowVotes();
    }
    SetSharedUI();
}

Task<> TurnInDialogView::ShowGetItemDialog(Pack pack, Deal deal, Ref<VoteSideView> side) const {
    QuorDialogUtility::Items items;
    for (const MasterData::ShopItem& line : MasterUtility::GetShopItemList(pack->ShopItemGroupKey)) {
        // Multiplied in 64 bits and then capped: 100000 items times 30000 is 3000000000, which
        // does not fit in an int.
        const int count = SaturateToInt(std::int64_t{line.ItemQuantity()} * deal.Count);
        items.push_back(Share(Models::ItemObject{.ItemId = line.ItemId(), .ItemCount = count}));
    }
    // The stock is read now, after the request, so the line tells what is left and not what there
    // was.
    const std::string stock =
        TextManager::FormatFixed("{0}:{1}", deal.PayItemName, Utility::GetItemCount(pack->PaymentItemId1));
    SoundManager::Instance()->SE()->Play(SoundDefine::SEType::QuorSeBatRouletteAbilityGet);
    if (side) {
        // Returns the dialog's own task, so whoever awaits this function waits for that dialog.
        return QuorDialogUtility::ShowVoteDialog(
            items, TextManager::Format("voted_confirm_text", deal.ItemName, side->CharaNameText->GetText()), stock);
    }
    return QuorDialogUtility::ShowExchangeDialog(items, TextManager::Format("exchanged_confirm_text", deal.ItemName),
                                                 stock);
}

} // namespace Quor
