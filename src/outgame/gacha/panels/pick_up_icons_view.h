#pragma once

#include "engine/engine.h"
#include "protocol/schema/fwd.h"

namespace Quor {

class BalloonTipView;
class CharaIconView;
class EquipIconView;
class ItemIconView;

/// A row of an offer's best prizes, each of which describes itself when tapped. Its template is "ui/gacha/kit/PickUps".
class PickUpIconsView final : public Component {
public:
    /// Replaces the icons. An id that the tables lack gets none.
    void SetPickUpIcon(const std::vector<int>& itemIds, int itemCount = 1);

private:
    void AddEquipment(const MasterData::Item& item);
    void AddAgent(const MasterData::Item& item);
    void AddItem(const MasterData::Item& item, int itemCount);
    template <class Icon>
    Ref<Icon> Add(Ref<Icon> origin);
    void DescribeOn(Stream<> clicks, Ref<Node> icon, const MasterData::Item& item);

    Ref<EquipIconView> _equipIconOrigin;
    Ref<ItemIconView> _itemIconOrigin;
    Ref<CharaIconView> _charaIconOrigin;
    Ref<BalloonTipView> _balloonTip;
    FIELDS(_equipIconOrigin, _itemIconOrigin, _charaIconOrigin, _balloonTip)

    std::vector<Ref<Node>> _itemList;
};

} // namespace Quor
