#pragma once

#include "engine/engine.h"
#include "framework/core/presenter_base.h"

namespace Quor {

class TreasureBoxContentModel;
class TreasureBoxData;
class TreasureBoxListItemView;
class TreasureBoxView;

/// The treasure boxes of the shop tab, and the road of every gacha play. It sits on its section's root.
class TreasureBoxContentPresenter final : public Kestrel::PresenterBase {
public:
    using Offer = Shared<TreasureBoxData>;

    /// The shop tab calls it again at every rebuild.
    void Initialize() override;
    void SetUIGachaData();
    bool IsFreeTreasureBox() const;
    Ref<TreasureBoxContentModel> Model() const { return _model; }

    /// From the confirmation to the close of the results. Without `gacha`, the offer is found by category and event.
    Task<> PlayTreasureBox(int category, bool isUseAd, int eventId, int paidItemId, int count, Offer gacha);
    Task<> ShowProbabilityWebView(std::string provideURL);
    /// Asks about more plays of the last offer, at one item each, in the stock dialog. No flow uses it.
    Task<bool> DisplayGachaItemBuyConfirmDialog(bool isMultiple, int maxCount) const;

private:
    /// What the player asked for.
    struct Play {
        bool IsUseAd = false;
        bool IsOnlyPaidStone = false;
        int Count = 1;
        /// Null unless the caller brought its own offer.
        Offer Gacha;
    };

    void BindRow(Ref<TreasureBoxListItemView> row);

    /// False, after the offer to visit the shop, when the crystals do not cover one play.
    static Task<bool> CheckCrystal(Offer offer, Play play);
    static Task<bool> CheckPlayTreasureBox(Offer offer, bool isUseAd, int count);
    /// Shows or skips the advertisement of a free play. False when its reward was not earned.
    Task<bool> ShowADView(bool isSkipAd);
    Task<bool> RequestTreasureBox(Offer offer, int count, bool isUseAd, bool isSkipAd);
    static void RefreshAfterPlay();

    // The results and further plays: treasure_box_content_presenter_results.cpp.
    Task<> ShowTreasureBoxResultDialog(Offer played, Play play, bool isFirst);
    Task<> OfferReplays(Ref<TreasureBoxView> view, Offer offer, Play play);
    Task<bool> RePlayTreasureBox(Offer offer, int count, bool isUseAd);
    /// The offer as it stands after a draw, or as it was played if it is no longer listed.
    Offer Renewed(Offer played, const Play& play) const;

    Ref<TreasureBoxContentModel> _model;
    Ref<TreasureBoxListItemView> _goldTreasureBox;
    Ref<TreasureBoxListItemView> _specialTreasureBox;
    Ref<TreasureBoxListItemView> _specialTenShotTreasureBox;
    FIELDS(_model, _goldTreasureBox, _specialTreasureBox, _specialTenShotTreasureBox)
};

} // namespace Quor
