#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "protocol/models/fwd.h"

namespace Quor {

struct ShopBuyConfirmDialogParameter : DialogParameterBase {
    Shared<Server::Models::ShopPack> ShopPack;
};

/// Asks before gold is bought.
// TODO(outgame/shop): the dialog and its template. Only the gold shop leads here.
class ShopBuyConfirmDialogView final : public QuorDialogViewBase<ShopBuyConfirmDialogParameter> {
public:
    /// The next click: true for the buy button and false for the close button.
    Task<bool> Answer() { co_return false; }

    /// An advertisement takes the place of the price.
    bool IsShowAD = false;
};

} // namespace Quor
