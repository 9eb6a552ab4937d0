#pragma once

#include "app/dialogs/quor_dialog_view.h"

namespace Quor {

struct CrystalShopDialogParameter : DialogParameterBase {};

/// The crystal shop outside the shop tab.
class CrystalShopDialogView final : public QuorDialogViewBase<CrystalShopDialogParameter> {
public:
    /// Shows it until its close button is clicked, and gives its `IsBuy`: whether anything was bought.
    // TODO(outgame/shop): the dialog.
    static Task<bool> Show() { co_return false; }
};

} // namespace Quor
