#pragma once

#include "engine/engine.h"
#include "rules/shop_catalogue.h"

namespace Quor {

class PackPager;
class ResoucePackListItemView;
class Toggle;

/// The resource packs, one at a time. Tabs for normal and hard mode show while any pack belongs to a chapter.
class ResoucePackShopView final : public Component {
public:
    /// Shows the sought pack or else the first, or hides the section.
    void SetData(const ShopCatalogue::Packs& packs);
    Stream<ShopCatalogue::Pack> OnClickBuy() const;

    /// The contents of a pack that stays in view, however often the list is renewed, until the player turns the page.
    int SoughtGroupKey = 0;

private:
    void OnCreate() override;
    void ChangeResoucePackTab(bool isHard);
    void ShowCurrentPack();

    Ref<Node> _chapterTabs;
    Ref<Toggle> _resouceNormalToggle;
    Ref<Toggle> _resouceHardToggle;
    Ref<Node> _hardTabLockRoot;
    Ref<ResoucePackListItemView> _packPanel;
    Ref<PackPager> _pager;
    FIELDS(_chapterTabs, _resouceNormalToggle, _resouceHardToggle, _hardTabLockRoot, _packPanel, _pager)

    /// The general packs are among the normal ones.
    ShopCatalogue::Packs _normalChapterResoucePackList;
    ShopCatalogue::Packs _hardChapterResoucePackList;
    ShopCatalogue::Packs _currentResoucePackList;
};

} // namespace Quor
