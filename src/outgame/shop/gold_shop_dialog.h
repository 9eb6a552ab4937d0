#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "outgame/shell/not_available.h"

namespace Quor {

struct GoldShopDialogParameter : DialogParameterBase {};

/// The gold shop outside the shop tab.
class GoldShopDialogView final : public QuorDialogViewBase<GoldShopDialogParameter> {
public:
    /// Shows it until its close button is clicked.
    // TODO(outgame/shop): the dialog.
    static Task<> Show() { return ShowNotAvailable(); }
};

} // namespace Quor
