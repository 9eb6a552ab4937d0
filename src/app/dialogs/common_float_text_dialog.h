#pragma once

#include "app/dialogs/quor_dialog_view.h"

#include <string>

namespace Quor {

class Text;

struct CommonFloatTextDialogParameter : DialogParameterBase {
    std::string Message;
};

/// One message, without a frame, that a tap anywhere closes.
class CommonFloatTextDialogView final : public QuorDialogViewBase<CommonFloatTextDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/dialogs/common_float_text_dialog";

private:
    void SetParameters(Shared<CommonFloatTextDialogParameter> param) override;

    Ref<Text> _messageText;
    FIELDS(_messageText)
};

} // namespace Quor
