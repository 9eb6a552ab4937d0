/*
 * Fills rows with an item's icon, texts and counts. The icon loads go through GameManager, and
 * their subscriptions are dropped because a request ends with its image. An empty icon name starts
 * no load: the pack and count rows then keep the picture they have, while the reward view hides
 * both its icon and its quantity.
 */
#include "app/controls/item_rows.h"

#include "app/assets/icon_loader.h"
#include "app/game_manager.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/items.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/local_app_const.h"
#include "rules/text/text_manager.h"

namespace Quor {

REGISTER_COMPONENT(PackItemContent);
REGISTER_COMPONENT(UseItemCountCountentView);
REGISTER_COMPONENT(RewardItemView);

std::string PurchaseIconOf(const MasterData::Item& item) {
    // The ordinary icon stands in when the item has none for payments.
    return item.PurchaseIcon().empty() ? item.Icon() : item.PurchaseIcon();
}

PackItemContent::PackItemContent() = default;

void PackItemContent::Initialize(const std::string& icon, std::string name, std::string num, bool isVeyra) {
    if (isVeyra && !icon.empty()) {
        // The id is left at 0, so icon "ab" loads "CharaIcon/icon_chara_pcab0000.png".
        GameManager::IconLoader().LoadCharaIcon(_image, icon);
    } else {
        SetIcon(icon);
    }
    SetNameText(std::move(name));
    SetNumText(std::move(num));
}

void PackItemContent::SetIcon(const std::string& icon) {
    if (!icon.empty()) {
        GameManager::IconLoader().LoadItemIcon(_image, icon);
    }
}

void PackItemContent::SetNameText(std::string name) {
    _nameText->SetText(std::move(name));
}

void PackItemContent::SetNumText(std::string num) {
    _numText->SetText(std::move(num));
}

void UseItemCountCountentView::SetData(int itemId, int before, int after) {
    const MasterData::Item item = MasterUtility::GetItem(itemId);
    if (const std::string icon = PurchaseIconOf(item); !icon.empty()) {
        GameManager::IconLoader().LoadItemIcon(_image, icon);
    }
    _nameText->SetText(TextManager::Get(item.Name()));
    _beforeNumText->SetText(std::to_string(before));
    _afterNumText->SetText(std::to_string(after));
}

void ShowCrystalUse(UseItemCountCountentView& free, UseItemCountCountentView& premium, int useCount, bool isPaidOnly) {
    using enum LocalAppConst::ItemId;
    // Both rows are filled from this one result, so their counts describe the same payment.
    const UseCrystalParameter use = GetDataStore<UserDataStore>()->GetWillUseCrystalInfo(useCount, isPaidOnly);
    free.SetData(static_cast<int>(FreeCrystal), use.BeforeFreeCrystal, use.AfterFreeCrystal);
    premium.SetData(static_cast<int>(Crystal), use.BeforePremiumCrystal, use.AfterPremiumCrystal);
}

void RewardItemView::RefreshData(int itemId, int itemQuantity) {
    const std::string icon = MasterUtility::GetItem(itemId).Icon();
    // The nodes are switched both ways, so a view hidden for one item shows again for the next
    // that has an icon.
    _rewardImage->GetNode()->SetActive(!icon.empty());
    _rewardText->GetNode()->SetActive(!icon.empty());
    if (!icon.empty()) {
        GameManager::IconLoader().LoadItemIcon(_rewardImage, icon);
        _rewardText->SetText(std::to_string(itemQuantity));
    }
}

void RewardItemView::SetUIAlpha(float alpha) {
    // Alpha does not touch the nodes' active state, so an item without an icon stays hidden at any
    // value.
    _rewardImage->SetAlpha(alpha);
    _rewardText->SetAlpha(alpha);
}

} // namespace Quor
