#pragma once

#include "engine/engine.h"
#include "protocol/local_app_const.h"
#include "protocol/schema/items.h"

#include <optional>

namespace Quor {

class CharaIconView;
class EquipIconView;
class ItemIconView;

/// One slot that shows an item as equipment, agent or plain item. Its template is "ui/widgets/multiple_icons".
class MultipleIconsView final : public Component {
public:
    /// Equipment is shown at level 1, with its stars.
    void SetIcon(const MasterData::Item& item, int itemCount = 0,
                 std::optional<LocalAppConst::AttributeType> attribute = {});

private:
    Ref<EquipIconView> _equipIconView;
    Ref<ItemIconView> _itemIconView;
    Ref<CharaIconView> _charaIconView;
    FIELDS(_equipIconView, _itemIconView, _charaIconView)
};

} // namespace Quor
