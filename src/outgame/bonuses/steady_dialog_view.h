#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "app/network/network_model_base.h"

namespace Quor {

/// A dialog that stays open through a server call and its error, although an error presses the back key first.
template <class TParam>
class SteadyDialogViewBase : public QuorDialogViewBase<TParam> {
protected:
    bool ValidateAndroidBack() const override {
        return !NetworkModelBase::CallingApi() && QuorDialogView::ValidateAndroidBack();
    }
};

} // namespace Quor
