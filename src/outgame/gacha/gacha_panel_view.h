#pragma once

#include "engine/engine.h"

namespace Quor {

class TreasureBoxData;

/// The banner of an agent gacha or a box gacha, with its pick-ups and buttons. The shop tab clones it.
// TODO(outgame/gacha): the panel, and the template "ui/gacha/gacha_panel".
class GachaPanelView final : public Component {
public:
    void SetData(int bannerId, int nameBannerId, int boxGachaBannerId, int itemId1, int itemId2, int itemId3) {}
    void SetTitleText(std::string text) {}
    void SetMiddleText(std::string text) {}
    void SetLeftTreasureBoxPlayButtonView(Shared<TreasureBoxData> boxData, int count) {}
    void SetRightTreasureBoxPlayButtonView(Shared<TreasureBoxData> boxData, int count) {}
    void SetShuriken(bool isActive) {}
    void SetOrnamentObject(bool isActive) {}

    /// Removes every listener of the three buttons.
    void RefreshButton() {}
    Stream<> OnClickLeftButton() const { return _noClicks; }
    Stream<> OnClickRightButton() const { return _noClicks; }
    Stream<> OnClickCenterButton() const { return _noClicks; }

private:
    Subject<> _noClicks;
};

} // namespace Quor
