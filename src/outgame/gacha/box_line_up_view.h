#pragma once

#include "engine/engine.h"
#include "protocol/models/fwd.h"

namespace Quor {

class BalloonTipView;
class BoxStock;
class Button;
class RewardIconsView;
class RecyclingList;
class SnapScrollRect;
class Text;

/// The line-up page of the box gacha: a pager over the boxes, and the prizes left in the one that is viewed.
class BoxLineUpView final : public Component {
public:
    /// Starts at the player's box.
    void Show(Shared<Models::Gacha> gacha, int currentBox);

private:
    void Initialize();
    BoxStock Stock() const;
    void LineUpChengUi(int box);
    void PickUpItem();
    Task<> RefillPrizes();
    void SerLoopObject(Ref<Node> row, int index) const;

    Ref<SnapScrollRect> _snapScrollRect;
    Ref<Node> _boxOrigin;
    Ref<Node> _boxParent;
    Ref<Button> _lineUpLeftButton;
    Ref<Button> _lineUpRightButton;
    Ref<Text> _currentBoxCountText;
    /// Marks the player's own box.
    Ref<Node> _currentText;
    Ref<RewardIconsView> _pickUpIcon;
    Ref<Text> _pickUpItemNameText;
    Ref<Text> _pickUpItemCountText;
    Ref<RecyclingList> _loopScroll;
    Ref<Node> _rowOrigin;
    Ref<BalloonTipView> _balloonTip;
    FIELDS(_snapScrollRect, _boxOrigin, _boxParent, _lineUpLeftButton, _lineUpRightButton, _currentBoxCountText,
           _currentText, _pickUpIcon, _pickUpItemNameText, _pickUpItemCountText, _loopScroll, _rowOrigin, _balloonTip)

    Shared<Models::Gacha> _gacha;
    int _currentBox = 1;
    /// The box that is viewed.
    int _lineUpIndex = 1;
    int _pageCount = 0;
    bool _wasFilled = false;
};

} // namespace Quor
