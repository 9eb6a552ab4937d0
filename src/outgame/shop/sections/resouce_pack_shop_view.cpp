/*
 * Sorts resource packs into a normal and a hard list by their tag and shows one pack of the chosen
 * list. Choosing a tab copies its list into the current one, looks for SoughtGroupKey there to set
 * the page, and draws the pack at the pager's index. SetData runs the same path on every renewal.
 */
#include "outgame/shop/sections/resouce_pack_shop_view.h"

#include "engine/ui/controls/toggle.h"
#include "outgame/shop/sections/pack_pager.h"
#include "outgame/shop/sections/resouce_pack_list_item_view.h"
#include "persistence/stores/progress_stores.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(ResoucePackShopView);

namespace {

using ShopCatalogue::Packs;

/// The values of a resource pack's `TagValue1`.
enum ListTag { NormalChapter, HardChapter, General };

Packs Tagged(Packs packs, std::initializer_list<int> tags) {
    // A pack whose tag is not listed is dropped, so one with a TagValue1 of 5 reaches neither tab.
    std::erase_if(packs, [&](const auto& pack) { return std::ranges::count(tags, pack->TagValue1) == 0; });
    return ShopCatalogue::ByPriority(std::move(packs));
}

} // namespace

void ResoucePackShopView::OnCreate() {
    _resouceHardToggle->OnValueChanged().Subscribe(this, [this](bool isHard) { ChangeResoucePackTab(isHard); });
    _pager->OnTurn.Subscribe(this, [this] {
        // Without this reset, the next SetData would jump back to the sought pack after the player
        // had turned away from it.
        SoughtGroupKey = 0;
        ShowCurrentPack();
    });
}

void ResoucePackShopView::SetData(const Packs& packs) {
    _normalChapterResoucePackList = Tagged(packs, {NormalChapter, General});
    _hardChapterResoucePackList = Tagged(packs, {HardChapter});
    const bool hasNormal = !_normalChapterResoucePackList.empty();
    const bool hasHard = !_hardChapterResoucePackList.empty();
    GetNode()->SetActive(hasNormal || hasHard);

    const bool isHardOpen = static_cast<bool>(GetDataStore<UserHardChapterDataStore>()->Data);
    // General packs alone do not bring out the tabs.
    _chapterTabs->SetActive(!Tagged(packs, {NormalChapter, HardChapter}).empty());
    _hardTabLockRoot->SetActive(!isHardOpen);
    _resouceNormalToggle->Interactable = hasNormal;
    _resouceHardToggle->Interactable = hasHard && isHardOpen;
    (hasNormal ? _resouceNormalToggle : _resouceHardToggle)->SetOn(true);
    // Only the hard toggle has a listener, so the list is chosen here directly.
    ChangeResoucePackTab(!hasNormal);
}

Stream<ShopCatalogue::Pack> ResoucePackShopView::OnClickBuy() const {
    return _packPanel->OnClickBuy();
}

void ResoucePackShopView::ChangeResoucePackTab(bool isHard) {
    _currentResoucePackList = isHard ? _hardChapterResoucePackList : _normalChapterResoucePackList;
    // A key that is not found gives the end of the list: with 3 packs the index is 3, which
    // SetPages turns into 0, the first pack.
    const auto sought = std::ranges::find(_currentResoucePackList, SoughtGroupKey,
                                          [](const auto& pack) { return pack->ShopItemGroupKey; });
    _pager->SetPages(static_cast<int>(_currentResoucePackList.size()),
                     static_cast<int>(sought - _currentResoucePackList.begin()));
    ShowCurrentPack();
}

void ResoucePackShopView::ShowCurrentPack() {
    if (!_currentResoucePackList.empty()) {
        _packPanel->SetData(_currentResoucePackList.at(_pager->Index()), /*isPaidShop=*/false);
    }
}

} // namespace Quor
