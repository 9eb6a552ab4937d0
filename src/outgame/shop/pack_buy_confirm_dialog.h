#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "protocol/models/fwd.h"

namespace Quor {

struct PackBuyConfirmDialogParameter : DialogParameterBase {
    Shared<Server::Models::ShopPack> ShopPack;
    std::vector<int> BuyItemCountList;
};

/// Asks before a pack is bought.
class PackBuyConfirmDialogView final : public QuorDialogViewBase<PackBuyConfirmDialogParameter> {
public:
    /// Shows it until its buy button (true) or its close button is clicked.
    // TODO(outgame/shop): the dialog.
    static Task<bool> Ask(Shared<PackBuyConfirmDialogParameter> param) { co_return false; }
};

} // namespace Quor
