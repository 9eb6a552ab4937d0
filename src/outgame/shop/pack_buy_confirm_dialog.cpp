/*
 * Asks the player to confirm a pack, listing its contents and price. The Ask that takes a pack
 * works out the item counts and passes them on; the other opens the dialog and returns its answer.
 * SetParameters fills the texts, contents and price, and sizes the dialog last, because the height
 * depends on what was added.
 */
#include "outgame/shop/pack_buy_confirm_dialog.h"

#include "app/controls/item_rows.h"
#include "app/dialogs/custom_dialog.h"
#include "engine/ui/graphics/text.h"
#include "engine/ui/layout/rect_transform.h"
#include "framework/utility/utility.h"
#include "masterdata/queries/items.h"
#include "masterdata/queries/shops.h"
#include "protocol/schema/shop_items.h"
#include "protocol/schema/shops.h"
#include "rules/growth_utility.h"
#include "rules/shop_catalogue.h"
#include "rules/text/text_manager.h"

namespace Quor {

REGISTER_COMPONENT(PackBuyConfirmDialogView);

namespace {

bool HasPortrait(const MasterData::Item& item) {
    namespace Category = LocalAppConst::ItemCategory;
    return item.Category() == Category::VeyraId || item.Category() == Category::SystemVoiceId;
}

int BonusCrystals(const Models::ShopPack& pack) {
    const auto shopType = MasterUtility::GetShop(pack.ShopId).Type();
    // TagValue1 counts as a crystal bonus in the crystal shop alone; special pack rows use the
    // same field to choose a button. A value of 50 gives 50 there and 0 in another shop.
    return shopType == LocalAppConst::ShopType::CrystalShop ? pack.TagValue1 : 0;
}

} // namespace

Task<bool> PackBuyConfirmDialogView::Ask(Shared<PackBuyConfirmDialogParameter> param) {
    return CustomDialog<PackBuyConfirmDialogView>::Show(std::move(param), &PackBuyConfirmDialogView::Answer);
}

Task<bool> PackBuyConfirmDialogView::Ask(Shared<Models::ShopPack> pack, Size dialogSize) {
    return Ask(Share(PackBuyConfirmDialogParameter{
        .ShopPack = pack,
        .BuyItemCountList = GrowthUtility::GetBuyItemCountList(*pack, true),
        .DialogSize = dialogSize,
    }));
}

void PackBuyConfirmDialogView::SetParameters(Shared<PackBuyConfirmDialogParameter> param) {
    const Models::ShopPack& pack = *param->ShopPack;
    _titleText->SetText(TextManager::Get("crystal_buy_title"));
    _subTitleText->SetText(TextManager::Get(pack.Name));
    _buyConfirmMessageText->SetText(TextManager::Get(pack.Description));
    ShowPack(pack);
    ShowContents(pack);
    ShowPackPrice(pack);
    Resize(param->DialogSize);
}

void PackBuyConfirmDialogView::ShowContents(const Models::ShopPack& pack) {
    const std::vector<MasterData::ShopItem> lines = MasterUtility::GetShopItemList(pack.ShopItemGroupKey);
    for (std::size_t index = 0; index < lines.size(); ++index) {
        const MasterData::Item item = MasterUtility::GetItem(lines[index].ItemId());
        // Counts and lines are matched by index, so BuyItemCountList needs an entry for each line
        // in the same order; at() throws if it is too short.
        AddContent(PurchaseIconOf(item), item.Name(), _param->BuyItemCountList.at(index), HasPortrait(item));
    }
    if (const int bonus = BonusCrystals(pack); bonus > 0) {
        const MasterData::Item crystal = MasterUtility::GetItem(LocalAppConst::ItemId::FreeCrystal);
        AddContent(crystal.PurchaseIcon(), crystal.Name(), bonus);
    }
}

void PackBuyConfirmDialogView::ShowPackPrice(const Models::ShopPack& pack) {
    // The store tier is tested first: a pack with both a tier and a payment item shows the store
    // price. With TierId 0 and PaymentItemId1 0 it shows the free text.
    if (pack.TierId > 0) {
        ShowPrice({}, ShopCatalogue::StorePriceText(pack));
    } else if (pack.PaymentItemId1 > 0) {
        ShowPrice(MasterUtility::GetItem(pack.PaymentItemId1).Icon(),
                  Utility::GetItemPriceText(pack.PaymentItemId1, pack.PaymentItemQuantity1));
    } else {
        ShowPrice({}, TextManager::GetUiText("ShopButtonFreeOpenText"));
    }
}

void PackBuyConfirmDialogView::Resize(Size leastSize) {
    _dialogRect->SetLength(Axis::Y, {.Fits = true});
    // The fitted height is measured first and then raised to the least one: content of 500 with a
    // least height of 700 gives 700, content of 900 stays 900.
    _dialogRect->SetHeight(std::max(_dialogRect->Size().y, DialogConst::SizeDelta(leastSize).y));
}

} // namespace Quor
