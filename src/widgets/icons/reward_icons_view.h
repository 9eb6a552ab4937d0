#pragma once

#include "base/shared_list.h"
#include "protocol/models/fwd.h"
#include "widgets/icons/marked_icon_view.h"

namespace Quor {

class CharaIconView;
class EquipIconView;
class ItemIconView;

/// A row of rewards, each of which describes itself when tapped. Its template is "ui/kit/RewardIcons".
class RewardIconsView final : public Component {
public:
    // These replace the icons. An id that the tables lack gets none.

    void SetPickUpIcon(const std::vector<int>& itemIds, int itemCount = 1);
    /// Weapons show their element.
    void SetRewards(const SharedList<Shared<Server::Models::ItemObject>>& rewards);

private:
    void Clear();
    void Add(int itemId, int count, MarkedIconView::Attribute attribute);
    template <class Icon>
    Ref<Icon> AddIcon(Ref<Icon> origin);
    void DescribeOn(Stream<> clicks, Ref<Component> icon, const MasterData::Item& item);

    Ref<EquipIconView> _equipIconOrigin;
    Ref<ItemIconView> _itemIconOrigin;
    Ref<CharaIconView> _charaIconOrigin;
    Ref<BalloonTipView> _balloonTip;
    FIELDS(_equipIconOrigin, _itemIconOrigin, _charaIconOrigin, _balloonTip)

    std::vector<Ref<Node>> _icons;
};

} // namespace Quor
