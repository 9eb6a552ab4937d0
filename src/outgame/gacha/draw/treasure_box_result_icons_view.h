#pragma once

#include "base/shared_list.h"
#include "engine/engine.h"
#include "framework/core/view_base.h"
#include "protocol/local_app_const.h"
#include "protocol/models/fwd.h"

#include <optional>

namespace Quor {

class RecyclingList;

/// The element that a prize shows: only a weapon has one.
std::optional<LocalAppConst::AttributeType> AttributeOf(const Models::ItemObject& prize);

/// All prizes of a draw: in fixed cells while there are enough of those, and otherwise in a list that scrolls.
class TreasureBoxResultIconsView final : public Kestrel::ViewBase<> {
public:
    using Prizes = SharedList<Shared<Models::ItemObject>>;

    static constexpr int MultipleCount = 10;

    void SetGachaIconData(Prizes prizes);
    void Hide();

private:
    void ShowIcon();
    void RefillCells();
    void SetIcon(Ref<Node> row, int index) const;

    Ref<Node> _resultRoot;
    std::vector<Ref<Node>> _cells;
    Ref<Node> _loopRoot;
    Ref<RecyclingList> _loopScroll;
    Ref<Node> _rowOrigin;
    FIELDS(_resultRoot, _cells, _loopRoot, _loopScroll, _rowOrigin)

    Prizes _equipItemList;
};

} // namespace Quor
