#pragma once

#include "engine/engine.h"
#include "rules/shop_catalogue.h"

#include <functional>

namespace Quor {

class PackPager;
class SeasonPassItemView;
class Text;

/// The section of the passes that skip advertisements, one at a time. The tab fills it, but keeps it hidden.
class PassShopView final : public Component {
public:
    using PurchaseCall = std::function<Task<bool>(ShopCatalogue::Pack)>;

    void Initialize(PurchaseCall purchaseSkipAdPass) { _purchaseSkipAdPass = std::move(purchaseSkipAdPass); }
    /// Hides the season pass, and the whole section with it.
    void SetSeasonData();
    /// A player who holds a pass is offered none.
    void SetSkipAdPassData(ShopCatalogue::Packs skipAdShopPackList);
    void CloseAdShop() { _skipAdPassContent->SetActive(false); }

private:
    void OnCreate() override;
    void SetPass();
    ShopCatalogue::Pack CurrentPass() const;

    Ref<Node> _skipAdPassContent;
    Ref<Text> _adSkipPasstitleText;
    Ref<SeasonPassItemView> _seasonPassItemView;
    Ref<SeasonPassItemView> _skipAdPassItemView;
    Ref<PackPager> _switchingArrowArea;
    FIELDS(_skipAdPassContent, _adSkipPasstitleText, _seasonPassItemView, _skipAdPassItemView, _switchingArrowArea)

    PurchaseCall _purchaseSkipAdPass;
    ShopCatalogue::Packs _skipAdShopPackList;
};

} // namespace Quor
