#pragma once

#include "app/dialogs/quor_dialog_view.h"

#include <string>

namespace Quor {

class Text;

struct ShopBuyFinishDialogParameter : DialogParameterBase {
    std::string Message;
    /// Shows a warning in place of the celebration.
    bool IsOverLimit = false;
};

/// Says that a purchase is done, or over the monthly limit. `QuorDialogUtility::ShowBuyFinishDialog` shows it.
class ShopBuyFinishDialogView final : public QuorDialogViewBase<ShopBuyFinishDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/shop/buy_finish_dialog";

private:
    void SetParameters(Shared<ShopBuyFinishDialogParameter> param) override;

    Ref<Text> _titleText;
    Ref<Text> _messageText;
    Ref<Node> _doneMark;
    Ref<Node> _limitMark;
    FIELDS(_titleText, _messageText, _doneMark, _limitMark)
};

} // namespace Quor
