#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "app/network/renewal_pause.h"
#include "outgame/shop/daily/daily_pack_list_content_view.h"

namespace Quor {

class Toggle;

struct DailyPackDialogParameter : DialogParameterBase {
    Shared<Models::GetDailyPackListResponse> DailyPacks;
    /// The packs have been renewed, and the opener is to fetch them again.
    Subject<> OnChangeDailyPack;
};

/// The tab on which the dialog was last closed.
struct DailyPackDialogData {
    int SelectedTab = static_cast<int>(LocalAppConst::ShopsTabIndex::Daily);
    RECORD(SelectedTab)
};

/// The special, daily and weekly packs on three tabs, with the time until they are renewed.
class DailyPackDialogView final : public QuorDialogViewBase<DailyPackDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/shop/daily_pack_dialog";

    struct PackTab {
        Ref<Toggle> Toggle;
        Ref<Node> ContentArea;
        RECORD(Toggle, ContentArea)
    };

    /// Makes the rows anew from a renewed list.
    void RefreshDailyPackParameter(Shared<Models::GetDailyPackListResponse> dailyPacks);
    void StopAdRecoverTimeCount();
    /// Whether the advertisement of a daily pack can be watched now.
    bool IsNotTakenFreeDailyPack() const;
    /// Covers it while the store is busy.
    void SetMask(bool isActive) { _mask->SetActive(isActive); }

    /// The player asks for the pack of the shop tab that has the same contents.
    Subject<ShopCatalogue::Pack> ShopDisp;

private:
    using TabIndex = LocalAppConst::ShopsTabIndex;

    void Initialize() override;
    void SetParameters(Shared<DailyPackDialogParameter> param) override;
    Task<> OnOpen() override;
    Task<> OnClose() override;
    void OnHide() override { _contents.clear(); }

    void SelectTab(TabIndex tab);
    SharedList<ShopCatalogue::Pack> PacksOf(TabIndex tab) const;
    void RefreshDailyPackContent();
    void CreateDailyPackListContents(TabIndex tab, LocalAppConst::ShopsType shopType);
    void ContentsDelete();
    /// None for a tab whose packs stay.
    std::optional<DateTime> RenewalOf(TabIndex tab) const;
    void DispLastestTime();
    void RefreshDailyPackList();

    // Taking and buying: daily_pack_dialog_purchases.cpp.
    void OnClickPackButton(DailyPackContent content, LocalAppConst::ShopPackType shopPackType);
    static Task<> ShowShopBuyConfirm(DailyPackContent content);
    static Task<> BuyDailyPackShopAsync(DailyPackContent content);
    static Task<> OpenCurrency(bool isGold);
    static Task<> AdPlayAsync(DailyPackContent content);
    static Task<> WatchedRewardAd(DailyPackContent content, bool isSkipAd);

    /// In the order of `TabIndex`.
    std::vector<PackTab> _tabs;
    Ref<ScrollView> _scrollRect;
    Ref<Node> _timeLimit;
    Ref<Text> _lastestText;
    Ref<DailyPackListContentView> _dailyPackContentOrigin;
    Ref<Node> _mask;
    float _updateIntervalTime = 1;
    FIELDS(_tabs, _scrollRect, _timeLimit, _lastestText, _dailyPackContentOrigin, _mask, _updateIntervalTime)

    std::vector<DailyPackContent> _contents;
    TabIndex _selectedTab = TabIndex::Daily;
    RenewalPause _renewalPause;
};

} // namespace Quor
