#pragma once

#include "app/network/renewal_pause.h"
#include "engine/engine.h"
#include "framework/core/view_base.h"

namespace Quor {

class Button;
class Text;
class TreasureBoxData;
class TreasureBoxPlayButtonView;

/// One offer of the shop tab's treasure boxes, with its free play or the countdown to it.
class TreasureBoxListItemView final : public Kestrel::ViewBase<> {
public:
    /// An offer without a record hides it.
    void Initialize(Shared<TreasureBoxData> boxData);
    Shared<TreasureBoxData> BoxData() const { return _boxData; }

    /// True for the advertisement button.
    Stream<bool> OnClickPlay() const;
    Stream<> OnClickInfoButton() const;

private:
    void ShowFreePlay();
    void SetADRecoverTimeText();
    void ShowBanner(bool isFirst);

    Ref<Button> _infoButton;
    Ref<Text> _titleText;
    Ref<TreasureBoxPlayButtonView> _playButtonView;
    /// An offer has all of these four or none.
    OptionalRef<TreasureBoxPlayButtonView> _playAdButtonView;
    OptionalRef<Node> _adRecoverRoot;
    OptionalRef<Text> _adRecoverText;
    OptionalRef<Node> _adTimeLimitIcon;
    /// And likewise of these three.
    OptionalRef<Node> _bannerImage;
    OptionalRef<Node> _firstTimeBannerImage;
    OptionalRef<Node> _panelTitleObject;
    float _updateIntervalTime = 1;
    FIELDS(_infoButton, _titleText, _playButtonView, _playAdButtonView, _adRecoverRoot, _adRecoverText,
           _adTimeLimitIcon, _bannerImage, _firstTimeBannerImage, _panelTitleObject, _updateIntervalTime)

    Shared<TreasureBoxData> _boxData;
    Subscription _countdown;
    RenewalPause _renewalPause;
};

} // namespace Quor
