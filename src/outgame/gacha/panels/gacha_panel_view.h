#pragma once

#include "engine/engine.h"

namespace Quor {

class Button;
class Image;
class RewardIconsView;
class Text;
class TreasureBoxData;
class TreasureBoxPlayButtonView;

/// The banner of an agent gacha or a box gacha, with its pick-ups. A template may leave out any optional part.
class GachaPanelView final : public Component {
public:
    /// Also removes the buttons' listeners, and hides the right one until it is given an offer.
    void SetData(int bannerId, int nameBannerId, int boxGachaBannerId, int itemId1, int itemId2, int itemId3);
    void SetTitleText(std::string text);
    void SetMiddleText(std::string text);
    void SetLeftTreasureBoxPlayButtonView(Shared<TreasureBoxData> boxData, int count);
    void SetRightTreasureBoxPlayButtonView(Shared<TreasureBoxData> boxData, int count);
    /// The decorations of an offer for paid crystals.
    void SetShuriken(bool isActive);
    void SetOrnamentObject(bool isActive);

    /// Removes every listener of the three buttons.
    void RefreshButton();
    Stream<> OnClickLeftButton() const;
    Stream<> OnClickRightButton() const;
    Stream<> OnClickCenterButton() const;

private:
    Ref<RewardIconsView> _pickUps;
    OptionalRef<Image> _panelImage;
    OptionalRef<Image> _titleImage;
    OptionalRef<Image> _gachaBoxImage;
    OptionalRef<Text> _titleText;
    OptionalRef<Text> _middleText;
    OptionalRef<TreasureBoxPlayButtonView> _leftPlayButtonView;
    OptionalRef<TreasureBoxPlayButtonView> _rightPlayButtonView;
    OptionalRef<Button> _centerButton;
    OptionalRef<Node> _shurikenObject;
    OptionalRef<Node> _ornamentsObject;
    FIELDS(_pickUps, _panelImage, _titleImage, _gachaBoxImage, _titleText, _middleText, _leftPlayButtonView,
           _rightPlayButtonView, _centerButton, _shurikenObject, _ornamentsObject)
};

} // namespace Quor
