#pragma once

#include "app/dialogs/quor_dialog_view.h"

#include <string>

namespace Quor {

class Text;

struct ShopBuyFinishDialogParameter : DialogParameterBase {
    std::string Message;
};

/// Says that a purchase is done. `QuorDialogUtility::ShowBuyFinishDialog` shows it.
class ShopBuyFinishDialogView final : public QuorDialogViewBase<ShopBuyFinishDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/shop/buy_finish_dialog";

private:
    void SetParameters(Shared<ShopBuyFinishDialogParameter> param) override;

    Ref<Text> _messageText;
    FIELDS(_messageText)
};

} // namespace Quor
