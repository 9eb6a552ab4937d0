#pragma once

#include "engine/engine.h"
#include "framework/core/view_base.h"

namespace Quor {

class Button;
class RewardIconsView;
class Text;
class TreasureBoxData;
class TreasureBoxPlayButtonView;

/// One gacha of an event's panel, with a single and a tenfold play.
class TreasureBoxLimitedView final : public Kestrel::ViewBase<> {
public:
    /// What a play button stands for.
    struct Order {
        Shared<TreasureBoxData> Offer;
        int Count = 1;
    };

    /// Hidden without `boxData`. Without `boxTenShotData` the second button is ten plays of the single offer.
    void Initialize(Shared<TreasureBoxData> boxData, Shared<TreasureBoxData> boxTenShotData);

    Stream<Order> OnClickPlay() const;
    /// With the name of the page of odds.
    Stream<std::string> OnClickInfoButton() const;

private:
    Ref<Button> _infoButton;
    Ref<Text> _titleText;
    Ref<Text> _limitTermText;
    Ref<RewardIconsView> _pickUps;
    Ref<TreasureBoxPlayButtonView> _playButtonView;
    Ref<TreasureBoxPlayButtonView> _playTenShotButtonView;
    FIELDS(_infoButton, _titleText, _limitTermText, _pickUps, _playButtonView, _playTenShotButtonView)

    Order _single;
    Order _tenShot;
};

} // namespace Quor
