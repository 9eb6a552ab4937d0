/*
 * Fills the label of a frameless message dialog; opening and closing are the base's work.
 */
#include "app/dialogs/common_float_text_dialog.h"

#include "engine/ui/graphics/text.h"

namespace Quor {

REGISTER_COMPONENT(CommonFloatTextDialogView);

void CommonFloatTextDialogView::SetParameters(Shared<CommonFloatTextDialogParameter> param) {
    _messageText->SetText(param->Message);
}

} // namespace Quor
