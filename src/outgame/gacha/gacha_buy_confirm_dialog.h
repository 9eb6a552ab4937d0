#pragma once

#include "app/dialogs/quor_dialog_view.h"

namespace Quor {

class Button;
class Text;
class UseItemCountCountentView;

struct GachaBuyConfirmDialogParameter : DialogParameterBase {
    std::string DialogText;
    int payItemId = 0;
    /// For all plays together.
    int payCount = 0;
};

/// Asks before a paid play, and shows what it will leave. With too few items it can only be closed.
class GachaBuyConfirmDialogView final : public QuorDialogViewBase<GachaBuyConfirmDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/gacha/buy_confirm_dialog";

    Stream<bool> OnAnswer() const;

private:
    enum class ViewContentType { UseCrystal, UseItem, ShortageOfItems };

    void SetParameters(Shared<GachaBuyConfirmDialogParameter> param) override;
    void SetActiveUseCrystalCount(ViewContentType type);

    Ref<Text> _buyDetailText;
    Ref<Button> _buyButton;
    Ref<Button> _cancelButton;
    Ref<Button> _dismissButton;
    Ref<UseItemCountCountentView> _usePremiumCrystalContent;
    /// Also the row of any other pay item.
    Ref<UseItemCountCountentView> _useFreeCrystalContent;
    Ref<Text> _confirmMessageText;
    FIELDS(_buyDetailText, _buyButton, _cancelButton, _dismissButton, _usePremiumCrystalContent, _useFreeCrystalContent,
           _confirmMessageText)
};

} // namespace Quor
