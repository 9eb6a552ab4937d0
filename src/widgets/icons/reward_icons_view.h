#pragma once

#include "base/shared_list.h"
#include "protocol/models/fwd.h"
#include "widgets/icons/marked_icon_view.h"

#include <functional>

namespace Quor {

class CharaIconView;
class EquipIconView;
class ItemIconView;

/// Icons of rewards, each of which describes itself when tapped. Its template is "ui/kit/RewardIcons".
class RewardIconsView final : public Component {
public:
    using Rewards = SharedList<Shared<Server::Models::ItemObject>>;

    /// How a description opens: above its icon if the offset is positive.
    struct Opening {
        BalloonTipView::TailPosition Tail = BalloonTipView::TailPosition::Right;
        float Offset = 200;
    };

    // These replace the icons. An id that the tables lack gets none.

    void SetPickUpIcon(const std::vector<int>& itemIds, int itemCount = 1);
    /// Weapons show their element. With `isEquipmentCountText` equipment shows its count instead of its level.
    void SetRewards(const Rewards& rewards, bool isEquipmentCountText = false);

    /// For the icon at `index` of `count`.
    std::function<Opening(int index, int count)> OpeningOf = [](int, int) { return Opening(); };

private:
    void Clear();
    void Add(int itemId, int count, MarkedIconView::Attribute attribute, bool isEquipmentCountText);
    template <class Icon>
    Ref<Icon> AddIcon(Ref<Icon> origin);
    void DescribeOn(Stream<> clicks, std::string text);

    Ref<EquipIconView> _equipIconOrigin;
    Ref<ItemIconView> _itemIconOrigin;
    /// Where a template leaves it empty, agents get an item's icon.
    OptionalRef<CharaIconView> _charaIconOrigin;
    Ref<BalloonTipView> _balloonTip;
    /// On equipment.
    bool _isViewStar = true;
    /// An agent's balloon gives the name instead of the description.
    bool _isAgentNamed = false;
    FIELDS(_equipIconOrigin, _itemIconOrigin, _charaIconOrigin, _balloonTip, _isViewStar, _isAgentNamed)

    std::vector<Ref<Node>> _icons;
};

} // namespace Quor
